#pragma once

#include "app/Common/Screens/BaseScene.h"

// The root scene of a logged-in game: a landscape, the player's avatar and name, and the way back to the start scene.
class MainScene final : public BaseScene {
public:
    MainScene() { RedGiftFig = true; }

    void fit(Size visibleSize) override;

private:
    void init() override;
    void onEnter() override;
    void onExit() override {}

    Node* topBar_ = nullptr;
};
