/*
 * Checks a running battle for broken units and measures how long nothing has happened in it. fault
 * goes over the soldiers and obstacles, then folds the battle's state and their hit points into a
 * sum that feeds both the lull and the fingerprint. It keeps these between calls, so each battle
 * needs its own watch, called once a frame with the seconds played. field describes the battle as
 * text for a failure message.
 */
#include "app/scenes/Fight/BattleWatch.h"

#include <cmath>

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/base/Format.h"
#include "engine/figure/Figure.h"

namespace {

constexpr double longestDeath = 10;

FightDirector& director() {
    return the<FightDirector>();
}

}  // namespace

std::string BattleWatch::fault(double secondsPlayed) {
    double sum = int(director().getFightLayer()->getState());
    for (const Soldiers& units : {director().getAllSoldierArr(), director().getHinderArr()})
        for (const BaseSoldier* unit : units) {
            if (const std::string fault = faultOf(*unit, secondsPlayed); !fault.empty())
                return unit->initId + " " + fault;
            sum += unit->curHp;
        }
    // The slight decay makes the order of events count and keeps the value bounded: a constant sum
    // S tends to 10000 * S.
    fingerprint_ = fingerprint_ * 0.9999 + sum;
    // exchange stores the new sum and answers the old one. Walking alone doesn't end a lull; a
    // change in hit points or state does.
    lull_ = std::exchange(lastSum_, sum) == sum ? lull_ + secondsPlayed : 0;
    return {};
}

std::string BattleWatch::faultOf(const BaseSoldier& unit, double secondsPlayed) {
    const bool fighting = director().getIsFightState();
    const FightFactor& sheet = unit.getFightFactor();
    // One test serves for all of them, because an infinity or a NaN in any addend makes the sum
    // not finite.
    if (!std::isfinite(unit.hp + unit.anger + unit.pos.length() + unit.armNode->pos.length() + sheet.getRealAttack() +
                       sheet.getRealSpeed() + sheet.getRealAtkCD()))
        return "has a number that is not finite";
    // Written as a negated range so that a NaN in curHp, which the sum above leaves out, fails as
    // well.
    if (!(unit.curHp >= 0 && unit.curHp <= unit.hp) || (unit.curHp == 0 && !unit.getBDead()))
        return "has hit points out of bounds";
    if (fighting && !unit.getBDead() && !unit.isHelp() && !unit.cell()) return "is off the grid";
    // Forgetting the unit restarts its count, so only an unbroken stretch of lying dead and
    // visible in a running fight adds up to longestDeath.
    if (!fighting || !unit.getBDead() || !unit.visible || unit.paused())
        dying_.erase(&unit);
    else if ((dying_[&unit] += secondsPlayed) > longestDeath)
        return "is dead and doesn't go";
    return {};
}

std::string BattleWatch::field() {
    // theIfAny lets this be called before there is a director, so a failure message can be made at
    // any time.
    const FightLayer* layer = theIfAny<FightDirector>() ? director().getFightLayer() : nullptr;
    if (!layer) return "no battle has begun\n";
    std::string text = formatText("state %d of wave %d\n", int(layer->getState()), layer->getCurFightStep());
    for (const Soldiers& units : {director().getAllSoldierArr(), director().getLiveHinderArr()})
        for (const BaseSoldier* unit : units)
            text += formatText("  side %d %s at %d, %d: hp %d, range %d, state %d, plays %s, scale %g, shown %d\n",
                               int(unit->getSoldierGroupType()), unit->initId, unit->pos.x, unit->pos.y, unit->curHp,
                               unit->atkRange, int(unit->getState()), unit->armature->animation(), unit->scaleX,
                               int(unit->visible));
    return text;
}
