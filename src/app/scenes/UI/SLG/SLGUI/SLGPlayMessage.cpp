/*
 * Shows a lord's city and the actions open against or for him. The lord and the scout and attack
 * buttons are drawn once, while the middle button and the troops are drawn again whenever the
 * musters change. Hostile actions first pass the checks for his peace shield and, for fights, for
 * a declared war whose waiting time is over. Marches then go through the scene, other actions
 * through requests, and a reply closes the dialog before the map is refreshed or the city opened
 * anew.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGPlayMessage.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/MusterPanel.h"

namespace {

constexpr size_t heroesShown = 4;

SLGData& map() {
    return the<SLGData>();
}

}  // namespace

CLayerBase* FromMap::city(Node& screen, const MapPlace& place, const Json& lord) {
    return &open<SLGPlayMessage>(screen, place, lord);
}

void SLGPlayMessage::initUI() {
    loadDialog("CSB/SLG/SLGPlayMessage.csb");
    showLord();
    addButtons();
    showTroops();
    followMusters(*this, [this] {
        // The stored city is renewed only while the same lord still sits in that cell. If the cell
        // is empty or has changed hands, the old copy stays, so the dialog goes on describing the
        // lord it was opened for.
        if (const MapPlace* city = map().getMapPosInfo(city_.cell); city && city->lord == city_.lord) city_ = *city;
        addMiddleButton();
        showTroops();
    });
}

void SLGPlayMessage::showLord() {
    const PlayerHead lord = PlayerHead::of(lord_);
    const std::string leader = ComFunc::getShowLeader(lord_["leader_id"].toText(), lord_["shaper"].toText());
    ui_.keep<ComLeaderHead>("userNode").updateUI(PlayerHead{lord.avatar_info});
    // The two heads differ: the first shows the lord's avatar without a level, the second his
    // leader's picture in the same frame with the level.
    ui_.keep<ComLeaderHead>("leaderNode").updateUI(PlayerHead{{leader, lord.avatar_info.frame}, lord.lv});
    ui_.text("title", lord_["name"]);
    ui_.text("guildLabel", lord_["guild_name"]);
    ui_.text("posTip", getLanText("SLGSecTop5", city_.cell.x, city_.cell.y));
    ui_.text("fightPower", lord_["total_strength"].toInt());
    for (size_t i = 0; i < heroesShown; ++i) {
        // Each entry is a pair of card id and card data. A slot whose id is not in the dictionary
        // gets an empty head, so a lord with two known heroes shows two heads and two blanks.
        const Json pair = lord_["cards"][i];
        auto& head = ui_.keep<ComHeroHead>("heroNode" + std::to_string(i + 1));
        const std::string cid = pair[size_t(0)].toText();
        if (!the<DICT>().getBaseCardByCid(cid).exists()) {
            head.updateUI({});
            continue;
        }
        CardModule hero(cid);
        hero.update(pair[1]);
        head.updateUI(HeroPortrait(hero));
    }
}

void SLGPlayMessage::addButtons() {
    const bool isEnemy = map().canAttackCategory(city_);
    const SLGData::DayCount attacks = map().getAttackTimeTip(), scouts = map().getScoutTimeTip();
    ui_.text("attackText", isEnemy ? getLanText("SLGSecTop1", attacks.left, attacks.most) : "");
    ui_.text("findText", isEnemy ? getLanText("SLGSecTop2", scouts.left, scouts.most) : "");
    if (isEnemy) {
        ui_.button("findBtn", {anniu(2), getLanText("SLGJQTip4")}, [this] {
            // Scouting needs only the shield to be down; `attack()` also asks for a war that is
            // ready.
            if (canDo()) MapActions::scout(*this, city_, lord_["name"].toText());
        });
        ui_.button("attackBtn", {anniu(3), getLanText("SLGAttack")}, [this] { attack(); });
    }
    addMiddleButton();
}

// Reinforce a mate, declare war on an enemy, or rally against him; nothing else may be done with a countryman.
void SLGPlayMessage::addMiddleButton() {
    // This runs again on each muster change, and some paths below add no button, so the former one
    // has to go first or it would stay with its old action.
    ui_.get("sayFIghtBtn").removeChildren();
    const auto button = [this](const char* text, Callback<> onClick) {
        ui_.button("sayFIghtBtn", {anniu(2), getLanText(text), 30}, std::move(onClick));
    };
    if (map().canHelp(city_)) {
        // Once help stands in the city the place of the button stays empty.
        if (!map().getHelpIn(city_.cell)) button("SLGmarTwo4", [this] { march(Req::slg_join_defend_muster); });
        return;
    }
    if (!map().canAttackCategory(city_)) return button("T_sure", [this] { dismiss(); });
    // War comes before a rally: against an enemy without a declared war this button declares it,
    // and only later drawings can offer the rally.
    if (!map().getSay72State(city_.lord)) return button("SLGJQTip5", [this] { declareWar(); });
    const SLGData::RallyState state = map().getMarshalState(city_);
    // A rally is offered only if it is permitted and none has been started yet.
    if (state.may && !state.from)
        button("SLGmarTwo5", [this] {
            if (isWarReady()) MapActions::setOut(*this, city_, [this] { march(Req::slg_start_attack_muster); });
        });
}

void SLGPlayMessage::showTroops() {
    // A rally against the city wins over reinforcements, which are looked up only where the player
    // may help. With neither, a null muster is handed on.
    const Muster* muster = rallyAgainst(city_);
    if (!muster && map().canHelp(city_)) muster = map().getHelpIn(city_.cell);
    showMuster(*this, ui_, muster);
}

bool SLGPlayMessage::canDo() {
    // The shield counts as down from the very second it ends: with an end of 1000, time 1000
    // already passes. The toast is shown here, so callers simply return.
    if (city_.war_avoid_end <= the<ServerClock>().getTimeStamp()) return true;
    showToast(getLanText("SLGSixTop1"));
    return false;
}

// Two conditions must hold: war is declared, and its waiting time is over. The toast tells which
// one fails, and the remaining wait is used only in the declared case: ready at 5000 and now at
// 1400 gives 3600.
bool SLGPlayMessage::isWarReady() {
    const bool isDeclared = map().getSay72State(city_.lord);
    if (isDeclared && !map().getSayHHouerState(city_.lord)) return true;
    const int64_t wait = map().warOn(city_.lord).ready - the<ServerClock>().getTimeStamp();
    showToast(isDeclared ? getLanText("SLGSecTop4", ComFunc::getHourMinSec(wait).text()) : getLanText("SLGSecTop3"));
    return false;
}

void SLGPlayMessage::declareWar() {
    if (!canDo()) return;
    MapActions::endPeace(*this, "SLGEleveTip4", [this] {
        map().sendRequest(*this, Req::SlgDeclareWar, {{"target_uid", city_.lord}});
    });
}

void SLGPlayMessage::attack() {
    if (!canDo() || !isWarReady()) return;
    MapActions::setOut(*this, city_, [this] {
        SLGScene* scene = SLGScene::current();
        deleteMe();
        if (scene) scene->doSLGAttack(city_.cell, false);
    });
}

void SLGPlayMessage::march(Request request) {
    SLGScene* scene = SLGScene::current();
    if (!scene) return;
    scene->doMarshalAnd(
        whileAlive([this, request](const std::vector<std::string>& deck, Shown shown) {
            if (!deck.empty())
                map().sendRequest(*this, request,
                                  {{"target", city_.cell.key()}, {"deck", Json::array({deck.begin(), deck.end()})}},
                                  shown);
        }),
        request == Req::slg_start_attack_muster ? SLGScene::Spends::anAttack : SLGScene::Spends::nothing);
}

// Rallies and reinforcements show here again, as the reply has made them.
void SLGPlayMessage::cbRequest(Request request, const Json&) {
    if (request == Req::SlgDeclareWar) showToast(getLanText("SLGNightTop9"));
    SLGScene* scene = SLGScene::current();
    deleteMe();
    if (!scene) return;
    // For these three a refreshed map is enough. The two requests of `march()` take the other
    // branch.
    if (request == Req::SlgScoute || request == Req::SlgDeclareWar || request == Req::slg_send_attack_muster)
        scene->doRefresh();
    else
        scene->reopen(city_.cell);
}
