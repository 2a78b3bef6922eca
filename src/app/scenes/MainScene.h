#pragma once

#include "app/Common/Screens/BaseScene.h"

class City;

// The root scene of a logged-in game. It holds the city, and runs the jumps that wait for the player's return to it.
class MainScene final : public BaseScene {
public:
    MainScene() { RedGiftFig = true; }

    void fit(Size visibleSize) override;

private:
    void init() override;
    void onEnter() override;
    void onExit() override {}

    City* city = nullptr;
};
