/*
 * Sells packs of resources in a dialog. Each move of the picker runs choose, which quotes anew and
 * keeps the count and price that buy then uses. When the day or VIP level changes the limit,
 * setLimit gives the picker its new range.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGBuyResNode.h"

#include "app/Common/Labels/NumAddNode.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapFeatures.h"

namespace {

Quote quoteOf(int64_t packs) {
    return ComFunc::getNeedCoinByVipTimeByTime("buy_slg_res_cnt", "buy_slg_res_coin", packs);
}

}  // namespace

CLayerBase* FromMap::resources(Node& screen) {
    return &open<SLGBuyResNode>(screen);
}

void SLGBuyResNode::initUI() {
    resNumPer_ = the<SLGData>().buyResInfo();
    loadDialog("CSB/SLG/SLGBuyResNode.csb");
    ui_.button("btnUse", {anniu(2), getLanText("use")}, [this] { buy(); });
    picker_ = &ui_.put<NumAddNode>("picker", 0, quoteOf(0).left(),
                                   Callback<int64_t>([this](int64_t packs) { choose(packs); }));
    // Set only once the picker stands, so that a count reported while it is built can't open the
    // limit's prompt.
    showTop_ = true;
    whenOutdated(*this, [this] { setLimit(willBuyNum_); });
}

void SLGBuyResNode::choose(int64_t packs) {
    willBuyNum_ = packs;
    const Quote quote = quoteOf(packs);
    price_ = quote.price;
    ui_.text("coinNum", price_);
    ui_.text("goldNum", resNumPer_ * packs);
    ui_.text("leftTimes", getLanText("AcheronTip3", quote.left(), quote.limit));
    const bool isAtTop = !ComFunc::getNNextHaveTimes("buy_slg_res_cnt");
    ui_.text("tip", getLanText(quote.left() > 0 ? "SLGTenTop6" : isAtTop ? "ComFuncDayTimeOver" : "SLGTenTop7"));
    if (quote.left() == 0 && showTop_) tellLimit();
}

void SLGBuyResNode::tellLimit() {
    ComFunc::jumpToCharge(*this, Lack::dailyLimit("buy_slg_res_cnt"), whileAlive([this] { setLimit(0); }));
}

// The day's, or that of another VIP level.
void SLGBuyResNode::setLimit(int64_t chosen) {
    // setAllNum may lead back into choose. With nothing left to buy, the prompt would then open
    // again each time it ends in setLimit(0).
    showTop_ = false;
    picker_->setAllNum(0, quoteOf(0).left(), chosen);
    showTop_ = true;
}

void SLGBuyResNode::buy() {
    // Tells a player who has chosen nothing apart from one who has nothing left to choose.
    if (willBuyNum_ < 1) return showToast(getLanText(quoteOf(0).left() > 0 ? "SLGChooseSome" : "SLGSOneTip4"));
    // A further tap before the reply must not pay twice.
    if (isSending(Req::SlgBuyResources)) return;
    pay(*this, {.price = price_, .then = [this](Shown shown) {
                    the<SLGData>().sendRequest(*this, Req::SlgBuyResources, {{"cnt", willBuyNum_}}, shown);
                }});
}
