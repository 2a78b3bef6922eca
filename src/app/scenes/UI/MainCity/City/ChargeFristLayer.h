#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The reward of the first top-up, with the button that leads to topping up or claims it. It asks for the
// awards when `ChargeData` has none yet. `onTopUp` comes as it closes through the first of the two.
class ChargeFristLayer final : public CLayerBase {
public:
    explicit ChargeFristLayer(WeakCallback<> onTopUp) : CLayerBase{{.bDark = true}}, onTopUp_(std::move(onTopUp)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void showAwards();

    WeakCallback<> onTopUp_;
};
