/*
 * Lets the player choose a number of shares and buys them. The number control only proposes a
 * value; numNodeCb limits it, stores it in count_ and has updateUI write it back along with the
 * costs. A successful purchase closes the dialog.
 */
#include "app/scenes/UI/MainCity/Snatch/SnatchBuyLayer.h"

#include "app/Common/Labels/NumAddNodeEasy.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"

void SnatchBuyLayer::initUI() {
    loadDialog("CSB/MainCity/Snatch/SnatchBuyLayer.csb");
    ui_.text("name", good_.name);
    ui_.button("btnUse", {anniu(5), getLanText("SnatchInfoCellNodeTip6")}, [this] { buy(); });
    ui_.keep<NumAddNodeEasy>("btnNum", [this](int64_t proposed) { numNodeCb(proposed); });
}

void SnatchBuyLayer::updateUI() {
    ui_.made<NumAddNodeEasy>("btnNum").setMyNum(count_);
    ui_.text("goldNum", getLanText("SnatchBuyLayerTip1", count_));
    ui_.text("coinNum", good_.cost_coin * count_);
    ui_.text("tokenNum", good_.cost_token * count_);
}

void SnatchBuyLayer::numNodeCb(int64_t proposed) {
    // Never below 0, even if more is pledged than the goal, so the range for the clamp below stays
    // valid.
    const int64_t left = std::max<int64_t>(good_.pledge_goal - good_.now_pledged, 0);
    const SnatchData::Most most = the<SnatchData>().getMaxSnatchNumber(good_.cost_token, good_.cost_coin, left);
    // Prompts only when the count already stood at the limit. With a limit of 10, going from 9 to
    // 19 just gives 10; asking for 11 from there explains what stops it.
    const bool atTheEnd = proposed > most.shares && count_ >= most.shares;
    count_ = std::clamp<int64_t>(proposed, 0, most.shares);
    updateUI();
    if (atTheEnd) prompt(most.limit);
}

void SnatchBuyLayer::prompt(SnatchData::Most::Limit limit) {
    using enum SnatchData::Most::Limit;
    if (limit == coin) ComFunc::jumpToCharge(*this, Lack::diamonds, [this] { updateUI(); });
    if (limit == token) showToast(getLanText("SnatchBuyLayerTip2"));
    if (limit == max) showToast(getLanText("SnatchBuyLayerTip3"));
}

void SnatchBuyLayer::buy() {
    // Ignores an empty choice, and a second tap while the first purchase is on its way.
    if (count_ <= 0 || isSending(Req::Active_BuyLottery)) return;
    send(Req::Active_BuyLottery, {{"good_id", good_.good_id}, {"cnt", count_}, {"cycle", good_.cycle}},
         Shown{good_.cost_coin * count_});
}
