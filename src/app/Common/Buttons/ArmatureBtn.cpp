/*
 * Plays the named animation as the button's look and scales that figure under the finger.
 */
#include "app/Common/Buttons/ArmatureBtn.h"

ArmatureBtn::ArmatureBtn(std::string_view filePath, std::string_view armName, TouchBox area)
    : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = area.isSwallow ? TouchMode::swallows : TouchMode::shares}),
      filePath_(filePath),
      armName_(armName),
      box_(area.size) {}

void ArmatureBtn::init() {
    armature_ = &add<Figure>(filePath_);
    armature_->play(armName_);
    // Centres the box on the node: 100 by 100 starts at (-50, -50).
    setTouchBox({-box_.center(), box_});
}

void ArmatureBtn::pressChanged() {
    if (!pressed()) stopAllActions();
    armature_->setScale(pressed() ? pressedScale_ : 1);
}
