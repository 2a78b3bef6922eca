/*
 * Leads an arena fight from the placing of the teams to the result screen. newRoundEv places the
 * enemy, builds the HUD and starts; the ready tip then raises the fight event, and fightEv settles
 * luck and sets both sides going. Victory and defeat have shows of their own but meet again in
 * showEnded, which sends the result, and the reply opens the closing screen. Derived layers change
 * the arena, the teams, the sending or the win screen through the virtual methods.
 */
#include "app/scenes/Fight/PVP/PvpFightLayer.h"

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Openers/Arena.h"
#include "app/scenes/Fight/FightCommon/Combatant.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/PVP/PvpArmy.h"
#include "app/scenes/Fight/PVP/PvpEnemy.h"
#include "app/scenes/Fight/PVP/PvpUIBoard.h"

namespace {

constexpr int arenaScene = 10;
constexpr int boardZ = 10;  // in the scene
constexpr double koSlowMotion = 0.4;

// The record of a leader who fights knows his form; else the start tells who he is.
FightLeaderHead::Params opponentOf(Arena arena) {
    const Json start = ArenaData::of(arena).getStartInfo();
    // In the single arena the leader's own record is preferred, and the start data stands in if
    // there is none. Level and name come from the start data in either case.
    const Json leader = arena == Arena::single ? the<PvpData>().getOppLeaderInfo().orElse(start) : start;
    return {.id = ComFunc::getShowLeader(leader["leader_id"].toText("1_leader"), leader["shaper"].toText()),
            .lv = int(start["lv"].toInt(1)),
            .name = start["name"].toText(),
            .bEnemy = true};
}

}  // namespace

Owned<FightLayer> makePvpFightLayer() {
    return make<PvpFightLayer>();
}

// ---- The sides

Deck PvpFightLayer::ownDeck() const {
    return the<PvpData>().getMyAttackDeck();
}

BattleTeam PvpFightLayer::enemyTeam() const {
    return the<PvpData>().getOppDeckInfo();
}

void PvpFightLayer::initArmy() {
    placeTeam(SoldierGroupType::Army, Combatant::ofDeck(ownDeck()), Entry::standsThere,
              [this](const Combatant& fighter) -> BaseSoldier& {
                  return fightNode().add<PvpArmy>(fighter.unitId, nextArmyTag());
              });
}

void PvpFightLayer::initNorEnemy() {
    placeTeam(SoldierGroupType::Enemy, Combatant::ofRecords(enemyTeam()), Entry::standsThere,
              [this](const Combatant& fighter) -> BaseSoldier& {
                  return fightNode().add<PvpEnemy>(fighter.unitId, nextEnemyTag());
              });
}

// ---- The course of the fight

void PvpFightLayer::newRoundEv() {
    clearLastRound();
    the<FightDirector>().resetSoldierTab();
    curStepInfo.scene = arenaScene;
    showBackground();
    // Only the enemy is placed here, as initStart has its own call for the army. The HUD has to
    // come after both: its heads sum up the luck of the units and bind themselves to the leaders.
    initEnemy();
    setUi();
    startFight();
}

void PvpFightLayer::setUi() {
    FightDirector& director = the<FightDirector>();
    fightUIBoard = director.getFightScene()->addHomeChild(make<PvpUIBoard>(arena(), opponentOf(arena())), boardZ);
    director.setFightUIBoard(*fightUIBoard);
    // The ticks stand still until the ready tip has played and playReadyAnim lets them run.
    setTickBPause(true);
}

void PvpFightLayer::playReadyAnim() {
    playFightTip("ready go", [this] {
        setTickBPause(false);
        doEvent(FightEvent::tofight);
    });
}

void PvpFightLayer::fightEv() {
    FightDirector& director = the<FightDirector>();
    director.setPvpLucker();  // first: a unit that starts asks whether its side is the stronger one, and the lucky one
    director.setArmyAndEnemyFight();
    judge();  // a side may be empty
    // judge may have ended the fight already, for instance because a side is empty, and then the
    // luck show is left out.
    if (auto* board = dynamic_cast<PvpUIBoard*>(fightUIBoard.get()); board && getIsFightState()) board->showLuckAnim();
}

void PvpFightLayer::checkWin() {
    // The death of a boss counts the same as the death of all: whatever isn't standing wins.
    if (the<FightDirector>().checkAllEnemyDead() != FightDirector::Enemies::standing) doEvent(FightEvent::towin);
}

void PvpFightLayer::winEv() {
    stopRound();
    after(0.1, [this] {
        MusicDirector::pauseMusic();
        MusicDirector::playEffect("sound/KO.mp3");
        // The slow motion lasts beyond this method. showEnded sets the time scale back to 1 before
        // the result is sent.
        FightDirector::setTimeScale(koSlowMotion);
        showKOAction();
    });
}

void PvpFightLayer::failEv() {
    stopRound();
    showFailAction();
}

// ---- The end

void PvpFightLayer::showEnded() {
    HFunc::setWorldTimeScale(1);
    settleResult();
}

void PvpFightLayer::settleResult() {
    // A separate step, so that a derived layer can put something else between the end of the show
    // and the request.
    settleRequest();
}

void PvpFightLayer::settleRequest() {
    const ArenaData& store = ArenaData::of(arena());
    // Any state other than a win is reported as 0.
    send(store.traits().end,
         {{"fight_uuid", store.getStartInfo()["fight_uuid"]}, {"res", int(getState() == FightState::win)}});
}

void PvpFightLayer::showSettleLayer(const Json& reply) {
    const bool won = getState() == FightState::win;
    stopMieScale();
    MusicDirector::stopMusic();
    MusicDirector::playEffect(won ? "sound/win.mp3" : "sound/fail.mp3");
    // Only the win screen gets the server's reply; the defeat screen needs nothing from it.
    won ? showWin(reply) : openSettleFail(*this);
}

void PvpFightLayer::showWin(const Json& reply) {
    openArenaBattleWin(*this, arena(), reply);
}
