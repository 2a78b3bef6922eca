/*
 * Shows how far the guild's joint top-up has come and the list of awards it unlocks. The numbers
 * come from GroupBuyData: updateUI() reads them again after each reply and refreshes the list,
 * whose cells read their rows. A tap on an award goes through claim(), which either explains what
 * is missing or sends the request.
 */
#include "app/scenes/UI/MainCity/LaborUnion/GroupBuy/GroupBuyLayer.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Guild/GroupBuyData.h"
#include "app/Data/Player/User.h"
#include "app/Openers/Shops.h"
#include "engine/base/Format.h"

namespace {

const GroupBuyData& store() {
    return the<GroupBuyData>();
}

// The same amount stands in the rules, the tip and the refusal of claim(), so the three agree.
int64_t baseCost() {
    return the<DICT>().serverMainCfg["group_buy_basecost"].toInt();
}

}  // namespace

void GroupBuyLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/GroupBuyLayer.csb", Outside::never);
    ui_.button("ruleNode", {.picture = "IMGUI/MainCityRes/GodWeaponPalaceRes/gPARuleBtn.png", .scale = 0.6f}, [] {
        const Json rules = Language::getLanTable("CommonRulesTip2");
        CommonRules::showDlg("groupBuyRule", {}, formatText(rules["groupBuyRuleXX"].toText(), baseCost()));
    });
    ui_.button("chargeNode", {anniu(5), getLanText("ComFuncRecharge"), 35, Click::sure, 0.8f},
               [this] { openTopUp(*this, [this] { send(Req::guild_guild_groupon_info); }); });
    list_ = &ui_.grid("list", {630, 160}, "CSB/MainCity/LaborUnion/GroupBuyCellNode.csb", store().myData(),
                      [this](const Ui& cell, const GroupBuyData::Row& row, int index) {
                          // The guild's count decides the label, but the bright button also needs
                          // can_get. With 12 of 10 reached and can_get false, the button reads as
                          // claimable yet stays dim, and a tap gives the tip.
                          const bool reached = row.now_cnt >= row.need_cnt;
                          // The list is updated right after keep(), so the cell shows the awards
                          // of the row it now stands for.
                          cell.keep<AwardListNode>("awards", row.awardList, AwardListNode::Params{.width = 453})
                              .upDateList(row.awardList);
                          cell.text("count", std::to_string(row.now_cnt) + "/" + std::to_string(row.need_cnt));
                          cell.show("isHave", row.has_got);
                          cell.show("btnGet", !row.has_got);
                          cell.button("btnGet",
                                      {anniu(reached && row.can_get ? 5 : 6),
                                       getLanText(reached ? "LingQue" : "weidacheng"), 35, Click::award, 0.8f},
                                      [this, index] { claim(index); });
                      });
}

void GroupBuyLayer::updateUI() {
    const Json& info = store().getGroupBuyInfo();
    // A missing next level becomes -1. Without a positive next level the bar is filled as 1 of 1
    // and the text reads "max"; otherwise 300 of 500 reads "300/500".
    const int64_t charged = info["guild_charged_coin"].toInt(), next = info["next_lv_coin"].toInt(-1);
    const int64_t mine = info["my_charged_coin"].toInt();
    const double ratio = info["rebate_ratio"].toReal();
    ui_.bar("chargeBar", next > 0 ? charged : 1, next > 0 ? next : 1);
    ui_.text("chargeNum", next > 0 ? std::to_string(charged) + "/" + std::to_string(next) : "max");
    ui_.text("backLv", getLanText("tuangouBackTip", info["groupon_lv"].toInt()));
    ui_.text("joinChargeNum", info["guild_charged_user"].toInt());
    ui_.text("backTip", getLanText("tuangouTip", baseCost()));
    ui_.text("chargedNum", mine);
    // The cast cuts off decimals, and a product can fall just short of a whole number: 100 * 0.29
    // comes out slightly below 29 and would show 28 without the small addition.
    ui_.text("chargedBackNum", int64_t(double(mine) * ratio + 1e-6));
    ui_.text("chargedBackPer", Json(ratio * 100).toText() + "%");
    ui_.text("myCoin", user().coin_);
    list_->refresh();
}

void GroupBuyLayer::claim(int index) {
    const std::vector<GroupBuyData::Row>& rows = store().myData();
    // The rows may have become fewer since the cell was drawn.
    if (index >= std::ssize(rows)) return;
    const GroupBuyData::Row& row = rows[size_t(index)];
    if (!row.can_get) return showToast(getLanText("tuangouCanHave", baseCost(), row.need_cnt));
    send(Req::guild_get_groupon_award, {{"award_id", row.award_id}});
}
