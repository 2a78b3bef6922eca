/*
 * Builds a framed number with an icon, both children of the frame and placed in its space. The
 * number is held by its right middle, so longer ones grow to the left.
 */
#include "app/Common/Labels/NumIcon.h"

#include "config.h"
#include "engine/draw/Sprite.h"

void NumIcon::init() {
    auto& frame = add<Sprite>(params_.isLong ? "IMGUI/MainCityRes/City/ziyuankuang.png" : "IMGUI/BG/bg_gold.png");
    auto& icon = frame.add<Sprite>(params_.iconname);
    icon.pos = {30, 27};
    icon.setScale(params_.sc);
    number_ = &frame.add<Label>("", TextStyle{.font = FONTFAMILYNAME, .size = 22});
    number_->anchor = {1, 0.5};
    number_->pos = {params_.isLong ? 180 : 158, 26};
    setString(params_.num);
}
