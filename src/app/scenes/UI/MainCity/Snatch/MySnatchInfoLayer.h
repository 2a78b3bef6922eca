#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Events/SnatchData.h"

// The goods of which the player has shares, in the cycles of those shares.
class MySnatchInfoLayer final : public CLayerBase {
public:
    MySnatchInfoLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;

    std::vector<SnatchGood> entries_;
    GridView* list_ = nullptr;
};
