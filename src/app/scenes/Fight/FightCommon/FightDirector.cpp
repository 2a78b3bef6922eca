/*
 * Keeps track of who is on the battlefield and answers who stands with or against whom. Each of
 * the three sides, army, enemies and obstacles, has a `Roster` with the units on the field in
 * `all` and those not dead in `live`. Both hold weak references, so units that are gone drop out
 * of the answers by themselves. One that has died, however, stays in `live` until the next
 * refresh, so `setAllLiveArr` has to follow a death or a revival. It also gives access to the
 * scene, the layer, the HUD board and the steered leader.
 */
#include "app/scenes/Fight/FightCommon/FightDirector.h"

#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/FightHurtRecord.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

using WeakSoldiers = std::vector<Weak<BaseSoldier>>;

// Those of the lists that are still on the field.
template <class... Lists>
Soldiers present(const Lists&... lists) {
    // Units come in the order of the lists. The pointers are good for use at once; to keep a unit
    // for longer, hold a `Weak` to it, since it may leave the field.
    Soldiers units;
    units.reserve((lists.size() + ...));
    for (const WeakSoldiers* list : {&lists...})
        for (const auto& unit : *list)
            if (unit) units.push_back(unit.get());
    return units;
}

}  // namespace

void FightDirector::Roster::set(const Soldiers& units) {
    all.assign(units.begin(), units.end());
    refresh();
}

void FightDirector::Roster::refresh() {
    // Has to go first: the copy below calls each unit, and an emptied reference has none to call.
    std::erase_if(all, [](const auto& unit) { return !unit; });
    live.clear();
    std::ranges::copy_if(all, std::back_inserter(live), [](const auto& unit) { return !unit->getBDead(); });
}

FightDirector::FightDirector()
    : dice(uint64_t(the<Random>().between(0, INT64_MAX - 1))), hurtFightRecord_(std::make_unique<FightHurtRecord>()) {}

FightDirector::~FightDirector() = default;

void FightDirector::setFightScene(FightScene& scene) {
    fightScene_ = scene;
}

FightScene* FightDirector::getFightScene() const {
    return fightScene_.get();
}

double FightDirector::getFSTime() const {
    return fightScene_ ? fightScene_->time() : 0;
}

// A new layer also clears the hurt record, so that no figures carry over from the battle before.
void FightDirector::setFightLayer(FightLayer& layer) {
    fightLayer_ = layer;
    *hurtFightRecord_ = {};
}

FightLayer* FightDirector::getFightLayer() const {
    return fightLayer_.get();
}

void FightDirector::setFightUIBoard(FightBoard& board) {
    fightUIBoard_ = board;
}

FightBoard* FightDirector::getFightUIBoard() const {
    return fightUIBoard_.get();
}

void FightDirector::setFightLeader(BaseSoldier& leader) {
    leader_ = leader;
    leader.setHeaderArrow();
}

BaseSoldier* FightDirector::getFightLeader() const {
    return leader_.get();
}

void FightDirector::setArmyArr(const Soldiers& units) {
    army_.set(units);
}

void FightDirector::setEnemyArr(const Soldiers& units) {
    enemies_.set(units);
    // Obstacles are refreshed along with a new group of enemies, so those destroyed meanwhile
    // leave `live`.
    hinders_.refresh();
}

void FightDirector::setHinderArr(const Soldiers& units) {
    hinders_.set(units);
}

void FightDirector::setSoldierInTeam(BaseSoldier& unit) {
    WeakSoldiers& side = (unit.isArmy() ? army_ : unit.isHinder() ? hinders_ : enemies_).all;
    // A unit is listed only once, but the refresh runs in either case, and so brings one that is
    // no longer dead back into `live`.
    if (std::ranges::count(side, &unit, &Weak<BaseSoldier>::get) == 0) side.emplace_back(unit);
    setAllLiveArr();
}

void FightDirector::resetArmyArr(BaseSoldier& summon) {
    summon.remove();
    setAllLiveArr();
}

void FightDirector::resetEnemyArr(BaseSoldier& faded) {
    faded.remove();
    Soldiers kept = getEnemyArr();
    // The dead who can still revive stay in `all`, so that they can be found again; other dead
    // enemies are dropped, not just the one that faded.
    std::erase_if(kept, [](const BaseSoldier* unit) { return unit->getBDead() && !unit->getCanRevive(); });
    enemies_.set(kept);
    setAllLiveArr();
}

void FightDirector::clearAllSoldier() {
    army_ = enemies_ = hinders_ = {};
}

// Two passes, because `retakeMaxHp` must not run for anyone before the whole side has been through
// `allInit`.
void FightDirector::initSide(const Soldiers& side) {
    for (BaseSoldier* unit : side) unit->allInit();
    for (BaseSoldier* unit : side) unit->retakeMaxHp();
}

// Includes the dead who are still on the field; `getLiveArmyArr` leaves them out as of the last
// refresh.
Soldiers FightDirector::getArmyArr() const {
    return present(army_.all);
}

Soldiers FightDirector::getEnemyArr() const {
    return present(enemies_.all);
}

Soldiers FightDirector::getHinderArr() const {
    return present(hinders_.all);
}

// Obstacles are on neither side and are left out.
Soldiers FightDirector::getAllSoldierArr() const {
    return present(army_.all, enemies_.all);
}

// An obstacle falls under the enemies here. Callers for whom that matters ask `opponentsOf` first,
// as `getAlliesArr` does.
const FightDirector::Roster& FightDirector::sideOf(const BaseSoldier& unit) const {
    return unit.isArmy() ? army_ : enemies_;
}

// Null means that the unit takes no part in the fight: obstacles and fakes have no opponents, and
// `getOpponnetArr` and `getAlliesArr` then return empty lists.
const FightDirector::Roster* FightDirector::opponentsOf(const BaseSoldier& unit) const {
    return unit.isHinder() || unit.getBFake() ? nullptr : unit.isArmy() ? &enemies_ : &army_;
}

// Contains the unit itself if it is listed, and the dead as well, unlike `getAlliesArr`.
Soldiers FightDirector::getAllAlliesArr(const BaseSoldier& unit) const {
    return present(sideOf(unit).all);
}

// Searches `all`, so a leader who has died is still found while he is on the field.
BaseSoldier* FightDirector::getGroupLeader(const BaseSoldier& unit) const {
    for (const auto& ally : sideOf(unit).all)
        if (ally && ally->getSoldierType() == SoldierType::Leader) return ally.get();
    return nullptr;
}

void FightDirector::setAllLiveArr() {
    for (Roster* roster : {&enemies_, &hinders_, &army_}) roster->refresh();
}

Soldiers FightDirector::getLiveArmyArr() const {
    return present(army_.live);
}

Soldiers FightDirector::getLiveEnemyArr(Obstacles obstacles) const {
    return obstacles == Obstacles::with ? present(enemies_.live, hinders_.live) : present(enemies_.live);
}

Soldiers FightDirector::getLiveHinderArr() const {
    return present(hinders_.live);
}

Soldiers FightDirector::getLiveSoldierArr() const {
    return present(army_.live, enemies_.live);
}

Soldiers FightDirector::getOpponnetArr(const BaseSoldier& unit, Obstacles obstacles) const {
    if (!opponentsOf(unit)) return {};
    // The obstacles option matters only to the army: the enemy's opponents never include
    // obstacles.
    return unit.isArmy() ? getLiveEnemyArr(obstacles) : getLiveArmyArr();
}

Soldiers FightDirector::getAlliesArr(const BaseSoldier& unit) const {
    return opponentsOf(unit) ? present(sideOf(unit).live) : Soldiers();
}

void FightDirector::setArmyAndEnemyFight() {
    noteMotion();
    // Goes through a list of its own, so `startFight` may change the rosters without upsetting the
    // loop.
    for (BaseSoldier* unit : getLiveSoldierArr()) unit->startFight();
}

void FightDirector::setAllArmyNormalPos() {
    // Goes by `getArmyArr`, so the fallen who are still on the field are included.
    for (BaseSoldier* unit : getArmyArr()) unit->setNormalPos();
}
