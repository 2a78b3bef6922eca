#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "app/Common/Screens/Ui.h"

// The player in the corner of the city and of the world map: head, level, name, VIP, experience and the power of the
// best team. Its origin is its upper left corner; it shows nothing of the player before `updateUI`.
class CityLeaderNode final : public TapControl {
public:
    CityLeaderNode() : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}) {}

    void updateUI();

private:
    void init() override;
    void pressChanged() override {}

    Ui ui_;
};
