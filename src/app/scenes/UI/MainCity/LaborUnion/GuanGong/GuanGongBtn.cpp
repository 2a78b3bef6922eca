/*
 * Shows the statue of a slot, idling until setNormal() plays its other animation; when that ends,
 * it idles again and then calls `blessed`.
 */
#include "app/scenes/UI/MainCity/LaborUnion/GuanGong/GuanGongBtn.h"

#include "engine/base/Format.h"

void GuanGongBtn::init() {
    body_ = &add<Figure>("Img/UiSpine/guanyu/guanyu.ExportJson");
    body_->play(formatText("guanyu0%didle", slot_));
}

void GuanGongBtn::setNormal(Callback<> blessed) {
    body_->onComplete = [this, blessed](const std::string&) {
        body_->onComplete = {};
        body_->play(formatText("guanyu0%didle", slot_));
        blessed();
    };
    body_->play(formatText("guanyu0%d", slot_));
}
