/*
 * Builds the small pieces from which skills are put together: functions that find targets, steps
 * that act on them, and triggers. Building only stores closures; the searching and acting happen
 * when a step runs with a Cast. Values needed by a later event pass through the cast's memory, so
 * `pick` or `keep` must run before `picked` or `kept` has something to give. Pieces that take
 * turns report their length in `cycle`, which the combining functions pass outwards.
 */
#include "app/scenes/Fight/Skill/Vocabulary.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Soldier/CallSoldier.h"

Step::Step(std::initializer_list<Step> steps)
    : action_([all = std::vector(steps)](Cast& cast) {
          for (const Step& step : all) step(cast);
      }) {
    // The longest count wins, so a step with five phases stays at 5 when it is put in braces
    // beside plain steps.
    for (const Step& step : steps) cycle = std::max(cycle, step.cycle);
}

BaseSoldier* Targets::first(Cast& cast) const {
    // Runs the whole search, including the step inside an `acting`, even though one unit is used.
    const Soldiers units = (*this)(cast);
    return units.empty() ? nullptr : units.front();
}

namespace skills {

namespace {

template <class Act>
Step each(Targets targets, Act act) {
    Step step = [=](Cast& cast) {
        // The targets are looked up once, before the first act, so what the acts do can't change
        // who is in the list.
        for (BaseSoldier* unit : targets(cast)) act(cast, unit);
    };
    // Converting the lambda gives a step with cycle 0, so the count of the targets has to be
    // copied over.
    step.cycle = targets.cycle;
    return step;
}

template <class StepOrTargets>
StepOrTargets counted(std::vector<StepOrTargets> turns) {
    // The count from the cast starts at 1 and the index at 0. The list must have at least one
    // turn, and the number of turns replaces any cycle its members have.
    StepOrTargets all = [turns](Cast& cast) { return turns[size_t(cast.getTimes(int(turns.size())) - 1)](cast); };
    all.cycle = int(turns.size());
    return all;
}

}  // namespace

Targets self() {
    return [](Cast& cast) { return &cast.owner; };
}
Targets current() {
    return [](Cast& cast) { return cast.target; };
}
Targets given() {
    return [](Cast& cast) { return cast.given; };
}
Targets chosen() {
    return [](Cast& cast) { return cast.memory.curChosenUnAtker.get(); };
}
Targets picked() {
    return [](Cast& cast) { return cast.memory.picked.get(); };
}
Targets kept() {
    return [](Cast& cast) { return cast.memory.chosenOppArr.get(); };
}
Targets allies() {
    return area(&SkillRangeFunc::getAllSelfLiveArr);
}
Targets opponents() {
    // A lambda, because a pointer to a member function loses the default argument for obstacles.
    return [](Cast& cast) { return cast.range.getAllOPPLiveArr(); };
}
Targets effectiveOpponents() {
    return area(&SkillRangeFunc::getAllOppEffectiveArr);
}
Targets rowAhead(int reach) {
    return [reach](Cast& cast) { return cast.range.getAllOPPLiveArrWithMyPosInYLine(reach); };
}
Targets bandAhead(int reach) {
    // One row to either side of the owner's own.
    return area(&SkillRangeFunc::getAllOPPLiveArrWithMyPosInYX, reach, 1);
}
Targets cellAhead(int distance) {
    return area(&SkillRangeFunc::getFrontAtkArr, distance);
}
Targets cellsAhead(int count) {
    // The owner's cell is searched as well, so a count of 2 covers three cells.
    return area(&SkillRangeFunc::getFrontNumLineArr, count, std::nullopt);
}
Targets ownRow() {
    return area(&SkillRangeFunc::getOppLiveInSoldierLine);
}
Targets longCross() {
    return area(&SkillRangeFunc::get4DirectionsArr, SkillRangeFunc::Arms::far);
}
Targets around() {
    return [](Cast& cast) { return cast.range.getNear3p3Arr(); };
}
Targets frailest() {
    return area(&SkillRangeFunc::getMinHPOPPPerson);
}
Targets inTurn(std::vector<Targets> turns) {
    return counted(std::move(turns));
}
Targets acting(Step step, Targets targets) {
    // The comma runs the step first, so the targets are looked up in the state that it leaves.
    Targets both = [=](Cast& cast) { return step(cast), targets(cast); };
    both.cycle = std::max(step.cycle, targets.cycle);
    return both;
}

Step hit(Targets targets, double extra) {
    return each(std::move(targets), [extra](Cast& cast, BaseSoldier* unit) { cast.hit(unit, extra); });
}
Step hit(Targets targets, Extra extra) {
    // The extra is worked out for each unit just before its hit, so it can depend on that unit and
    // on what earlier hits changed.
    return each(std::move(targets), [extra](Cast& cast, BaseSoldier* unit) { cast.hit(unit, extra(cast, *unit)); });
}
Step directHit(Targets targets, Extra extra) {
    return each(std::move(targets), [extra](Cast& cast, BaseSoldier* unit) {
        // With a value of 200, a segRate of 0.5 and an extra of 0.2 this is 200 * 0.5 * 1.2 = 120.
        cast.directHit(unit, cast.value() * cast.skill.segRate * (1 + extra(cast, *unit)));
    });
}
Extra ifCarries(BuffType buff, double extra) {
    return [=](Cast&, BaseSoldier& unit) { return unit.realBody().buffList.getBInBuff(buff) ? extra : 0; };
}
Step sureHit(Targets targets) {
    return each(std::move(targets), [](Cast& cast, BaseSoldier* unit) {
        // Set again before each hit, so it doesn't depend on the flag lasting from one unit to the
        // next.
        cast.stats.setBSureHitRight();
        cast.hit(unit);
    });
}
Step criticalHit(Targets targets) {
    return each(std::move(targets), [](Cast& cast, BaseSoldier* unit) {
        cast.stats.setBSureCriticalHit();
        cast.hit(unit);
    });
}
Step drain(Targets targets, double share) {
    // One call hits the whole list and the owner heals from its result: 300 at a share of 0.2
    // gives back 60.
    return [=](Cast& cast) { cast.owner.recoverHp(cast.hit(targets(cast)) * share); };
}
Step heal(Targets targets) {
    return each(std::move(targets), [](Cast& cast, BaseSoldier* unit) { unit->recoverHp(cast.value()); });
}
Step lay(Targets targets, BuffParams buff) {
    return each(std::move(targets), [buff](Cast& cast, BaseSoldier* unit) { cast.lay(unit, buff); });
}
Step layOwnBuff() {
    return [](Cast& cast) { cast.triggerBuff(); };
}
Step crystal(enumCrystalType colour) {
    return [colour](Cast& cast) { cast.addCrystal(colour); };
}
Step anyCrystal() {
    // The number drawn becomes the colour directly, so this relies on the colours having the
    // values 1 to 4.
    return [](Cast& cast) { cast.addCrystal(enumCrystalType(Cast::draw(1, 4))); };
}
Step lift(Targets targets, BuffType buff) {
    return each(std::move(targets),
                [buff](Cast&, BaseSoldier* unit) { unit->realBody().buffList.removeBuffById(buff); });
}

Step forEach(Targets targets, UnitStep step) {
    return each(std::move(targets), [step](Cast& cast, BaseSoldier* unit) { step(cast, *unit); });
}
Step later(double seconds, Step step) {
    return [=](Cast& cast) {
        // The original cast may be gone by then, so the timer keeps a copy of the skill and builds
        // a new cast from it. The target and the given unit of the first cast aren't handed over.
        cast.owner.after(seconds, [step, &owner = cast.owner, skill = cast.skill] {
            Cast delayed(owner, skill);
            // Checked when the time is up, since the fight may have ended during the wait.
            if (the<FightDirector>().getIsFightState()) step(delayed);
        });
    };
}
Step below(int n, int sides, Step step) {
    return [=](Cast& cast) {
        // Strictly less: with n at 3 and 10 sides, only a 1 or a 2 passes, and an n of 1 never
        // does.
        if (Cast::draw(1, sides) < n) step(cast);
    };
}
Step withTalent(GiftId talent, Step step) {
    return [=](Cast& cast) {
        // Asked each time the step runs, not when the skill is built.
        if (cast.has(talent)) step(cast);
    };
}

BaseSoldier& summon(BaseSoldier& caller, const Levy& levy) {
    // The levy sets defence and hit points, while atkF is 1 for all. Whether it names a kind
    // decides both `wid` and `bColor`, so these two change together.
    return CallSoldier::showSoldier({.cardInfo = caller.getFightFactor().getModuleData(),
                                     .caller = caller,
                                     .cid = levy.kind,
                                     .atkF = 1,
                                     .defF = levy.defence,
                                     .hpF = levy.hp,
                                     .delayTime = levy.seconds,
                                     .wid = levy.kind.empty() ? "" : "1111",
                                     .bColor = levy.kind.empty()});
}

Step effectOn(Targets targets) {
    return each(std::move(targets), [](Cast& cast, BaseSoldier* unit) { cast.effectOn(unit); });
}
Step screenEffect() {
    return [](Cast& cast) { cast.effectAt(designSize.center()); };
}
Step effectAhead(float distance) {
    return [distance](Cast& cast) { cast.effectAt(cast.pointAhead(distance)); };
}
Step bulletAt(Targets targets) {
    return each(std::move(targets), [](Cast& cast, BaseSoldier* unit) { cast.bulletAt(unit); });
}

Step pick(Targets targets) {
    // Finding nobody stores null, which clears an earlier pick.
    return [targets](Cast& cast) { cast.memory.picked = targets.first(cast); };
}
Step keep(Targets targets) {
    // Stores the list as it is now, so later events can act on the same units without searching
    // again.
    return [targets](Cast& cast) { cast.memory.chosenOppArr = targets(cast); };
}

Step phases(std::vector<Step> steps) {
    return counted(std::move(steps));
}
Step nothing() {
    // Has no action but still takes up a turn in `phases`, which is how an event is let pass.
    return Step();
}

Step remember() {
    return [](Cast& cast) { cast.remember(); };
}
Step vanish() {
    return {remember(), hide()};
}
Step hide() {
    return [](Cast& cast) { cast.hide(); };
}
Step show() {
    return [](Cast& cast) { cast.show(); };
}
Step moveOnto(Targets targets) {
    // With several targets it moves to each in order and ends at the last.
    return each(std::move(targets), [](Cast& cast, const BaseSoldier* unit) { cast.moveTo(unit->pos); });
}
Step moveTo(Point point) {
    return [point](Cast& cast) { cast.moveTo(point); };
}
Step moveToFullestRow() {
    return [](Cast& cast) {
        cast.range.faceOpponents();
        cast.moveTo(cast.range.getAllOPPLiveArrMaxInLine().edge);
    };
}
Step appearAtFullestRow() {
    return {moveToFullestRow(), show()};
}
Step moveBack() {
    return [](Cast& cast) { cast.moveBack(); };
}
Step faceAsBefore() {
    return [](Cast& cast) { cast.faceAsBefore(); };
}
Step toFront() {
    return [](Cast& cast) { cast.toFront(); };
}
Step leaveFront() {
    return [](Cast& cast) { cast.leaveFront(); };
}
Step jumpStrike(Targets victim, Step blow) {
    // Needs five events: the second goes to the victim, the third strikes and the fourth returns.
    // The victim is picked before the move, so that the search runs once and `blow` can reach the
    // same unit through `picked`. If there is none, the owner doesn't move.
    return phases({nothing(), {remember(), pick(victim), moveOnto(picked())}, blow, moveBack(), nothing()});
}

KongTrigger atStart() {
    return {KongSkillType::StartFight};
}
KongTrigger byTurns() {
    return {KongSkillType::CDStep};
}
KongTrigger watching(std::optional<double> hpShare) {
    // Shares its kind with `watchingFor`; what tells them apart is that this one leaves the buffs
    // empty and that one the share.
    return {KongSkillType::Listen, {}, hpShare};
}
KongTrigger watchingFor(std::vector<BuffType> buffs) {
    return {KongSkillType::Listen, std::move(buffs)};
}
KongTrigger whenHurt(std::optional<double> hpShare) {
    return {KongSkillType::HpChange, {}, hpShare};
}
KongTrigger whenOpponentCarries(std::vector<BuffType> buffs) {
    // Differs from `whenAllyGets` only in the kind, which decides whose buffs count.
    return {KongSkillType::BuffCombo, std::move(buffs)};
}
KongTrigger whenAllyGets(std::vector<BuffType> buffs) {
    return {KongSkillType::AlliesBuffCombo, std::move(buffs)};
}
KongTrigger whenSummoned() {
    return {KongSkillType::CallCombo};
}

}  // namespace skills
