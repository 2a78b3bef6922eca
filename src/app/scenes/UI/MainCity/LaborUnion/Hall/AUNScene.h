#pragma once

#include "app/Common/Screens/BaseScene.h"

class AUNLayer;

// The guild's hall. It asks for the guild's state when it is first entered; what is pushed over it comes back to it.
class AUNScene final : public BaseScene {
public:
    AUNScene() { name = "guildHall"; }

private:
    void onEnter() override;

    AUNLayer* hall_ = nullptr;
};
