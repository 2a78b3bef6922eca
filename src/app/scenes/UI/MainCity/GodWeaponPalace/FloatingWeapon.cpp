/*
 * Keeps one sprite moving 50 down and back up for good, while show only swaps its picture and
 * rotation.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/FloatingWeapon.h"

#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Rules/LeaderLook.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"

void FloatingWeapon::init() {
    picture_ = &add<Sprite>("");
    picture_->run(forever(seq(moveBy(0.8, {0, -50}, ease::sineInOut), moveBy(1, {0, 50}, ease::sineInOut))));
}

void FloatingWeapon::show(const BestGodWeapon& weapon) {
    const std::string held =
        formatText("Img/Fight/weaponChange/%s/wuqi.png", ComFunc::getGodWeaponShowId(weapon.lg_id_, weapon.shaper_));
    // A form without a picture of its own falls back to the general one, which stands unrotated.
    const bool isHeld = the<Files>().exists(held);
    picture_->setPicture(isHeld ? held : "IMGUI/Stuff/LeaderGodWeapon/leadGodWeapon.png");
    picture_->rotation = isHeld ? 220 : 0;
}
