/*
 * Makes the scene of the god palace, builds its hall on the first entry and tells the city when to
 * mark it.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceScene.h"

#include "app/Data/Campaign/GodPlaceData.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceLayer.h"

Owned<Scene> FromCity::godWeaponPalace() {
    return make<GodWeaponPalaceScene>();
}

bool CityTips::palace() {
    const GodPlaceData& palace = the<GodPlaceData>();
    return palace.getRedTip() || palace.getGodWeaponStaminaRed();
}

void GodWeaponPalaceScene::onEnter() {
    BaseScene::onEnter();
    // A battle that ends enters the scene again, and the hall with its open screens has to outlast
    // that.
    if (hall_) return;
    hall_ = &content().add<GodWeaponPalaceLayer>();
    leavesBy("closeNode");
}
