/*
 * Drives the great blow as a chain of timers: wait, raise, then strike or be broken, and wait
 * again. raise() puts the boss in his pose and starts the marks and the countdown to strike().
 * Both ways out of the pose, breakOff() and strike(), go through lower(), which frees the boss and
 * sets the next wait.
 */
#include "app/scenes/Fight/Soldier/GreatBlow.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr double beforeTheFirst = 6.5, raised = 3.6, betweenTwo = 8, busy = 0.5;
constexpr double markTime = 0.9;
constexpr int groundZ = 10;  // under all units

FightLayer& battle() {
    return *the<FightDirector>().getFightLayer();
}

// Without a board the answer is no, so no blow is raised that the army has no means to break.
bool canBeBroken() {
    const FightBoard* hud = the<FightDirector>().getFightUIBoard();
    return hud && hud->shenSkReady();
}

}  // namespace

GreatBlow* GreatBlow::ofTheWave() {
    for (const BaseSoldier* enemy : the<FightDirector>().getLiveEnemyArr())
        if (GreatBlow* blow = enemy->greatBlow(); blow && !enemy->getBDead()) return blow;
    return nullptr;
}

void GreatBlow::begin() {
    waitToRaise(beforeTheFirst);
}

void GreatBlow::waitToRaise(double seconds) {
    // The same handle holds the next raise or the pending strike. Stopping it therefore also calls
    // off the strike when a raised blow is lowered.
    next_.stop();
    next_ = after(seconds, [this] { raise(); });
}

void GreatBlow::raise() {
    // Here the chain ends without a new wait, and begin() has to start it again.
    if (boss_.getBDead() || !the<FightDirector>().getIsFightState()) return;
    // Not the moment yet: it asks again every half second until the weapon is ready and the boss
    // is free.
    if (!canBeBroken() || boss_.getBaseSkill().getSkillBRunning() || boss_.getAttackEventBlock())
        return waitToRaise(busy);
    isRaised_ = true;
    boss_.interrupt();
    // Holds back his normal attacks while the weapon is up; lower() releases the lock.
    boss_.setAtkUpdateLock(true);
    boss_.armature->play("win", Figure::Loop::forever);
    battle().playFightTip("greatBlow");
    mark();
    // With the call above, marks appear at 0, 0.9, 1.8 and 2.7 s, ahead of the strike at 3.6 s.
    marks_ = every(markTime, [this] { mark(); });
    next_ = after(raised, [this] { strike(); });
}

void GreatBlow::mark() {
    // Each round of marks also checks the boss, so a stun breaks the blow at the next round and
    // not just at the strike.
    if (boss_.getBDead() || boss_.getAttackEventBlock()) return breakOff();
    if (!the<FightDirector>().getIsFightState()) return;
    for (const BaseSoldier* foe : the<FightDirector>().getLiveArmyArr()) {
        auto& mark = boss_.parent()->add<ComArmature>(ArmatureFile::common("extra"));
        mark.pos = foe->pos;
        mark.z = groundZ;
        mark.playAnim("warning1", 1);
    }
}

// Clears the flag as it reads it, so a second call returns false and doesn't restart the wait.
bool GreatBlow::lower() {
    if (!std::exchange(isRaised_, false)) return false;
    marks_.stop();
    boss_.setAtkUpdateLock(false);
    waitToRaise(betweenTwo);
    return true;
}

void GreatBlow::breakOff() {
    // A dead boss is still lowered, but gets no tip and no interrupt. The wait just set comes to
    // nothing, since raise() returns for the dead.
    if (!lower() || boss_.getBDead()) return;
    battle().playFightTip("blowBroken");
    boss_.interrupt();
}

void GreatBlow::strike() {
    if (boss_.getBDead() || boss_.getAttackEventBlock()) return breakOff();
    // lower() is called before the state is looked at, so the lock and the marks go even when the
    // fight is over.
    if (!lower() || !the<FightDirector>().getIsFightState()) return;
    if (!canBeBroken()) return boss_.interrupt();  // since the call their leader was stunned, or has fallen
    boss_.doEvent(SoldierEvent::toskill2);
    battle().showEarthQuake();
    // Set before the first foe falls, so the name is already there when their deaths are handled.
    the<FightDirector>().felledBy = boss_.getFightFactor().getCardInfo().name;
    for (BaseSoldier* foe : the<FightDirector>().getLiveArmyArr()) foe->doSecKilled(boss_);
}
