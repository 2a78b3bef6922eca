/*
 * Holds the battle-wide controls that any part of a fight may call: the leader's skills, crystal
 * stores, pausing of node trees, time scale, the bought revival and the tutorial step. Much of it
 * hands on to the current BattleMode, the registered layer and board, or the leader. The leader,
 * layer and board may be absent, and then the calls that need them do nothing or answer false.
 * Speed has two factors, the world's scale and a slow motion on top, and setTimeScale multiplies
 * them.
 */
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightRules.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/base/Settings.h"
#include "engine/figure/Figures.h"

namespace {

void startSkill(BaseSoldier* leader, SoldierEvent skill) {
    if (leader) leader->doEvent(skill);
}

// The predicate refers to the caller's list and doesn't copy it, so it may be used only while that
// list lives.
auto among(const std::vector<const Node*>& nodes) {
    return [&nodes](const Node& node) { return std::ranges::count(nodes, &node) > 0; };
}

}  // namespace

void FightDirector::startKongSkill() {
    startSkill(getFightLeader(), SoldierEvent::toskill1);
}

void FightDirector::startShenSkill() {
    startSkill(getFightLeader(), SoldierEvent::toskill4);
}

void FightDirector::startTempleSkill() {
    startSkill(getFightLeader(), SoldierEvent::toskill5);
}

bool FightDirector::getIsFightState() const {
    return fightLayer_ && fightLayer_->getIsFightState();
}

// The answer can be null even in an arena, until the stores have been made, so callers have to
// check it.
ComCrystalData* FightDirector::crystalsOf(const BaseSoldier& unit) const {
    if (BattleMode::current().crystalsForBoth) return (unit.isArmy() ? armyCrystalData : enemyCrystalData).get();
    return unit.isArmy() ? &the<EnergyData>() : nullptr;
}

void FightDirector::removePvpEnergyBySoldier(const BaseSoldier& unit) const {
    if (const auto& crystals = unit.isArmy() ? armyCrystalData : enemyCrystalData)
        crystals->removeEnergy(unit.getSuperSkillType());
}

void FightDirector::setPvpLucker() const {
    if (fightUIBoard_) fightUIBoard_->setTwoSideCystalData();
}

// A null exception becomes a list with one null entry, which equals no node's address, so the
// whole tree is paused.
void FightDirector::pauseNode(Node& node, const Node* except) {
    pauseNodeExcept(node, {except});
}

void FightDirector::resumeNode(Node& node, const Node* except) {
    if (&node != except) node.resume();
    for (const auto& child : node.drawOrder()) resumeNode(*child, except);
}

void FightDirector::pauseNodeExcept(Node& node, const std::vector<const Node*>& exceptions) {
    pauseTree(node, among(exceptions));
}

void FightDirector::resumeNodeExcept(Node& node, const std::vector<const Node*>& exceptions) {
    resumeTree(node, among(exceptions));
}

// At world speed 2, a slow motion of 0.55 gives 1.1; at world speed 1 it gives 0.55.
void FightDirector::setTimeScale(double slowMotion) {
    the<Director>().timeScale = HFunc::worldTimeScale() * slowMotion;
}

bool FightDirector::getCanSetWorldSpeed() {
    return BattleMode::current().speedKey;
}

std::string FightDirector::speedKey() {
    return the<UserData>().getUserInfo().uid_ + "Speed";
}

// Only a stored 2 gives double speed; any other value gives 1. A mode without the speed key keeps
// its present scale.
void FightDirector::setDungeonSpeed() {
    if (getCanSetWorldSpeed()) HFunc::setWorldTimeScale(the<Settings>().getInt(speedKey()) == 2 ? 2 : 1);
}

bool FightDirector::getBPvpMode() {
    return BattleMode::current().meetsDeck;
}

void FightDirector::revive() {
    if (!fightLayer_ || fightLayer_->getState() != FightState::fail) return;
    // The army has to live before the event is fired: torevive leads through reviveEv to fightEv,
    // and its judge would find a dead army lost again.
    for (BaseSoldier* unit : getArmyArr()) unit->revive(1, BaseSoldier::Revival::bought);
    fightLayer_->doEvent(FightEvent::torevive);
    for (BaseSoldier* enemy : getLiveEnemyArr()) {
        enemy->startFight();
        enemy->buffList.removeAllBuff();
    }
    setAllLiveArr();
}

void FightDirector::releaseArmatureRes() {
    Figures& figures = the<Figures>();
    for (const auto id :
         {"1", "a01", "A02", "6", "5", "12", "20", "B01", "M01", "M02", "z001", "M03", "21", "m15", "m16"}) {
        figures.drop(ArmatureFile::unit(id));
        figures.drop(ArmatureFile::skill(id));
    }
    for (const auto id : {"bHit", "FB001", "flashlight", "touchArrow", "extra", "blast"})
        figures.drop(ArmatureFile::common(id));
    figures.drop(ArmatureFile::buff("dizzy"));
}

// A step once found is kept and wins over all later checks. A miss isn't kept, so the rooms are
// compared again at the next call.
int FightDirector::getFightNewbieStep() {
    if (fightNewbieStep_) return *fightNewbieStep_;
    if (FightRules::current().firstBattle) return 0;
    const DungeonData& dungeon = the<DungeonData>();
    for (int step = 1; step <= 6; ++step)
        if (const std::string room = "1_" + std::to_string(step);
            dungeon.getCurRoomId() == room && dungeon.getNowRoom() == room)
            fightNewbieStep_ = step;
    return fightNewbieStep_.value_or(noNewbieStep);
}
