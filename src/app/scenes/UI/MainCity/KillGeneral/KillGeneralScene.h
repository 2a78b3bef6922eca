#pragma once

#include "app/Common/Screens/BaseScene.h"

// The generals' pass. Battles are pushed over it, and come back to it.
class KillGeneralScene final : public BaseScene {
public:
    KillGeneralScene() { name = "generalsPass"; }

private:
    void init() override;
    void onEnter() override;
    void onExit() override;
};
