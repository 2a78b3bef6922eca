/*
 * Shows a hero as a button, and puts a tombstone in his place once setShowBei is called.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodAminRoomBtn.h"

#include "app/Common/Figures/ComHeroArmature.h"

GodAminRoomBtn::GodAminRoomBtn(std::string cid)
    : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::shares}), cid_(std::move(cid)) {}

void GodAminRoomBtn::init() {
    TapControl::init();
    hero_ = &add<ComHeroArmature>(cid_);
    hero_->pos = {0, -40};
    hero_->scaleX = -0.75f;
    hero_->scaleY = 0.75f;
}

void GodAminRoomBtn::setShowBei(Fall fall) {
    // The room calls this at each refresh, so only the first call counts and decides whether the
    // stone rises or simply stands.
    if (stone_) return;
    hero_->visible = false;
    stone_ = &add<Figure>("Img/UiSpine/godplace/godplace.ExportJson");
    stone_->onComplete = [this](const std::string& animation) {
        if (animation == "mubei_open") stone_->play("mubei");
    };
    stone_->play(fall == Fall::shown ? "mubei_open" : "mubei");
}
