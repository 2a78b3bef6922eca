/*
 * Draws and claims rows that are either goals to reach or goods to buy; a "cost" in the row makes
 * the difference. NewActiveRows holds the parts that need no particular page: show() fills a cell
 * and gives its button the action, and claim() checks the cost and asks for a choice before it
 * calls back. NewActiveMainLayer joins the two and adds the purse and the way to the top-up.
 */
#include "app/scenes/UI/MainCity/Activity/Pages/NewActiveMainLayer.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Awards/SelectAwardLayer.h"
#include "app/Common/Hub/ActivityTitleBar.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Openers/City.h"
#include "engine/scene/Input.h"

namespace {

// Discounts are in tenths, so 10 is the full price.
constexpr int chooseOne = 2, fullPrice = 10;

// What counts, and the text for it, which takes the count that is needed.
constexpr std::pair<std::string_view, std::string_view> counted[]{
    {"consume", "NewACCellTip1"},        {"server_consume", "NewACCellTip1"},
    {"charge", "NewACCellTip2"},         {"server_charge", "NewACCellTip2"},
    {"rebate_charge", "NewACCellTip3"},  {"server_rebate_charge", "NewACCellTip3"},
    {"single_charge", "NewACCellTip4"},  {"server_single_charge", "NewACCellTip4"},
    {"normal_dungeon", "NewACCellTip5"}, {"elite_dungeon", "NewACCellTip6"},
    {"star_dungeon", "NewACCellTip7"},   {"god_weapon", "NewACCellTip8"},
    {"login_award", "NewACCellTip9"},    {"charge_award", "NewACCellTip10"},
};

bool isSold(const ClaimRow& row) {
    return row["cost"].exists();
}

// One that doesn't say can be had.
bool isLive(const ClaimRow& row) {
    return row["can_get"].toBool(true);
}

bool goesToTopUp(std::string_view kind, const ClaimRow& row) {
    // Such a row isn't dead though it can't be had yet: its button leads to the top-up.
    return kind == "charge_award" && !isLive(row);
}

void showButton(const Ui& cell, std::string_view kind, const ClaimRow& row, Callback<> act) {
    const bool live = isLive(row), leadsToTopUp = goesToTopUp(kind, row);
    const std::string caption = getLanText(leadsToTopUp ? "GogoTo" : isSold(row) ? "buyText" : "LingQue");
    // A row that can't be had gets another look but still takes taps, so that the player is told
    // why.
    const ButtonLook look{anniu(leadsToTopUp ? 2 : live ? 5 : 6), caption, 30, Click::award};
    cell.button("btnNode", look, [row, live, leadsToTopUp, act] {
        // The VIP level is tested before all else, so it also holds back the way to the top-up.
        if (user().viplv_ < row["need_vip"].toInt()) return showToast(getLanText("vipNotEnough"));
        live || leadsToTopUp ? act() : showToast(getLanText("elseactGet"));
    });
}

void showStrip(const Ui& cell, const ClaimRow& row) {
    if (isSold(row))
        cell.put<ExchargeAwardListNode>("awards", row.awardList, row["cost"], 475.f);
    else
        cell.put<AwardListNode>("awards", row.awardList, AwardListNode::Params{.width = 475, .spaced = true});
    cell.get("awards").drawOrder().front()->pos = {};
}

}  // namespace

std::string NewActiveRows::getCellNodeDesc(std::string_view kind, const ClaimRow& row) {
    const auto text = std::ranges::find(counted, kind, &std::pair<std::string_view, std::string_view>::first);
    // A kind that isn't in the table uses the row's own "desc"; for the others the text is built
    // from "need_cnt".
    return text == std::end(counted) ? row["desc"].toText() : getLanText(text->second, row["need_cnt"].toInt());
}

void NewActiveRows::show(const Ui& cell, std::string_view kind, const ClaimRow& row, Callback<> act) {
    const bool sold = isSold(row);
    cell.text("cellTitle", sold ? "" : getCellNodeDesc(kind, row));
    cell.show("avTitleBg", !sold);
    // Goods show what is left of the limit, goals how far the player is: 3 of 5 left gives "3/5",
    // and 20 of 50 done gives "20/50".
    cell.text("dayNumText", formatText("%d/%d", row[sold ? "left_cnt" : "now_cnt"].toInt(),
                                       row[sold ? "limit_cnt" : "need_cnt"].toInt()));
    showStrip(cell, row);

    const int64_t tenths = row["discount"].toInt(fullPrice);
    // The tag needs both a sale and less than 10 tenths; a goal doesn't show it even if it carries
    // a discount.
    cell.show("discount", sold && tenths < fullPrice);
    cell.text("discount/tenths", std::to_string(tenths) + getLanText("NewZhe"));
    cell.show("chooseOne", row["get_type"].toInt() == chooseOne);
    cell.show("vip", kind == "vip_week");
    if (kind == "vip_week") cell.keep<ComVipNode>("vip").setString(row["need_vip"].toInt());

    // The mark and the button share one place in the row's state: once the award is had, the first
    // replaces the second.
    cell.show("isHave", row.has_got);
    cell.show("btnNode", !row.has_got);
    showButton(cell, kind, row, std::move(act));
}

void NewActiveRows::claim(Node& page, const ClaimRow& row, Callback<const Json&> claim) {
    const Json cost = row["cost"];
    // Diamonds come first because a lack of them leads to the top-up; the rest of the cost is left
    // to checkRes(), and true from it ends the claim.
    if (ComFunc::getNumById("coin") < cost["coin"].toInt()) {
        ComFunc::jumpToCharge(page);
        return;
    }
    if (ComFunc::checkRes(page, cost)) return;
    // Without a choice to make, the claim goes out at once with an empty one. Otherwise it waits
    // for the dialog, and closing that without a choice claims nothing.
    if (row["get_type"].toInt() != chooseOne) return claim({});
    open<SelectAwardLayer>(page, row.awardList, page.whileAlive([claim](const std::optional<std::string>& chosen) {
        if (chosen) claim(*chosen);
    }));
}

void NewActiveMainLayer::showEntry() {
    ClaimListPage::showEntry();
    ui_.keep<ActivityTitleBar>("titleBar").show(entry_);
    ui_.text("text", entry_.value["text"].toText(getLanText("activeNothing")));
    // The purse is seen for two sales only. Its icon and count are set for other entries too, as
    // those of "7_item", but stay hidden.
    const bool souls = entry_.myId == "soul_sale";
    ui_.show("purse", souls || entry_.myId == "iron_ore_sale");
    ui_.picture("purse/icon", ComFunc::getStuffInfoById(souls ? "soul" : "7_item").picture_);
    ui_.text("purse/count", ComFunc::getNumById(souls ? "soul" : "7_item"));
}

void NewActiveMainLayer::showRow(const Ui& cell, const ClaimRow& row) {
    NewActiveRows::show(cell, entry_.myId, row, [this, row] {
        // It has moved up under the finger, in the place of the one that was bought.
        if (isSold(row) && the<Input>().repeatsDeed() && row.award_id != lastClaimed_) return;
        // This comes before claim(), which would otherwise ask for an award that can't be had yet.
        // The page is left first, and then the jump is made.
        if (goesToTopUp(entry_.myId, row)) {
            host_.leave();
            return checkJumpWithType("goToCharge");
        }
        NewActiveRows::claim(*this, row, [this, row](const Json& choice) { claim(row, choice); });
    });
}
