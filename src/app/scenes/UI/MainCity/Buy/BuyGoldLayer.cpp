/*
 * Fits the daily purchase dialog to buying gold. It opens from the city, quotes the price and the
 * gold for the chosen count, and tells what came of a purchase before the base class handles the
 * reply.
 */
#include "app/scenes/UI/MainCity/Buy/BuyGoldLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "rules/trade/GoldYield.h"

CLayerBase* FromCity::buyGold(Node& city) {
    return &open<BuyGoldLayer>(city);
}

void BuyGoldLayer::initUI() {
    loadDialog("CSB/MainCity/BuyGold/BuyGoldLayer.csb");
    ui_.button("btnUse", {anniu(5), getLanText("use")}, [this] { buy(); });
    addPicker("btnNum");
    // Here the count of purchases left is hidden, and the exchange is drawn larger.
    if (BUYSERVER) {
        ui_.show("leftTimes", false);
        ui_.get("exchange").setScale(1.2f);
    }
}

void BuyGoldLayer::showQuote(const Quote& quote, int64_t count) {
    // Yields are listed by player level, with the number as text: level 12 reads the row "12".
    const Json row = the<DICT>().serverBuyGoldCfg[std::to_string(the<UserData>().getUserInfo().lv_)];
    ui_.text("leftTimes", getLanText("todayTimes") + formatText("%d/%d", quote.left(), quote.limit));
    ui_.text("coinNum", quote.price);
    ui_.text("goldNum", goldYield(row, quote.bought, count));
}

void BuyGoldLayer::cbRequest(Request request, const Json& reply) {
    const std::string luck = reply["beishu_show"].toText(), gold = reply["gold"].toText("0");
    // With a luck text in the reply, that leads the message; a reply without gold reads as "0".
    showToast((luck.empty() ? getLanText("gxhdGold1") : luck + getLanText("gxhdGold2")) + gold);
    DailyPurchaseLayer::cbRequest(request, reply);
}
