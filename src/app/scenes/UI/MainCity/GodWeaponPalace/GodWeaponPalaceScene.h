#pragma once

#include "app/Common/Screens/BaseScene.h"

class GodWeaponPalaceLayer;

// The god palace, from the city's push to the hall's way back. Its battles are pushed over it and come back to it.
class GodWeaponPalaceScene final : public BaseScene {
public:
    GodWeaponPalaceScene() {
        name = "godWeaponPalace";
        RedGiftFig = true;
    }

private:
    void onEnter() override;

    GodWeaponPalaceLayer* hall_ = nullptr;
};
