/*
 * Fights a chain of rounds between one or two teams of its own and one or two enemy teams. init
 * reads the teams, and two indices tell which team of each side is on the field. When a round is
 * decided, winEv or doFailEvent moves the beaten side's index on; if a team is left there,
 * goToNextRound stores the winner and asks for a new round from behind a fading cover. newRoundEv
 * then clears the field, keeps the survivors and places the beaten side's next team. When no team
 * is left, the base class ends the battle.
 */
#include "app/scenes/Fight/NightStrike/NightFightLayer.h"

#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Openers/Expedition.h"
#include "app/scenes/Fight/FightCommon/Combatant.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/KillGeneral/KGEnemy.h"
#include "app/scenes/Fight/Soldier/Army.h"

namespace {

constexpr int roadScene = 8;
constexpr int coverZ = 50000;  // in the scene

}  // namespace

Owned<FightLayer> makeNightFightLayer() {
    return make<NightFightLayer>();
}

void NightFightLayer::init() {
    const AcheronData& store = the<AcheronData>();
    accomplice_ = store.nightAccompliceInfo();
    enemies_ = {store.nightOppInfo()};
    // enemies_ holds one or two teams, with the owner's at index 0. The lists are filled before
    // the base init, so whatever it sets off finds them ready.
    if (!store.nightOppGuardInfo().empty()) enemies_.push_back(store.nightOppGuardInfo());
    NorFightLayer::init();
}

void NightFightLayer::setCurRoundData() {
    NorFightLayer::setCurRoundData();
    curStepInfo.scene = roadScene;
}

// ---- The sides

void NightFightLayer::initArmy() {
    // Index 1 is reached only when accomplice_ isn't empty, because doFailEvent ends the battle
    // before that otherwise.
    const auto team =
        ownIndex_ == 0 ? Combatant::ofDeck(the<DungeonData>().getNowDeck()) : Combatant::ofRecords(accomplice_);
    placeTeam(SoldierGroupType::Army, team, Entry::standsThere, [this](const Combatant& fighter) -> BaseSoldier& {
        return fightNode().add<Army>(fighter.unitId, nextArmyTag());
    });
}

void NightFightLayer::initEnemy() {
    const auto recruit = [this](const Combatant& fighter) -> BaseSoldier& {
        if (fighter.leads()) return fightNode().add<KGEnemyLeader>(fighter.unitId, nextEnemyTag());
        return fightNode().add<KGEnemy>(fighter.unitId, nextEnemyTag());
    };
    // enemyIndex_ has to be below enemies_.size() here. winEv keeps to this by leaving for the
    // base class as soon as the two are equal.
    placeTeam(SoldierGroupType::Enemy, Combatant::ofRecords(enemies_[enemyIndex_]), Entry::standsThere, recruit);
}

// The accomplice begins with a HUD of his own, and without crystals.
void NightFightLayer::setUi() {
    // The base call makes a new board and panel and overwrites both pointers, so the old ones must
    // go first or they would stay on the screen.
    if (fightUIBoard) fightUIBoard->remove();
    if (fightInfoUI) fightInfoUI->remove();
    NorFightLayer::setUi();
}

Soldiers NightFightLayer::standing(SoldierGroupType side) {
    const FightDirector& director = the<FightDirector>();
    Soldiers units = side == SoldierGroupType::Army ? director.getLiveArmyArr() : director.getLiveEnemyArr();
    // The director's live list can still hold units that are marked dead. They are dropped from
    // this local copy, not from the director's list.
    std::erase_if(units, [](const BaseSoldier* unit) { return unit->getBDead(); });
    return units;
}

void NightFightLayer::resetPos(const Soldiers& units) {
    for (BaseSoldier* unit : units) {
        // A unit without an original point stays where it is.
        unit->pos = unit->getOriAppearPt().value_or(unit->pos);
        unit->resetAmaturePos();
        unit->setNormalPos();
        unit->updateZorder(BaseSoldier::Refresh::always);
    }
}

// ---- The rounds

void NightFightLayer::newRoundEv() {
    FightDirector& director = the<FightDirector>();
    director.checkNewbie(NewbieTPointType::NewRoundType);
    removeSummons(director.getAllSoldierArr());
    // The HUD still shows the dead of the army.
    clearField(lastWinner_ == SoldierGroupType::Enemy ? standing(*lastWinner_) : director.getArmyArr());
    setCurRoundData();
    director.resetSoldierTab();
    showBackground();
    setNewRoundSoldier();
    startFight();
}

// Who stays begins anew with his talents, since he meets others.
void NightFightLayer::setNewRoundSoldier() {
    // In the first round there is no winner: the list is empty, just the enemy is placed, and the
    // last two calls have nothing to work on.
    const Soldiers winners = lastWinner_ ? standing(*lastWinner_) : Soldiers();
    if (lastWinner_ == SoldierGroupType::Enemy) {
        // The enemy array shrinks to the survivors, so the dead of the last round no longer count
        // as part of that side.
        the<FightDirector>().setEnemyArr(winners);
        initArmy();
        setUi();
    } else {
        initEnemy();
    }
    resetPos(winners);
    FightDirector::initSide(winners);
}

void NightFightLayer::winEv() {
    // With the owner's team alone, the first win makes the index 1 of 1 and ends the battle. With
    // a guard it is 1 of 2, so another round follows and the second win ends it.
    if (++enemyIndex_ == enemies_.size()) return NorFightLayer::winEv();
    HFunc::setWorldTimeScale(1);
    goToNextRound(SoldierGroupType::Army);
}

void NightFightLayer::doFailEvent() {
    // Without an accomplice the first defeat gives 1 > 0 and ends the battle. With one it gives 1
    // > 1, so he takes over, and the second defeat gives 2 > 1.
    if (++ownIndex_ > (accomplice_.empty() ? 0u : 1u)) return NorFightLayer::doFailEvent();
    doEvent(FightEvent::toidle);
    goToNextRound(SoldierGroupType::Enemy);
}

void NightFightLayer::goToNextRound(SoldierGroupType winner) {
    lastWinner_ = winner;
    stopRound();
    for (BaseSoldier* unit : standing(winner)) {
        unit->interrupt();
        unit->stopAttackTick();
    }
    // The cover needs 1 second to fade in and stands for 0.5 more before the new round is asked
    // for, so the teams change out of sight. whileAlive guards the callback in case this layer is
    // gone by then.
    addCover(0, coverZ).run(
        seq(fadeIn(1), delay(0.5), call(whileAlive([this] { doEvent(FightEvent::tonewro); })), removeSelf()));
}

// ---- The end

void NightFightLayer::settleRequest() {
    // A defeat goes through failEnd, so the same message is sent whichever of the two is called.
    // The cast gives both arms of the conditional the type void.
    getState() == FightState::win ? void(send(Req::StrikeEnd, {{"ret", 1}})) : failEnd();
}

void NightFightLayer::failEnd() {
    send(Req::StrikeEnd, {{"ret", 0}});
}

void NightFightLayer::showSettleLayer(const Json& reply) {
    NorFightLayer::showSettleLayer(reply);
    if (getState() == FightState::win) openNightStrikeWin(*this);
}
