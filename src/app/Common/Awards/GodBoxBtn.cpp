/*
 * Drives a chest figure through its animations: "box" while closed, "box_open1" while it bursts
 * and "box_open2" once open.
 */
#include "app/Common/Awards/GodBoxBtn.h"

#include "app/Common/Sound/MusicDirector.h"
#include "engine/figure/Figure.h"

void GodBoxBtn::init() {
    TapControl::init();
    armature_ = &add<Figure>("Img/UiSpine/godplace/godplace.ExportJson");
    showOpen(false);
}

void GodBoxBtn::pressChanged() {
    armature_->setScale(pressed() ? 0.95f : 1);
}

void GodBoxBtn::showOpen(bool open) {
    const std::string_view animation = open ? "box_open2" : "box";
    // Asking for the state that is already shown doesn't restart its animation.
    if (armature_->animation() != animation) armature_->play(animation);
}

void GodBoxBtn::setBoxOpen(Callback<> opened) {
    MusicDirector::playUIAward();
    armature_->play("box_open1");
    armature_->onComplete = [this, opened](const std::string& animation) {
        // The handler stays set and also hears later animations end, which must not report another
        // opening.
        if (animation != "box_open1") return;
        showOpen(true);
        opened();
    };
}
