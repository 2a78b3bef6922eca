// The small signs on an item icon.

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Labels/ColorLabel.h"
#include "engine/base/Format.h"
#include "engine/draw/NinePatch.h"
#include "engine/draw/Sprite.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Label.h"

namespace {

constexpr Point upperLeft{-42, 40};
// From bottom to top: the shard cover at 1, stars at 2, the glow at 5, other marks at 6, labels at
// 10.
constexpr int starZ = 2, markZ = 6;

Label& writeOn(Sprite& mark, std::string_view text, float fontSize, Point pos) {
    // Clears whatever the mark carried, so a rewrite replaces the old text instead of covering it.
    // A label returned earlier is gone after the next call.
    mark.removeChildren();
    auto& label = mark.add<Label>(text, fontSize);
    label.setOutline(Color::black, 2);
    label.pos = pos;
    return label;
}

}  // namespace

// Each `Mark` has one sprite, made on first use and then reused. It comes back visible, so a
// caller that may want it hidden sets `visible` afterwards.
Sprite& ComStuffHead::showMark(Mark which, std::string_view picture, Point place) {
    Sprite*& sprite = marks_[size_t(which)];
    if (!sprite) {
        sprite = &add<Sprite>();
        sprite->z = which == Mark::shard ? 1 : markZ;
        sprite->passesOpacity = true;
    }
    if (sprite->file() != picture) sprite->setPicture(picture);
    sprite->pos = place;
    sprite->visible = true;
    return *sprite;
}

void ComStuffHead::showMarksOfKind() {
    // Hides what the last thing may have left before the new one puts on its own. The marks not
    // listed here belong to the caller and outlast `updateUI`.
    for (Mark own : {Mark::shard, Mark::token, Mark::starSign, Mark::refine, Mark::companionLv, Mark::weaponType})
        if (Sprite* sprite = mark(own)) sprite->visible = false;

    if (stuffInfo_.exPatch_) setPatchCover();
    if (stuffInfo_.exMessage_) setMessageCover();
    if (stuffInfo_.refinelv_ > 0) setBabyRefineLv(stuffInfo_.refinelv_);
    if (stuffInfo_.kind_ == StuffKind::weapon) setWeaponTip();
    if (stuffInfo_.kind_ == StuffKind::starPiece) showStar();
    if (stuffInfo_.kind_ == StuffKind::companion) setHarmLv(stuffInfo_.lv_);
}

void ComStuffHead::setPatchCover() {
    showMark(Mark::shard, "IMGUI/Stuff/StuffCase/scaseCover.png", {});
}

void ComStuffHead::setMessageCover() {
    showMark(Mark::token, "IMGUI/Stuff/StuffCase/messageIcon.png", upperLeft);
}

void ComStuffHead::showStar() {
    showMark(Mark::starSign, "IMGUI/MainCityRes/StarFaceRes/starIcon.png", upperLeft);
}

void ComStuffHead::setBabyRefineLv(int level) {
    // Made before the plus sign, whose place depends on the number's width. The sign moves left as
    // the number grows: a width of 21 puts it at 26, one of 42 at 5. The digits start 7 right of
    // its middle, so they end at 54 in both cases.
    auto digits = make<DigitLabel>("IMGUI/HeroSys/babyRefineNum.png", Size{21, 23}, '0', std::to_string(level));
    Sprite& plus = showMark(Mark::refine, "IMGUI/HeroSys/babyRefineAdd.png", {47 - digits->size.width, 40});
    digits->anchor.x = 0;
    digits->pos = plus.size.center() + Point{7, 0};
    // Otherwise a reused icon would pile up plates and digits.
    plus.removeChildren();
    auto& plate = plus.add<NinePatch>("IMGUI/Common/c_freeBg.png", Size{digits->size.width + 24, 27});
    plate.anchor.x = 0;
    plate.pos = {-3, plus.size.height / 2};
    plate.z = -1;
    // Handed over last, because the plate above still reads its width.
    plus.add(std::move(digits));
}

void ComStuffHead::setNewTip(bool shown) {
    // Hiding a mark that was never made does not create it; `showEquipedLb` works the same way.
    if (shown || mark(Mark::fresh))
        showMark(Mark::fresh, "IMGUI/MainCityRes/GodWeaponRes/gwNewTip.png", {0, 46}).visible = shown;
}

void ComStuffHead::setHarmLv(std::optional<int> level, std::optional<Point> onPicture) {
    const Sprite* old = mark(Mark::companionLv);
    // `onPicture` counts from the icon's lower left corner, and marks from its middle, hence the
    // half side. Without it the badge stays where it was, so a place given once survives the
    // `setHarmLv` call in `updateUI`.
    const Point place = onPicture ? *onPicture - Point{side / 2, side / 2} : old ? old->pos : Point{39, -40};
    Sprite& badge = showMark(Mark::companionLv, "IMGUI/MainCityRes/HaremRes/bitAccept.png", place);
    writeOn(badge, level ? std::to_string(*level) : "", 20, badge.size.center() + Point{0, 2});
}

void ComStuffHead::setWeaponTip() {
    if (stuffInfo_.left_weapon_ > 0) {
        const std::string picture = formatText("IMGUI/HeroSys/WeaponTypeImg/weaponImg%d.png", stuffInfo_.left_weapon_);
        showMark(Mark::weaponType, picture, {-40, 40}).setScale(0.7f);
    } else if (Sprite* type = mark(Mark::weaponType)) {
        type->visible = false;
    }
}

// `updateUI` does not call this, so the star shows the old number until it is called again.
void ComStuffHead::showLWeaponStar() {
    constexpr float scale = 0.7f;
    Sprite& star = showMark(Mark::equipmentStar, "IMGUI/Common/star_01.png", {12, -47});
    star.setScale(scale);
    star.visible = stuffInfo_.star_ > 0;
    // The label is a child of the shrunken star, so its scale and offset are divided by 0.7. The
    // text comes out at full size, 20 points left of the star's middle.
    writeOn(star, std::to_string(stuffInfo_.star_), 22, star.size.center() - Point{20 / scale, 0}).setScale(1 / scale);
}

void ComStuffHead::showEquipedLb(bool shown) {
    if (shown || mark(Mark::equipped))
        showMark(Mark::equipped, "IMGUI/HeroSys/HeroArmor/armorEquipedLb.png", {}).visible = shown;
}

void ComStuffHead::noShowCardStar() {
    showsCardStars_ = false;
    showCardStar();
}

// A token's stars stand in a column. A hero's lie in a row, which gives way to a text on the icon's foot.
void ComStuffHead::showCardStar() {
    // A hero's shard shows no stars, though it is a card.
    if (!showsCardStars_ || !stuffInfo_.isCard() || stuffInfo_.exPatch_) {
        for (Sprite* star : cardStars_) star->visible = false;
        return;
    }
    while (cardStars_.size() < 5) {
        Sprite& star = *cardStars_.emplace_back(&add<Sprite>());
        star.setScale(0.8f);
        star.z = starZ;
    }
    const bool inColumn = stuffInfo_.exMessage_;
    // Depends on visibility and not existence, since both labels may have been made but not shown.
    const bool footTaken = (numLb_ && numLb_->visible) || (lvLb_ && lvLb_->visible);
    // The column runs down from 40 in steps of 19, to -36 for the fifth star. The row starts at 0
    // and relies on `showStar` to centre it on 0, which only the row asks for.
    for (int i = 0; i < 5; ++i)
        cardStars_[i]->pos = inColumn ? Point{44, 40 - 19 * i} : Point{22 * i, footTaken ? 50 : -44};
    ComFunc::showStar(cardStars_, stuffInfo_.init_star_, {.centreX = inColumn ? std::nullopt : std::optional(0.f)});
}
