/*
 * Drives planned battles frame by frame for tests. open pushes the plan and waits for its first
 * wave, start plays on until the fighting begins, and playUntil and playToEnd run the frames up to
 * a condition. freeze and put then act directly on the units of the open battle.
 */
#include "app/scenes/Fight/BattleStage.h"

#include "app/Data/Player/UserData.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"

void BattleStage::open(const BattlePlan& plan) {
    const FightScene& battle = pushBattle(plan);
    waitUntil([&] { return battle.fightLayer() && state() != FightState::start; });
}

void BattleStage::start(const BattlePlan& plan) {
    open(plan);
    playUntil([&] { return state() != FightState::newro; });
}

void BattleStage::leave() {
    the<Director>().pop(scene());
    frame();
}

PlannedLayer& BattleStage::layer() {
    return dynamic_cast<PlannedLayer&>(*director().getFightLayer());
}

double BattleStage::playUntil(const std::function<bool()>& done, double mostSeconds) {
    // The condition is asked before the first frame, so one that already holds costs no time and
    // answers 0.
    for (int played = 0;; ++played, frame()) {
        if (done()) return played * frameTime;
        if (played * frameTime > mostSeconds) throw std::runtime_error("the battle never got there");
    }
}

FightState BattleStage::playToEnd() {
    playUntil([&] { return layer().over; }, 600);
    return state();
}

void BattleStage::freeze() {
    // Holds for the units alive now. Those that arrive later still act by themselves, so freeze
    // again after a new wave.
    for (BaseSoldier* unit : director().getLiveSoldierArr()) {
        unit->setAtkUpdateLock(true);
        unit->interrupt();
    }
}

void BattleStage::put(BaseSoldier& unit, Cell cell) {
    unit.stopMove();
    unit.pos = FightData::getRealPos(cell);
    unit.updateZorder();
    unit.waitForAttack();
}

void BattleStage::withoutChance() {
    UserModule& user = the<UserData>().getUserInfo();
    user.newbie_ = true;
    if (user.newbie_step_ < 0) user.newbie_step_ = 17;
}
