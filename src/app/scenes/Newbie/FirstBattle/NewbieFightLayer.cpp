/*
 * Stages the first battle as a set of steps that the tutorial calls and the field answers. A step
 * puts units on the field or makes them act, and tellTutorial() reports back when a reveal is over
 * or a side has fallen. Units belong to the fight node; the field keeps only weak references to
 * the leaders and the sorceress, so these are tested before use. The leaders enter with
 * initLeader() but count as army only after setLeaderInArmy(), which also makes defeat possible.
 */
#include "app/scenes/Newbie/FirstBattle/NewbieFightLayer.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Fight/PVP/PvpArmy.h"
#include "app/scenes/Fight/PVP/PvpEnemy.h"
#include "app/scenes/Fight/Result/NewHeroEnter.h"
#include "app/scenes/Newbie/FirstBattle/NewbieFightData.h"
#include "engine/draw/ColorLayer.h"

namespace {

using Placing = std::pair<const char*, Cell>;

constexpr int gateAtDusk = 9;  // the battlefield
constexpr Placing brothers[]{{"2_card", {3, 2}}, {"13_card", {2, 1}}, {"14_card", {2, 3}}};
constexpr Placing leaders[]{{"a01", {3, 2}}, {"a02", {2, 2}}};
// The sorceress and the beast share this cell, so the beast appears where she was first placed.
constexpr Cell sorceressCell{8, 2};
constexpr int rangeAgainstTheBeast = 2;
constexpr int tutorialZ = 100'000;  // in the scene, under the talks

FightScene& battleScene() {
    return *the<FightDirector>().getFightScene();
}

void tellTutorial(NewbieTPointType point = NewbieTPointType::Default) {
    the<FightDirector>().checkNewbie(point);
}

void tellArmy(SoldierEvent event) {
    for (BaseSoldier* unit : the<FightDirector>().getArmyArr()) unit->doEvent(event);
}

}  // namespace

Owned<FightLayer> makeNewbieFightLayer() {
    return make<NewbieFightLayer>();
}

void NewbieFightLayer::init() {
    FightLayer::init();
    battleScene().addHomeChild(makeFightNewbie(), tutorialZ);
}

void NewbieFightLayer::setCurRoundData() {
    curStepInfo.scene = gateAtDusk;
}

// A record with a leader_id makes a leader, whose unit id is derived from it; others use their
// cid. An unknown id leaves the unit id empty and gives null, which callers must expect.
BaseSoldier* NewbieFightLayer::addUnit(const std::string& id, SoldierGroupType side) {
    const Json record = NewbieFightData::getAllSoldierDataById(id);
    const bool leads = record["leader_id"].exists();
    const std::string unitId = leads ? HFunc::getLeaderArmId(record["leader_id"].toText()) : record["cid"].toText();
    if (unitId.empty()) return nullptr;
    BaseSoldier* unit = nullptr;
    if (side == SoldierGroupType::Army)
        unit = &fightNode().add<PvpArmy>(unitId, nextArmyTag());
    else
        unit = &fightNode().add<PvpEnemy>(unitId, nextEnemyTag());
    unit->initCardInfo(leads ? CardInfo::ofLeaderRecord(record) : CardInfo::ofHeroRecord(record));
    return unit;
}

void NewbieFightLayer::startFight() {
    // Nobody fights yet: the units wait until the tutorial calls newbieStartFight().
    tellTutorial();
}

void NewbieFightLayer::checkWin() {
    if (the<FightDirector>().checkAllEnemyDead() != FightDirector::Enemies::standing)
        tellTutorial(NewbieTPointType::WinType);
}

// The brothers' fall belongs to the story. Only the leaders can lose.
void NewbieFightLayer::doFailEvent() {
    // The tutorial gets the same WinType for a fallen army as for fallen enemies, and it is told
    // even when no defeat follows.
    tellTutorial(NewbieTPointType::WinType);
    if (leadersFight_) FightLayer::doFailEvent();
}

// ---- The player's side

void NewbieFightLayer::initArmy() {
    Soldiers army;
    for (const auto& [id, cell] : brothers)
        if (BaseSoldier* hero = addUnit(id, SoldierGroupType::Army)) deploy(*army.emplace_back(hero), cell);
    enlistArmy(army);
}

void NewbieFightLayer::initLeader() {
    for (const auto& [id, cell] : leaders) {
        BaseSoldier* leader = addUnit(id, SoldierGroupType::Army);
        if (!leader) continue;
        leader->setBLeader();
        place(*leader, FightData::getRealPos(cell));
        // Kept apart from the army for now, so that tellArmy() and the director's army list do not
        // reach the leaders before setLeaderInArmy().
        leaderArr.emplace_back(leader);
        auto& light = leader->add<ComArmature>(ArmatureFile::common("extra"));
        light.z = 1000;
        light.playAnim("revive");
    }
}

void NewbieFightLayer::setLeaderInArmy() {
    Soldiers army;
    for (const auto& leader : leaderArr)
        if (leader) army.push_back(leader.get());
    enlistArmy(army);
    leadersFight_ = true;
}

void NewbieFightLayer::newbieStartFight() {
    the<FightDirector>().setArmyAndEnemyFight();
}

void NewbieFightLayer::leaderReleaseKong() {
    tellArmy(SoldierEvent::toskill1);
}

void NewbieFightLayer::leaderReleaseTemple() {
    tellArmy(SoldierEvent::toskill5);
}

// ---- The enemies

BaseSoldier* NewbieFightLayer::initNewbieEnemy(const std::string& id, Cell cell) {
    BaseSoldier* enemy = addUnit(id, SoldierGroupType::Enemy);
    if (!enemy) return nullptr;
    place(*enemy, FightData::getRealPos(cell));
    // Its destination is the spot it already stands on, so it has nowhere to walk to.
    enemy->setDestinationPt(enemy->pos);
    // The list is read, extended and set back, so enemies who came earlier stay in it; initSide()
    // then runs over all of them, not just the new one.
    Soldiers enemies = the<FightDirector>().getEnemyArr();
    enemies.push_back(enemy);
    the<FightDirector>().setEnemyArr(enemies);
    FightDirector::initSide(enemies);
    return enemy;
}

void NewbieFightLayer::initEnemy() {
    tianAo = initNewbieEnemy("31_card", sorceressCell);
    if (tianAo) tianAo->setSearchLock(true);
}

void NewbieFightLayer::reveal(const std::string& id, Cell cell) {
    BaseSoldier* enemy = initNewbieEnemy(id, cell);
    // The tutorial is told even without a unit, or it would wait for an introduction that never
    // comes.
    if (!enemy) return tellTutorial();
    // The id is copied now, so the delayed call does not need the unit to be still there.
    enemy->appearSide([this, cid = enemy->initId] { after(0.2, [this, cid] { introduce(cid); }); }, getCurFightStep());
}

void NewbieFightLayer::introduce(const std::string& id) {
    FightDirector::pauseNode(battleScene());
    open<NewHeroEnter>(*this, id, NewHeroEnter::Info::without).onClose = [](Changed) {
        // The battle runs again before the tutorial is told, so its next step does not meet a
        // paused scene.
        FightDirector::resumeNode(battleScene());
        tellTutorial();
    };
}

void NewbieFightLayer::doTianAoSkill() {
    if (tianAo) tianAo->doEvent(SoldierEvent::toskill1);
    // Changes only units that are in the army at this moment; any enlisted later keep their own
    // range.
    for (BaseSoldier* unit : the<FightDirector>().getArmyArr()) unit->atkRange = rangeAgainstTheBeast;
}

void NewbieFightLayer::initLang() {
    BaseSoldier* lang = initNewbieEnemy("s06", sorceressCell);
    if (!lang) return;
    lang->setSearchLock(true);
    // Started directly, as the beast joins a battle that newbieStartFight() is not called for
    // here.
    lang->startFight();
}

void NewbieFightLayer::showWhiteFade(Callback<> whenWhite) {
    // Starts fully transparent and takes one second to turn white before whenWhite runs. The layer
    // is not removed here, so the white stays over the scene.
    battleScene()
        .addHomeChild(make<ColorLayer>(Color::white.withAlpha(0)), tutorialZ)
        .run(seq(fadeIn(1), call([whenWhite] { whenWhite(); })));
}
