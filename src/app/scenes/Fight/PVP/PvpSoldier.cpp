/*
 * Makes units fight without a player's hand. A hero's super skill charges on a timer up to 15
 * seconds, and the crystal node then asks checkReleaseMieSkill to use it; spending it starts the
 * charge again from zero. A leader collects anger instead, and his pilot checks after each gain
 * whether a skill can go.
 */
#include "app/scenes/Fight/PVP/PvpSoldier.h"

#include <cmath>

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"

namespace {

constexpr double mieTicksInASecond = 20;

}  // namespace

void PvpSoldier::init() {
    BaseSoldier::init();
    if (getBLeader()) pilot_.readColours();
}

// A death has dropped its timers.
void PvpSoldier::startFight(Start start) {
    BaseSoldier::startFight(start);
    if (getBDead()) return;
    if (getBLeader()) pilot_.startSkCD();
    if (!getMieTimeUp()) startMieTick();
}

void PvpSoldier::addAnger(double points, EvenDead evenDead) {
    // A hero's call still goes through to the base class, but with 0 points.
    BaseSoldier::addAnger(getBLeader() ? points : 0, evenDead);
    if (getBLeader()) pilot_.checkLeaderKongSkill();
}

bool PvpSoldier::checkReleaseMieSkill() {
    if (soldierType_ != SoldierType::Hero || !getBaseSkill().getMieSkill() || getBSilence() || getBShift())
        return false;
    if (!getBaseSkill().checkMieAoRelease() || getMoveEventBlock()) return false;
    if (song.checkReadyMieSing()) {
        // The song has begun, so the crystal is paid now. The charge is spent later, in doEvent,
        // when the song leads to the skill.
        the<FightDirector>().removePvpEnergyBySoldier(*this);
        return false;
    }
    checkReleaseMie();
    spendMie();
    return true;
}

// A song that runs out releases the skill past the schedule.
void PvpSoldier::doEvent(SoldierEvent event) {
    // The song is looked at before the base class handles the event, which could end it.
    if (song.getBSing() && (event == SoldierEvent::toskill3 || event == SoldierEvent::toskill6)) spendMie();
    BaseSoldier::doEvent(event);
}

void PvpSoldier::spendMie() {
    setCurMieCDTime(0);
    startMieTick();
}

void PvpSoldier::startMieTick() {
    // A timer that still runs is stopped first, or two would charge the skill at once.
    mieTick_.stop();
    mieTick_ = every(1 / mieTicksInASecond, [this] { updateMie(); });
}

void PvpSoldier::updateMie() {
    // Counting in whole ticks keeps rounding errors from adding up. From 14.95 the product is
    // rounded to 299, one more makes 300, and the result is exactly 15, which stops the timer.
    const double ticks = std::round(getCurMieCDTime() * mieTicksInASecond) + 1;
    setCurMieCDTime(std::min(ticks / mieTicksInASecond, maxMieTime));
    if (getMieTimeUp()) mieTick_.stop();
}
