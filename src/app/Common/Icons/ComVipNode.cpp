/*
 * Shows a VIP level as pictures in one `ColorLabel`, which `setString` empties and refills on each
 * call.
 */
#include "app/Common/Icons/ComVipNode.h"

#include "app/Data/Player/UserData.h"
#include "engine/text/DigitLabel.h"

void ComVipNode::init() {
    passesOpacity = true;
    colorLabel_ = &add<ColorLabel>();
    setString(firstLevel_);
}

void ComVipNode::setString(int64_t vipLv) {
    colorLabel_->cleanUp();
    if (vipLv == UserData::SvipLevel) {
        colorLabel_->addSprite("IMGUI/UserInfo/svip.png");
    } else {
        colorLabel_->addSprite("IMGUI/MainCityRes/City/vip.png", space_);
        colorLabel_->addSpriteEx(
            make<DigitLabel>("IMGUI/UserInfo/vipNumber.png", Size{23, 30}, '0', std::to_string(vipLv)));
    }
    // Comes after the sprites, so that the alignment covers all of them.
    colorLabel_->align(align_);
}
