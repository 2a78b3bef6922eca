/*
 * Stacks two sprites, plate and label, and swaps both between the normal and the selected pictures
 * as the finger presses and lifts. `init` makes the sprites from `normal_`, so `upState`, which
 * draws on them, has to come after it.
 */
#include "app/Common/Buttons/QVButtonEx.h"

QVButtonEx::QVButtonEx(Params params)
    : TapControl({.wakeSeconds = 0.15, .travel = 40, .touch = TouchMode::swallows}),
      normal_(std::move(params.normal)),
      selected_(std::move(params.selected)) {
    setBtnDisable(params.isDisable);
}

void QVButtonEx::init() {
    setNormalImage(normal_.plate);
    setNormalImageLb(normal_.label);
}

void QVButtonEx::setNormalImage(std::string_view plate) {
    normal_.plate = plate;
    // Whatever hung on the old plate sprite goes with it.
    if (plate_) plate_->remove();
    plate_ = &add<Sprite>(normal_.plate);
    plate_->z = -1;  // under the label, and under whatever the screen has hung on the tab
}

void QVButtonEx::setNormalImageLb(std::string_view label) {
    normal_.label = label;
    if (label_) label_->remove();
    label_ = &add<Sprite>(normal_.label);
}

void QVButtonEx::upState(const Faces& selected, bool disable) {
    if (!selected.plate.empty()) selected_.plate = selected.plate;
    if (!selected.label.empty()) selected_.label = selected.label;
    setBtnDisable(disable);
    // A release would bring back `normal_`, but a disabled tab takes no new press and keeps these.
    showFaces(selected_);
}

void QVButtonEx::pressChanged() {
    if (!pressed()) stopAllActions();
    for (Sprite* sprite : {plate_, label_}) sprite->setScale(pressed() ? 0.9f : 1);
    showFaces(pressed() ? selected_ : normal_);
}

void QVButtonEx::showFaces(const Faces& faces) {
    plate_->setPicture(faces.plate);
    label_->setPicture(faces.label);
}
