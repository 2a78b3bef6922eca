/*
 * Draws a hero's head with frame, stars and, in the `whole` look, level, country and stage.
 * `updateUI` is the centre: it stores the portrait and redraws the layout together with the name
 * and crystal badge, if these were added. The `show...` methods create their parts at the first
 * call and reuse them later. Portraits come from a card the player holds or, through
 * `HeroPortrait::of`, from a card id with chosen values.
 */
#include "app/Common/Icons/ComHeroHead.h"

#include <cmath>

#include "app/Common/Icons/StuffInfoTip.h"
#include "app/Common/Icons/UISpriteEx.h"
#include "app/Common/Labels/ComProgress.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Colors.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"
#include "engine/text/Label.h"

namespace {
constexpr Point below{0, -75};
constexpr Point barOverName{0, -65}, nameUnderBar{0, -87};
}  // namespace

std::string countryBadge(int64_t belong) {
    // Numbers outside 1 to 4 and 6 fall back to badge 1, so 0 and 5 both show "belongPic1.png".
    return formatText("IMGUI/HeroSys/belongPic%d.png", (belong >= 1 && belong <= 4) || belong == 6 ? belong : 1);
}

std::string crystalBadge(int superSkillType) {
    return formatText("IMGUI/BattleField/TeamConfirm/sk%d.png", superSkillType);
}

// The country isn't taken over from the card; while it is unset, `showStageAndCountry` reads it
// from the base card.
HeroPortrait::HeroPortrait(const CardModule& hero)
    : cid_(hero.cid_),
      ucid_(hero.ucid_),
      name_(hero.name_),
      newname_(hero.newname_),
      lv_(hero.lv_),
      stage_(hero.stage_),
      star_(hero.star_),
      init_star_(hero.init_star_),
      super_skill_type_(hero.super_skill_type_) {}

HeroPortrait HeroPortrait::of(std::string_view cid, int lv, int stage, int star) {
    HeroPortrait hero;
    // With an unknown id the portrait keeps its defaults, and just the values set below are filled
    // in.
    if (the<DICT>().getBaseCardByCid(cid).exists()) hero = the<CardData>().getBaseCardByCid(cid);
    hero.cid_ = hero.ucid_ = cid;
    // Needs the base card's `name_`, so it must come after the lookup above.
    hero.newname_ = withPlus(hero.name_, CardData::getStageAdd(stage));
    hero.lv_ = lv;
    hero.stage_ = stage;
    hero.star_ = star;
    return hero;
}

void ComHeroHead::init() {
    ui_ = Layout::load(*this, "CSB/Common/BaseTempleHeadNode.csb");
    // The stars must be found before `updateUI`, which passes them on to be drawn.
    stars_ = ui_.family<Sprite>("templeHeadStar", 5);
    updateUI(cardInfo_);
}

ComHeroHead& ComHeroHead::updateUI(const HeroPortrait& hero) {
    visible = !hero.cid_.empty();
    // An empty id hides the head and leaves the last hero in `cardInfo_`; a later call with an id
    // shows it again.
    if (!visible) return *this;
    cardInfo_ = hero;

    const bool whole = look_ == Look::whole, bare = look_ == Look::isNothing;
    setPictureOr(ui_.get<Sprite>("templeHeadSp"), formatText("IMGUI/Card/Head/%s.png", hero.cid_));
    // The look decides frame and stars together: `whole` uses the hero's own stage and stars,
    // `isNothing` takes frame 4 and no stars, and any other look takes frame 1 and the initial
    // stars.
    ui_.get<Sprite>("templeBg").setPicture(framePicture(whole ? CardData::getStageNew(hero.stage_) : bare ? 4 : 1));
    ComFunc::showStarNoParticle(stars_, whole ? hero.star_ : bare ? 0 : hero.init_star_, false, 0);
    ui_.get("progress").visible = whole;
    if (whole) showStageAndCountry();
    // These two pointers are set once the part has been asked for, so a head without a name or
    // badge doesn't gain one here.
    if (name_) writeName();
    if (skProp_) showSkProp();
    return *this;
}

void ComHeroHead::showStageAndCountry() {
    ui_.get<Label>("templeHeadLv").setText(std::to_string(cardInfo_.lv_));
    ui_.get<Sprite>("belong").setPicture(
        countryBadge(cardInfo_.belong_.value_or(the<DICT>().getBaseCardByCid(cardInfo_.cid_)["belong"].toInt())));

    // One stage number carries two things: `getStageNew` picks the picture of the badge, and
    // `getStageAdd` gives the plus written on it. At plus 0 the badge is hidden.
    const int plus = CardData::getStageAdd(cardInfo_.stage_);
    auto& badge = ui_.get<Sprite>("stageAdd");
    badge.visible = plus > 0;
    badge.setPicture(formatText("IMGUI/Stuff/StuffCase/boxAdd%d.png", CardData::getStageNew(cardInfo_.stage_)));
    ui_.get<Label>("stageAddNum").setText(std::to_string(plus));
}

void ComHeroHead::writeName() {
    name_->setText(cardInfo_.newname_.empty() ? cardInfo_.name_ : cardInfo_.newname_);
    // The colour goes by the full stage, not by the reduced one that picks the frame.
    name_->setColor(HeroStageColor[cardInfo_.stage_]);
}

ComHeroHead& ComHeroHead::showName() {
    if (!name_) {
        name_ = &add<Label>("", 25);
        name_->name = "nameLb";
        name_->pos = below;
        // The box is 20 points wider than the head; a longer name shrinks to fit it.
        name_->setBox({side + 20, 0});
        name_->setAlign(Align::center);
        name_->setShrinksToFit(true);
    }
    writeName();
    return *this;
}

ComHeroHead& ComHeroHead::showSkProp() {
    if (!skProp_) skProp_ = &add<Sprite>();
    skProp_->setPicture(crystalBadge(cardInfo_.super_skill_type_));
    skProp_->pos = {0, 52};
    skProp_->setScale(0.8f);
    return *this;
}

ComHeroHead& ComHeroHead::showNameAndSkPropEx() {
    // Must come first, as it creates the label that the next lines change.
    showName();
    name_->setFontSize(22);
    name_->setOutline(Color::black, 2);
    return showSkProp();
}

void ComHeroHead::setDark(bool dark) {
    // Dims the portrait alone; `setDarkLee` adds the frame and the stars.
    UISpriteEx::setDimmed(ui_.get("templeHeadSp"), dark);
}

void ComHeroHead::setDarkLee(bool dark) {
    setDark(dark);
    UISpriteEx::setDimmed(ui_.get("templeBg"), dark);
    for (Sprite* star : stars_) UISpriteEx::setDimmed(*star, dark);
}

void ComHeroHead::showForbiden(bool forbidden) {
    if (!forbidden_) forbidden_ = &add<Sprite>("Img/Fight/ui/skForbidden.png");
    forbidden_->z = 100;
    forbidden_->visible = forbidden;
}

void ComHeroHead::showBlood(double share) {
    // Places are chosen once, when the bar is made: a name that exists by then moves down to make
    // room. Where both are wanted, call `showName` before the first `showBlood`.
    if (!blood_) {
        blood_ = &add<ComProgress>("Img/Fight/bloodBg.png", "Img/Fight/blood2.png");
        bloodText_ = &add<Label>("", 22);
        bloodText_->name = "bloodText";
        bloodText_->setOutline(Color::black, 2);
        blood_->pos = bloodText_->pos = name_ ? barOverName : below;
        if (name_) name_->pos = nameUnderBar;
    }
    blood_->setProgress(100 * share);
    // In whole percent, and never "0%" or "100%" of a hero who is neither dead nor unhurt.
    const bool hurt = share > 0 && share < 1;
    // A share of 0.004 rounds to 0 and is raised to 1; 0.997 rounds to 100 and is lowered to 99.
    // At exactly 0 or 1 the text is empty and the bar speaks for itself.
    bloodText_->setText(hurt ? formatText("%d%%", std::clamp(std::round(100 * share), 1.0, 99.0)) : "");
}

void ComHeroHead::hideStar() {
    for (Sprite* star : stars_) star->visible = false;
}

Owned<Node> ComHeroHead::makeTooltip() const {
    StuffInfo hero = ComFunc::getStuffInfoById(cardInfo_.cid_);
    // An id without stuff info gives no tooltip.
    if (!hero.exists()) return nullptr;
    // The info found by id describes the card in general, so this hero's name and stage are
    // written over it.
    hero.newname_ = cardInfo_.newname_;
    hero.quality_ = cardInfo_.stage_;
    return make<StuffInfoTip>(std::move(hero), StuffInfoTip::MyHero::yes);
}
