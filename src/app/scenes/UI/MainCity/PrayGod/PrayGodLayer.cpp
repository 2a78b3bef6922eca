#include "app/scenes/UI/MainCity/PrayGod/PrayGodLayer.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/PrayGod/DrawSequence.h"
#include "app/scenes/UI/MainCity/PrayGod/PayGodAwardListLayer.h"
#include "engine/base/Random.h"
#include "rules/trade/Bag.h"
#include "rules/trade/Draws.h"

namespace {

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

const DrawInfo& infoOf(PrayGodLayer::Kind kind) {
    const BarGachaData& store = the<BarGachaData>();
    return kind == PrayGodLayer::gold ? store.getGoldGachaInfo() : store.getCoinGachaInfo();
}

// A node of one box: "timeText" of the gold box is "timeText1".
std::string of(const char* name, int box, const char* ending = "") {
    return name + std::to_string(box) + ending;
}

std::string freeLine(const DrawInfo& info) {
    const int64_t wait = info.next_free_gacha_time.value_or(0) - now();
    if (wait > 0) return ComFunc::getHourMinSec(wait).text() + getLanText("Text_PrayGodLayer9");
    if (!info.isFree()) return getLanText("Text_PrayGodLayer1");
    if (!info.rest_cnt) return getLanText("isFree");
    return getLanText("isFree") + ": " + std::to_string(*info.rest_cnt) + "/" + std::to_string(info.total_cnt);
}

std::string bodyOf(const std::string& cid) {
    return "IMGUI/Card/Body/" + cid + ".png";
}

}  // namespace

CLayerBase* FromCity::heroDraws(Node& city) {
    return &open<PrayGodLayer>(city);
}

void PrayGodLayer::initUI() {
    loadCsbFile("CSB/MainCity/PrayGod/PrayGodLayer.csb");
    for (const char* part : {"front", "controls"}) ComFunc::shrinkInFlatWindow(ui_.get(part));
    addCloseButton(ui_.get("closeBtnNode"));
    sequence_ = &ui_.get("afterNode").add<DrawSequence>();
    for (const Kind kind : {gold, coin, vip})
        addButton(of("gachaBtnNode", kind), "Text_PrayGodLayer3", [this, kind] { flip(kind); });
    for (const Kind kind : {gold, coin}) {
        for (const Draw draw : {Draw{kind, 1}, Draw{kind, 10}})
            addButton(of("gachaBtnNodeAfter", kind, draw.count == 1 ? "1" : "2"), labelKey(draw),
                      [this, draw] { menuCallback(draw); });
        ui_.button(of("poolBtnNode", kind), {"IMGUI/MainCityRes/PrayGodRes/GachaAwardIist/showGaBtn.png"},
                   [this, kind] { open<PayGodAwardListLayer>(*this, kind == gold ? DrawPool::gold : DrawPool::coin); });
    }
    addButton("gachaBtnNodeAfter32", "buyText", [this] { menuCallback({vip, 1}); });
    addButton("surBtnNode", "T_sure", [this] { showResults(false); });
    fillVipBox();
    ComFunc::runTimeTextAction(ui_.get("afterTimeText"));

    infoUpdate();
    every(1, [this] { infoUpdate(); });
    whenOutdated(*this, [this] { send(Req::GachaGetGachaInfo); });
    showNextHero();
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{2, 4, ui_.get("gachaBtnNode2"), getLanText("PrayGodTip4")}};
    });
}

StandardButton& PrayGodLayer::addButton(const std::string& slot, const std::string& textKey, Callback<> onClick) {
    return ui_.button(slot, {anniu(2), getLanText(textKey), 35, Click::sure, 0.85f}, std::move(onClick));
}

void PrayGodLayer::fillVipBox() {
    const VipDrawInfo& info = the<BarGachaData>().getVipGachaInfo();
    for (const char* label : {"moneyNum3", "moneyNumAfter32"}) ui_.text(label, costText({vip, 1}));
    if (!info.weekData.empty()) {
        ui_.picture("tuhaoPanel", bodyOf(info.weekData[0].id_));
        ui_.put<ComStuffHead>("gpGachBgCover31", info.weekData[0]).showCardAnime().addLongCall();
    }
    for (size_t i = 0; i < std::min<size_t>(info.pathData.size(), 3); ++i)
        ui_.put<ComStuffHead>(of("dayCard", int(i) + 1), info.pathData[i]).addLongCall();
}

void PrayGodLayer::flip(Kind kind) {
    Node& box = ui_.get(of("Node", kind));
    if (box.hasActions() || !ui_.get(of("proNode", kind)).visible) return;
    constexpr double halfTurn = 0.3;
    const auto showBack = [this, kind, &box] {
        ui_.show(of("proNode", kind), false);
        ui_.show(of("afterNode", kind));
        ui_.made<StandardButton>(of("gachaBtnNodeAfter", kind, "2")).sleep(halfTurn + 1);  // it lies where "View" was
        box.turn = 270;
    };
    const auto offer = [this] {
        NewbieDialog::offer(*this, [this] {
            return GuideSteps{{2, 5, ui_.get("gachaBtnNodeAfter21"), getLanText("PrayGodTip5")}};
        });
    };
    box.run(seq(turnTo(halfTurn, 90), call(showBack), turnTo(halfTurn, 360), call(offer)));
}

bool PrayGodLayer::isFree(Draw draw) {
    return draw.kind != vip && draw.count == 1 && infoOf(draw.kind).isFree();
}

int64_t PrayGodLayer::priceOf(Draw draw) {
    if (draw.kind == vip) return the<BarGachaData>().getVipGachaInfo().vip_cost;
    const DrawInfo& info = infoOf(draw.kind);
    const int64_t full = draw.count == 1 ? info.single_cost : info.ten_cost;
    return draw.kind == coin && now() < info.end_stamp ? Draws::discounted(full, info.discount) : full;
}

std::string PrayGodLayer::costText(Draw draw) {
    shown_[{draw.kind, draw.count}] = isFree(draw) || draw.kind == gold ? 0 : priceOf(draw);
    return isFree(draw) ? getLanText("isFree") : std::to_string(priceOf(draw));
}

std::string PrayGodLayer::labelKey(Draw draw) {
    return draw.kind == vip ? "buyText" : draw.count == 1 ? "Text_PrayGodLayer1" : "Text_PrayGodLayer2";
}

// What he has in his bag that is as good as a diamond draw; empty for nothing.
std::string PrayGodLayer::orderFor(Draw draw) {
    if (draw.kind != coin) return "";
    if (draw.count == 10 && ComFunc::getNumById(Bag::tenDrawOrder) > 0) return Bag::tenDrawOrder;
    return ComFunc::getNumById(Bag::singleDrawOrder) >= draw.count ? Bag::singleDrawOrder : "";
}

void PrayGodLayer::infoUpdate() {
    upUi();
    ui_.text("userIconNum", ComFunc::getNumById("coin"));
    ui_.text("userGoldNum", ComFunc::setWan(ComFunc::getNumById("gold")));

    ui_.text("timeText1", freeLine(infoOf(gold)));
    ui_.text("timeTextAfter11", freeLine(infoOf(gold)));
    const int toGo = infoOf(coin).need_gacha_cnt.value_or(0);
    ui_.text("timeTextAfter21",
             toGo == 0 ? getLanText("PrayGodTip2") : std::to_string(toGo) + getLanText("PrayGodTip3"));
    showPrices(gold);
    showPrices(coin);
    ui_.text("againNeed", costText(last_));
    checkDazhe();
    updataCountdown();
}

void PrayGodLayer::showPrices(Kind kind) {
    ui_.text(of("moneyNum", kind), costText({kind, 1}));
    ui_.text(of("moneyNumAfter", kind, "1"), costText({kind, 1}));
    ui_.text(of("moneyNumAfter", kind, "2"), costText({kind, 10}));
    for (const std::string& slot : {of("gachaBtnNode", kind), of("gachaBtnNodeAfter", kind, "1")})
        UIRedTipEx::extend(ui_.get(slot), {76, 22}, isFree({kind, 1}));
}

void PrayGodLayer::checkDazhe() {
    const DrawInfo& info = infoOf(coin);
    const bool active = now() < info.end_stamp;
    ui_.show("discount", active);
    ui_.text("textTip", getLanText("WPray1", info.discount));
    ui_.text("textDownTip", ComFunc::getHourMinSec(std::max<int64_t>(info.end_stamp - now(), 0)).text());
    for (const auto single : {"moneyNum2fb", "moneyNumAfter21fb"}) {
        ui_.show(single, active && !info.isFree());
        ui_.text(single, info.single_cost);
    }
    ui_.show("moneyNumAfter22fb", active);
    ui_.text("moneyNumAfter22fb", info.ten_cost);
}

void PrayGodLayer::upUi() {
    const bool three = the<UserData>().getUserInfo().viplv_ >= Draws::weeklyVipLevel;
    if (std::exchange(hasVipBox_, three) == three) return;
    ui_.show("Node3", three);
    ui_.get("Node1").pos.x = three ? 530 : 760;
    ui_.get("Node2").pos.x = three ? 840 : 1100;
    ui_.get("showPanel").pos.x = three ? 190 : 300;
    ui_.get("showPanel").setScale(three ? 0.75f : 1);
}

void PrayGodLayer::updataCountdown() {
    const VipDrawInfo& info = the<BarGachaData>().getVipGachaInfo();
    const int64_t period = info.period_hour * 3600;
    int64_t gap = info.start_date - now();
    if (gap <= 0 && period > 0) gap = period + gap % period;
    const std::string text =
        gap > 0 ? getLanText("PrayGodTip7", gap / 86400, gap / 3600 % 24, gap / 60 % 60, gap % 60) : "";
    ui_.text("preTimeText", text);
    ui_.text("afterTimeText", text);
}

void PrayGodLayer::showNextHero() {
    std::vector<std::string> cids;
    for (const CardModule* hero : the<CardData>().getAllBaseCards())
        if (hero->cid_ != "31_card") cids.push_back(hero->cid_);
    if (cids.empty()) return;
    const std::string cid = the<Random>().pick(cids);
    ui_.picture("body", bodyOf(cid));
    ui_.picture("nameExNode", "IMGUI/Card/NameEx/" + cid + "_title.png");
    ui_.picture("nameNode", "IMGUI/Card/Name/" + cid + ".png");
    Node& body = ui_.get("body");
    body.opacity = 0;
    body.run(seq(fadeIn(0.4), delay(5), fadeOut(0.8), call([this] { showNextHero(); })));
}

void PrayGodLayer::menuCallback(Draw draw) {
    if (busy_) return;
    const Shown price{shown_[{draw.kind, draw.count}]};
    const std::string order = price.coins > 0 ? orderFor(draw) : "";
    order.empty() ? sendDraw(draw, price) : askAboutOrders(draw, order, price);
}

void PrayGodLayer::askAboutOrders(Draw draw, std::string_view order, Shown price) {
    const StuffInfo owned = ComFunc::getAwardInfo({std::string(order), ComFunc::getNumById(order)});
    open<TipNode>(*this, TipNode::Params{.mytype = TipNode::typeTwo,
                                         .myContent = getLanText("PrayGodOrders", owned.name_, owned.num_),
                                         .btnTextOne = getLanText("PrayGodPay", price.coins),
                                         .btnTextTwo = getLanText("use"),
                                         .isRevert = true,
                                         .fncb = [=, this](TipNode::Answer answer) {
                                             if (answer == TipNode::Answer::one) sendDraw(draw, price);
                                             if (answer == TipNode::Answer::two) useOrders(draw, owned.id_);
                                         }});
}

void PrayGodLayer::useOrders(Draw draw, std::string_view order) {
    if (!busy_ && send(Req::GachaCoinGacha, Bag::drawBy(order, draw.count))) awaitResults(draw);
}

void PrayGodLayer::sendDraw(Draw draw, Shown price) {
    if (busy_) return;
    const bool inGold = draw.kind == gold;
    if (!isFree(draw) && priceOf(draw) > ComFunc::getNumById(inGold ? "gold" : "coin")) {
        inGold ? void(showToast(getLanText("T_noGold"))) : void(ComFunc::jumpToCharge(*this));
        return;
    }
    if (draw.kind == vip
            ? send(Req::GachaVipGacha, {}, price)
            : send(inGold ? Req::GachaGoldGacha : Req::GachaCoinGacha, {{"is_ten", draw.count - 1}}, price))
        awaitResults(draw);
}

void PrayGodLayer::awaitResults(Draw draw) {
    last_ = draw;
    setBusy(true);
    addButton("againBtnNode", labelKey(draw), [this] { menuCallback(last_); });
    ui_.picture("needIcon", draw.kind == gold ? "IMGUI/Common/gold.png" : "IMGUI/Common/diamond.png");
}

void PrayGodLayer::setBusy(bool busy) {
    busy_ = busy;
    ui_.show("closeBtnNode", !busy);
    ui_.show("againNode", !busy && ui_.get("afterNode").visible);
}

void PrayGodLayer::showResults(bool shown) {
    ui_.show("afterNode", shown);
    ui_.show("proNode", !shown);
    ui_.show("againNode", false);
}

void PrayGodLayer::cbRequest(Request request, const Json&) {
    if (request != Req::GachaGetGachaInfo) {
        drawn_ = true;
        send(Req::GachaGetGachaInfo);
    } else {
        termsCame();
    }
}

void PrayGodLayer::cbRefused(Request request) {
    if (request == Req::GachaGetGachaInfo) return termsCame();  // the draw itself has been made
    setBusy(false);
}

void PrayGodLayer::termsCame() {
    fillVipBox();
    if (std::exchange(drawn_, false)) doFlash();
}

void PrayGodLayer::doFlash() {
    using enum DrawSequence::Highlight;
    infoUpdate();
    showResults(true);
    const auto ended = [this] {
        setBusy(false);
        ignoreLateTaps(ui_, {"againBtnNode", "surBtnNode"});
        NewbieDialog::offer(*this, [this] { return GuideSteps{{3, 1, ui_.get("surBtnNode")}}; });
    };
    sequence_->doFlash({.results = the<BarGachaData>().getResultInfo(),
                        .extraGift = the<BarGachaData>().getResultExInfo(),
                        .highlight = last_.kind == gold   ? shards
                                     : last_.kind == coin ? wholeOnes
                                                          : none,
                        .onPanel = last_.kind != vip && last_.count == 1,
                        .onEnd = ended});
}
