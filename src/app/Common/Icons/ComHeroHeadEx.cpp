/*
 * Fills a hero's wide tile. `init` loads the layout once and puts the recruit button into it, so
 * it has to run before `updateUI`, which looks its parts up by name. `updateUI` then sets
 * pictures, texts and visibility for whichever `Kind` it is given, so a reused cell shows nothing
 * of its earlier hero.
 */
#include "app/Common/Icons/ComHeroHeadEx.h"

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/UISpriteEx.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Rules/Colors.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"
#include "engine/draw/ProgressBar.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Label.h"

void ComHeroHeadEx::init() {
    passesOpacity = true;
    ui_ = Layout::load(*this, "CSB/Common/ComHeroHeadEx.csb");
    ui_.get("bg").passesTint = true;
    recruitBtn_ = &ui_.get("recruitBtn")
                       .add<QVButton>("IMGUI/Common/anniu2.png",
                                      QVButton::Caption{.text = Language::getLanText("Text_HeroTempleRecruit1"),
                                                        .labOutLine = AnniuOLColor[2]});
    // `onRecruit` is read at the tap and not here, so the owner may set or replace it after
    // `init`.
    recruitBtn_->onClick = [this] { onRecruit(); };
}

ComHeroHeadEx& ComHeroHeadEx::updateUI(const CardModule& hero, Kind kind) {
    const bool owned = kind == Kind::owned, lacking = kind == Kind::notOwned;
    auto& ground = ui_.get<Sprite>("bg");
    ground.setPicture(formatText("IMGUI/HeroSys/HeroListBg/heroBg%d.png", lacking ? 0 : hero.stageNew_));
    UISpriteEx::setDimmed(ground, lacking);

    ui_.get<Sprite>("bigHead").setPicture(formatText("IMGUI/Card/BigHead/%s.png", hero.cid_));
    ui_.get<Sprite>("skProp").setPicture(crystalBadge(hero.super_skill_type_));
    ui_.get<Sprite>("belong").setPicture(formatText("IMGUI/HeroSys/belongPic%d.png", hero.belong_));
    // Only an owned hero has stars and a name of its own; the other kinds show `init_star_` and
    // `name_`.
    ComFunc::showStarNoParticle(ui_.family<Sprite>("star", 5), owned ? hero.star_ : hero.init_star_);

    auto& heroName = ui_.get<Label>("heroName");
    heroName.setText(owned ? hero.newname_ : hero.name_);
    heroName.setColor(HeroStageColor[hero.stage_]);

    // A recruitable hero keeps its level badge but shows no fight power. Texts are written even
    // where their part is hidden.
    ui_.get("levelBg").visible = !lacking;
    ui_.get<Label>("level").setText(std::to_string(hero.lv_));
    ui_.get("power").visible = owned;
    ui_.get<DigitLabel>("fightPower").setText(std::to_string(hero.attributes_.fightPower));
    ui_.get("recruitBtn").visible = kind == Kind::recruitable;
    ui_.get("shards").visible = lacking;
    if (lacking) showShards(hero);
    return *this;
}

// 30 shards of 80 fill the bar to 37.5 percent and read "30/80". A need of 0 leaves the bar empty
// instead of dividing by it.
void ComHeroHeadEx::showShards(const CardModule& hero) {
    const int64_t have = the<ItemData>().returnCardPatchNumById(hero.cid_), need = hero.card_patch_;
    ui_.get<ProgressBar>("shardBar").setPercent(need > 0 ? 100.0 * double(have) / double(need) : 0);
    ui_.get<Label>("shardNum").setText(formatText("%d/%d", have, need));
}
