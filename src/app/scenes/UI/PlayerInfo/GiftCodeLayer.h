#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Redeems gift codes, any number in one visit. The reply's awards are toasted on their way into the stores.
class GiftCodeLayer final : public CLayerBase {
public:
    GiftCodeLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void redeem();
};
