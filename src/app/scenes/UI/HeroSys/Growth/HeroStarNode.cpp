/*
 * Shows the hero's present and next star count with the gain and price of the step, and sends the
 * star request on a tap. The constructor gives the base class the layouts, the request and the
 * hero's fields for star and cost. The base then calls `updateLabelString` on every redraw, and
 * `takeStep` hands the tap back to it.
 */
#include "app/scenes/UI/HeroSys/Growth/HeroStarNode.h"

#include "app/Common/Icons/StarRow.h"
#include "rules/heroes/HeroRules.h"

HeroStarNode::HeroStarNode(HeroLayerNew& screen, Callback<> onChange)
    : HeroStepNode({.layout = "CSB/HeroSysNew/HeroStarNode.csb",
                    .resultLayout = "CSB/HeroSys/HeroStarUpConfirm.csb",
                    .request = Req::CardStarUp,
                    .method = KarmaOrigin::Method::star,
                    .reached = &CardModule::star_,
                    .cost = &CardModule::starCostGoods_,
                    .animation = "starUp",
                    .sound = "ui_card_shengxing"},
                   screen, std::move(onChange)) {}

void HeroStarNode::updateLabelString() {
    const int stars = hero().star_;
    const bool top = stars >= HeroRules::maxStar;
    ui_.show("myNode", !top);
    ui_.show("starMax", top);
    ComFunc::showStarNoParticle(ui_.family<Sprite>("star_", 5), stars, false, 0);
    ComFunc::showStarNoParticle(ui_.family<Sprite>("star_", 5, 6), stars + 1, false, 0);
    ui_.text("desc", gainText());
    showNeededLevel(hero().need_card_lv_star_);
    showPrice("gold", goldCost());
    const std::string caption = awakens() ? getLanText("Text_HeroStarUp7") : getLanText("Text_HTDetaillistcellNode1");
    ui_.button("btnUp", {anniu(2), caption, 35}, [this] { menuCallback(); });
}

std::string HeroStarNode::gainText() const {
    const int next = hero().star_ + 1;
    const auto offer = hero().star_offer_.find(next);
    const Stats gain = offer == hero().star_offer_.end() ? Stats{} : offer->second;
    // `talent` is the place of `next` in `talentStars`, counted from 1: a match with the second
    // entry names talent 2. Without a match the plain tip is used.
    for (int talent = 1; const int stars : HeroGrowth::talentStars) {
        if (stars == next) return getLanText("HeroStarNodeTip1", gain.critical_hit, gain.luck, talent);
        ++talent;
    }
    return getLanText("HeroStarNodeTip2", gain.critical_hit, gain.luck);
}

void HeroStarNode::menuCallback() {
    if (hero().star_ >= HeroRules::maxStar) return showToast(getLanText("Text_HeroStarUp2"));
    // Each check tells the player what is missing and ends the tap, so one obstacle is shown at a
    // time.
    if (lacksLevel(hero().need_card_lv_star_, awakens() ? "Text_HeroStarUp4" : "Text_HeroStarUp3")) return;
    if (!lacksMaterials() && !lacksGold()) takeStep();
}
