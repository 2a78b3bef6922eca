/*
 * Joins the map, the layer of buttons over it and the switch that hides that layer, and handles
 * the replies to the requests sent in the scene's name. On entering, the monsters' figures are
 * loaded, then doReq asks for the map round the player's city, and its reply moves the view
 * through arrive. The store carries the goal, the wish to see the wall and the choice of a site
 * between this scene and others, so they are cleared here once used or out of date. Attacks and
 * rallies share one path: check, choose heroes, pay if needed, send.
 */
#include "app/scenes/UI/SLG/SLGScene.h"

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/SLGFirstEnter.h"
#include "app/scenes/UI/SLG/SLGLayer.h"
#include "app/scenes/UI/SLG/SLGMainLayer.h"

namespace {

constexpr float belowTop = 330;  // the button that hides the others, under those at the right

SLGData& map() {
    return the<SLGData>();
}

Quote quoteOfAttack() {
    return ComFunc::getNeedCoinByVipTimeByTime("buy_slg_attack_cnt", "buy_slg_attack_coin", 1);
}

}  // namespace

Owned<Scene> FromCity::worldMap(MapStart start) {
    // Must be set on each way in, since the store outlasts the scene. The first arrive reads and
    // clears it, so the wall opens by itself just once.
    map().isGoToWall = start == MapStart::ownWall;
    return make<SLGScene>();
}

SLGScene* SLGScene::current() {
    return dynamic_cast<SLGScene*>(&the<Director>().running());
}

SLGScene::SLGScene() {
    fillsWindow = RedGiftFig = true;
    // The store may still hold a choice of site that was begun on an earlier map.
    map().moveCityState = false;
    map().refresh = {};  // what held it back may have gone with an earlier map
    sLGLayer = &addHomeChild(make<SLGLayer>());
    sLGMainLayer = &addHomeChild(make<SLGMainLayer>(*this), 1);
    showUIBtn = &addHomeChild(make<QVButton>("IMGUI/SLGRes/uiHideBtn.png"), 2, "showUI");
    showUIBtn->onClick = [this] {
        MusicDirector::playUISure();
        showUi(!sLGMainLayer->visible);
    };
    showUIBtn->isSwitch = true;
    leavesBy("hud/back");
    sLGLayer->onMiddle = [this](MapCell middle) { sLGMainLayer->showWorldPos(middle); };
    sLGLayer->every(1, [this] { update(); });
}

void SLGScene::fit(Size visibleSize) {
    BaseScene::fit(visibleSize);
    // Until the constructor has made the layers there is nothing to lay out.
    if (!sLGLayer) return;
    sLGLayer->setHeight(visibleSize.height);
    sLGMainLayer->fit(visibleSize);
    // Measured down from the window's top edge, with the design area centred in the window. If the
    // design were 720 high and the window 800, the top would be at 760 and the button at 430.
    showUIBtn->pos = {1290, (designSize.height + visibleSize.height) / 2 - belowTop};
}

void SLGScene::update() {
    sLGMainLayer->update();
    sLGLayer->update();
}

void SLGScene::showUi(bool shown) {
    sLGMainLayer->visible = shown;
    leavesBy(shown ? "hud/back" : "showUI");  // first they must show again
    showUIBtn->setImg(shown ? "IMGUI/SLGRes/uiHideBtn.png" : "IMGUI/SLGRes/uiShowBtn.png");
}

// ---- Arriving ----

void SLGScene::onEnter() {
    BaseScene::onEnter();
    std::vector<std::string> figures;
    for (const auto& [level, monster] : the<DICT>().slgmonCfg.members()) {
        const std::string id = ComHeroArmature::setRealId(monster["mon_id"].toText());
        // Levels may share a figure, so each id is loaded once; an empty id names nothing to load.
        if (!id.empty() && !std::ranges::count(figures, id)) figures.push_back(id);
    }
    if (figures.empty()) return doReq();
    // The buttons stay hidden until the figures are loaded and the first request can go out. With
    // no figures to load, the line above skips this and asks at once.
    showUi(false);
    ComHeroArmature::proLoad(figures, *this, [this] {
        showUi(true);
        doReq();
    });
}

void SLGScene::doReq() {
    // An x of 0 means the player has no city yet. The reply then opens SLGFirstEnter, and closing
    // that comes back here, now with a city to ask about or else to offer the choice again.
    const MapCell city = map().getMySPos();
    if (city.x == 0)
        map().sendRequest(*this, Req::SlgReccomendCategory);
    else
        map().sendRequest(*this, Req::SlgBlockInfo, {{"target_pos", Json::array({city.key()})}});
}

void SLGScene::arrive() {
    // The goal is taken out of the store, so it steers one arrival; a later one without a new goal
    // shows the player's own city.
    const MapCell goal = std::exchange(map().goal, {});
    sLGLayer->goToPosBysPos(goal.isOnMap() ? goal : map().getMySPos());
    if (std::exchange(map().isGoToWall, false)) openWall();
}

void SLGScene::cbRequest(Request request, const Json&) {
    switch (request) {
    case Req::SlgReccomendCategory: open<SLGFirstEnter>(*this).onClose = [this](Changed) { doReq(); }; break;
    case Req::SlgBlockInfo: arrive(); break;
    case Req::SlgMigrate:
        goHome();
        showToast(getLanText("SLGTenTop2"));
        break;
    case Req::SlgWarAvoid:
        goHome();
        showToast(getLanText("SLGTenTop4"));
        break;
    case Req::SlgUserResumes: showWall(); break;
    case Req::SlgAttack: doRefresh(); break;
    case Req::SlgFindPersion:
        // The reply itself goes unread here: the store has the position, which is off the map when
        // nobody was found.
        if (map().getFindFightPos().isOnMap())
            sLGLayer->goToPosBysPos(map().getFindFightPos());
        else
            showToast(getLanText("SLGSOneTip1"));
        break;
    default: break;
    }
}

void SLGScene::cbRefused(Request request) {
    if (request == Req::SlgUserResumes) showWall();  // which then can't say who the enemies are
    if (request == Req::SlgReccomendCategory)
        the<Director>().pop(*this);  // a lord without a city has nothing to do here
}

// ---- For the screens over the map ----

void SLGScene::closeWall() {
    if (wallLayer_) wallLayer_->deleteMe();
}

void SLGScene::goToNow(MapCell cell, Opens opens) {
    closeWall();
    // The cell is noted before the view moves, so the arrival already finds it waiting to be
    // opened.
    if (opens == Opens::yes) sLGLayer->openOnArrival(cell);
    sLGLayer->goToPosBysPos(cell);
}

void SLGScene::doRefresh() {
    sLGLayer->showCity();
}

void SLGScene::reopen(MapCell cell) {
    sLGLayer->showCity();
    sLGLayer->openCell(cell);
}

void SLGScene::findRally(MapCell target) {
    // The place opened on arrival looks for its rally again and may end up here once more. The
    // remembered target stops that circle: a second call in a row for the same cell does nothing,
    // while another cell is asked for and takes its place.
    if (std::exchange(looksForRally_, target) != target) goToNow(target, Opens::yes);
}

void SLGScene::removeLGLayer() {
    sLGLayer->removeNode();
}

CLayerBase* SLGScene::doSLGAttack(MapCell target, bool isFree, int64_t leastPower) {
    // A free march needs no attack, so it is neither checked here nor charged below.
    if (!isFree && !hasAttack()) return nullptr;
    return FromMap::marchDeck(
        *sLGLayer, leastPower, whileAlive([this, target, isFree](const std::vector<std::string>& deck) {
            // An empty deck means that nobody was chosen, so nothing is sent or paid.
            if (deck.empty()) return;
            Json data{{"target", target.key()}, {"deck", Json::array({deck.begin(), deck.end()})}};
            if (isFree) data = data.with("free_ore", true);  // or else the march may end a peace, and use an attack
            const auto go = [this, data](Shown shown) { map().sendRequest(*this, Req::SlgAttack, data, shown); };
            isFree ? go(Shown{0}) : spendAttack(go);
        }));
}

CLayerBase* SLGScene::doMarshalAnd(Rallied chosen, Spends spends) {
    if (spends == Spends::anAttack && !hasAttack()) return nullptr;
    return FromMap::marchDeck(*sLGLayer, 0, whileAlive([this, chosen, spends](const std::vector<std::string>& deck) {
        // An empty deck is handed on too, without spending an attack, so `chosen` has to test for
        // it.
        if (deck.empty() || spends == Spends::nothing) return chosen(deck, Shown{0});
        spendAttack([chosen, deck](Shown shown) { chosen(deck, shown); });
    }));
}

// Asked before the heroes are chosen: they may be healed for the attack, and another march bought.
bool SLGScene::hasAttack() {
    const bool has = map().getAttackTimeTip().left > 0 || quoteOfAttack().left() > 0;
    if (!has) showToast(getLanText("SLGFourTop7"));
    return has;
}

// The server charges for an attack beyond the day's by itself.
void SLGScene::spendAttack(Callback<Shown> go) {
    // An attack left of the day's goes first, with nothing to pay. After that the player is asked,
    // sees the price and what is left to buy, and `go` runs from within pay.
    if (map().getAttackTimeTip().left > 0) return go(Shown{0});
    // Checked once more, because the last attack may have gone while the heroes were being chosen.
    if (!hasAttack()) return;
    const Quote quote = quoteOfAttack();
    open<TipNode>(*this, TipNode::okCancel(getLanText("SLGFourTop8", quote.price, quote.left()),
                                           [this, quote, go] { pay(*this, {.price = quote.price, .then = go}); }));
}

// ---- The city moves, or rests ----

void SLGScene::moveAnywhere() {
    if (map().getCardStateNum() > 0) return showToast(getLanText("SLGSixTop4"));
    open<TipNode>(*this, TipNode::okCancel(MapActions::priced("SLGEleveTip2", MapActions::WithCity::moveAnywhere),
                                           [this] { map().sendRequest(*this, Req::SlgMigrate, Json::object()); }));
}

void SLGScene::chooseSite() {
    map().moveCityState = !map().moveCityState;
    // The cells are redrawn first, since showsSite is asked about the map as it now stands. A
    // second call switches the choice off again and gives no message.
    doRefresh();
    if (map().moveCityState && !sLGLayer->showsSite()) showToast(getLanText("SLGNoSite"));
}

void SLGScene::raiseShield() {
    open<TipNode>(*this, TipNode::okCancel(MapActions::priced("SLGEleveTip3", MapActions::WithCity::raiseShield),
                                           [this] { map().sendRequest(*this, Req::SlgWarAvoid, Json::object()); }));
}

// ---- The buttons over the map ----

void SLGScene::openWall() {
    map().moveCityState = false;
    const Json enemies = map().getEnemyInfoUidArray();
    // Without enemies there is nobody to ask about, and the wall opens at once. Otherwise it waits
    // for SlgUserResumes, whose reply and refusal both lead to showWall.
    if (enemies.empty()) return showWall();
    map().sendRequest(*this, Req::SlgUserResumes, {{"all_users", enemies}});
}

void SLGScene::showWall() {
    // One wall at a time: a second reply while it is open adds none.
    if (wallLayer_) return;
    wallLayer_ = FromMap::wall(*this);
    if (wallLayer_) wallLayer_->onClose = [this](Changed) { doRefresh(); };
}

void SLGScene::openOverview() {
    // The callback is tied to the scene's life, as the scene may be gone when the choice is made.
    // A cell off the map stands for no choice and leaves the view where it is.
    FromMap::overview(*sLGLayer, sLGLayer->getShowSearchPos(), whileAlive([this](MapCell chosen) {
        if (chosen.isOnMap()) sLGLayer->goToPosBysPos(chosen);
    }));
}

void SLGScene::openSearch() {
    FromMap::search(*sLGLayer, sLGLayer->getShowSearchPos(), whileAlive([this](MapCell chosen) {
        if (chosen.isOnMap()) sLGLayer->goToPosBysPos(chosen);
    }));
}

void SLGScene::openRallies() {
    // Rallies may have changed while the list was open, so the map is made to ask for news, as
    // followMusters does on its timer.
    if (CLayerBase* list = FromMap::rallies(*sLGLayer)) list->onClose = [](Changed) { map().refresh.setReqNum(-1); };
}

void SLGScene::openReinforcements() {
    if (CLayerBase* list = FromMap::reinforcements(*sLGLayer))
        list->onClose = [](Changed) { map().refresh.setReqNum(-1); };
}

void SLGScene::goHome() {
    sLGLayer->goToPosBysPos(map().getMySPos());
}

void SLGScene::findOpponent() {
    map().sendRequest(*this, Req::SlgFindPersion);
}
