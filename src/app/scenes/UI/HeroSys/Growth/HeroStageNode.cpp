/*
 * Raises a hero's stage, or sells the missing materials when they are the only thing lacking. The
 * base class gets the request, cost and effects as settings, and this class adds the texts, the
 * price and the choice between the two actions. `canFill()` makes that choice for both the drawing
 * and the tap, so the label and the action follow the same rule.
 */
#include "app/scenes/UI/HeroSys/Growth/HeroStageNode.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "rules/heroes/HeroRules.h"

HeroStageNode::HeroStageNode(HeroLayerNew& screen, Callback<> onChange)
    : HeroStepNode({.layout = "CSB/HeroSysNew/HeroStageNode.csb",
                    .resultLayout = "CSB/HeroSys/HeroStepUpConfirm.csb",
                    .request = Req::CardStageUp,
                    .method = KarmaOrigin::Method::stage,
                    .reached = &CardModule::stage_,
                    .cost = &CardModule::stageCostGoods_,
                    .animation = "stageUp",
                    .sound = "ui_card_shengjie"},
                   screen, std::move(onChange)) {}

void HeroStageNode::initUI() {
    HeroStepNode::initUI();
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{14, 5, ui_.get("btnUp"), getLanText("HeroStageNodeTip3")}};
    });
}

// Materials are sold only when nothing else is in the way of the next stage.
bool HeroStageNode::canFill() const {
    // The player's level sets the stage below which materials are for sale.
    const int bound = HeroGrowth::fillUpBound(the<DICT>().serverCardStageFillCfg, the<UserData>().getUserInfo().lv_);
    return hero().stage_ < bound && hero().lv_ >= hero().need_card_lv_ && hasGold() && !missing().empty();
}

void HeroStageNode::updateLabelString() {
    const int stage = hero().stage_;
    // Worked out once, so that currency, amount and label agree: diamonds for the missing
    // materials, or gold for the step itself.
    const bool top = stage >= HeroRules::maxStage, fills = canFill();
    ui_.show("myNode", !top);
    ui_.show("stageMax", top);
    ui_.text("stageText", CardModule::stageDesc(stage), HeroStageColor[stage]);
    ui_.text("stageNewText", CardModule::stageDesc(stage + 1), HeroStageColor[stage + 1]);
    showNeededLevel(hero().need_card_lv_);
    showPrice(fills ? "coin" : "gold", fills ? HeroGrowth::fillUpPrice(missing()) : goldCost());
    ui_.button("btnUp", {anniu(2), fills ? getLanText("HeroStageNodeTip2") : getLanText("upJie"), 35},
               [this] { menuCallback(); });
}

void HeroStageNode::menuCallback() {
    if (!ComFunc::checkOpen(Feature::heroStage)) return;
    // Has to come before the check for materials, which would otherwise stop the tap that should
    // buy them.
    if (canFill()) return cbFill();
    if (hero().stage_ >= HeroRules::maxStage) return showToast(getLanText("Text_HeroStageUp2"));
    // The chain ends at the first thing lacking, so a tap deals with one obstacle at a time, and
    // the step is taken only when none is left.
    if (!lacksLevel(hero().need_card_lv_, "Text_HeroStageUp4") && !lacksGold() && !lacksMaterials()) takeStep();
}

void HeroStageNode::cbFill() {
    // Worked out once more at the tap, and used for both the question and the payment, so the
    // player is asked about the very sum that is charged.
    const int64_t price = HeroGrowth::fillUpPrice(missing());
    pay(*this, {.price = price,
                .question = getLanText("HeroStageNodeTip1") + std::to_string(price) + getLanText("coinHelp"),
                .request = Req::CardFillUpStageDemand,
                .data = {{"ucid", screen_.ucid()}}});
}
