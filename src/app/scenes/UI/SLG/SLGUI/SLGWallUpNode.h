/*
 * Declares the dialog for raising the wall; it keeps its own rows of both levels and the callback
 * for the player's consent.
 */
#pragma once

#include "app/Common/Screens/CLayerBase.h"

// What the wall's next level costs and brings.
class SLGWallUpNode final : public CLayerBase {
public:
    SLGWallUpNode(Json now, Json next, Callback<> onRaise)
        : CLayerBase{{.bDark = true}}, now_(std::move(now)), next_(std::move(next)), onRaise_(std::move(onRaise)) {}

    static bool canPay(const Json& next);

private:
    void initUI() override;

    Json now_, next_;
    Callback<> onRaise_;
};
