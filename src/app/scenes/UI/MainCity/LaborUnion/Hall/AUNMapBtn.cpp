/*
 * Builds a building's animated body and name image from a look, and switches the body between its
 * resting and its active animation, going back to rest whenever one completes.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNMapBtn.h"

#include "app/Common/Toolkit.h"
#include "engine/figure/Figure.h"

// Keeps a reference to the look, not a copy, so the look must outlive the button.
AUNMapBtn::AUNMapBtn(const Look& look)
    : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::shares}), look_(look) {}

void AUNMapBtn::init() {
    tag = look_.id;
    pos = look_.place;
    body_ = &add<Figure>("Img/UiSpine/LaborUnion/LaborUnion.ExportJson");
    body_->onComplete = [this](const std::string&) { setNormal(); };
    nameSp_ = &add<Sprite>("IMGUI/MainCityRes/LaborUnionRes/buildname/" + std::string(look_.nameImage));
    nameSp_->pos = look_.namePlace;
    nameSp_->z = 1;
    // The name image answers to the finger as well: the touch box spans it and the building.
    setTouchBox(look_.touchRect.united(nameSp_->box()));
    setNormal();
}

void AUNMapBtn::setClick() {
    body_->play(look_.active);
}

void AUNMapBtn::setNormal() {
    body_->play(look_.rest);
}
