#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Breaks an unworn piece up, or takes it back to its first level. It shows what the server would give back, and closes
// as changed once that is done.
class SmithyAction final : public CLayerBase {
public:
    enum class Kind { decomposeWeapon, resetWeapon, resetTreasure };

    SmithyAction(Kind kind, std::string uid) : CLayerBase{{.bDark = true}}, kind_(kind), uid_(std::move(uid)) {}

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
