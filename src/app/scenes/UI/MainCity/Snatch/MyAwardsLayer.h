#pragma once

#include "app/Common/Screens/CLayerBase.h"

// What the player has won in the lottery, a line for each.
class MyAwardsLayer final : public CLayerBase {
public:
    MyAwardsLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;

    std::vector<Json> wins_;
};
