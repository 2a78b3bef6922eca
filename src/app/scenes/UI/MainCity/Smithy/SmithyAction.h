#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Asks whether to break an unworn piece up, or to take it back to its first level, and shows what the server would give
// back. `onConfirm` is given the request to send: the dialog may be closed before that is answered.
class SmithyAction final : public CLayerBase {
public:
    enum class Kind { decomposeWeapon, resetWeapon, resetTreasure };

    SmithyAction(Kind kind, std::string uid) : CLayerBase{{.bDark = true}}, kind_(kind), uid_(std::move(uid)) {}

    Callback<Request, const Json& /*fields*/, Shown> onConfirm;

private:
    void initUI() override;
    bool showPiece();
    Request request() const;
    Json fields(bool show) const;
    void cbRequest(Request, const Json& awards) override;
    void cbRefused(Request) override;

    Kind kind_;
    std::string uid_;
    int price_ = 0;
};
