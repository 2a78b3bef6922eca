/*
 * Builds the skill rows with ids 1_a to 10_d, each tying a condition, a buff and optional numbers
 * to steps and target pickers for the shot, attack and buff slots. The helpers ahead of the table
 * come in three kinds: pickers that return units, functions that return a bonus for one unit, and
 * steps that act on the cast. Some slots depend on an earlier one through `cast.memory`: a shot
 * marks a row or an early phase picks a unit, and later steps read it back. Several pickers also
 * change the fight when called, so how often a slot asks them matters.
 */
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace skills {

namespace {

using enum BuffType;
using enum AtkType;

// Laid on the caster himself by both `claimMandate` and `raiseWardInShelter`, so a change here
// reaches two heroes.
constexpr BuffParams briefShelter{Invincible, 2};

// ---- 1, Lu Bu

double unlessOfQun(Cast&, BaseSoldier& unit) {
    // A dead unit gets 0 before its country is looked at, and so does a living one of Qun; the
    // rest get 0.5.
    return !unit.getBDead() && unit.getFightFactor().getCountryType() != CountryType::Qun ? 0.5 : 0;
}

// ---- 2, Liu Bei

Soldiers claimMandate(Cast& cast) {
    // This picker has side effects: each call adds a crystal and lays the shelter again, besides
    // returning the targets. Use it just where a cast asks for its targets once.
    cast.addCrystal(enumCrystalType::colorful);
    cast.lay(&cast.owner, briefShelter);
    return cast.range.getAllOppEffectiveArr();
}

// ---- 3, Cao Cao

void effectAlongFullestRow(Cast& cast) {
    // Marks the row for the attack and buffs that follow. Just the y of the stored cell is read
    // back, so the column 1 is a filler. The effect stands at the middle of the screen's width, at
    // the height of that row.
    const SkillRangeFunc::FullestRow fullest = cast.range.getAllOPPLiveArrMaxInLine();
    cast.memory.curVp = Cell{1, fullest.row};
    cast.effectAt({designSize.center().x, fullest.edge.y});
}

// Looks up the living opponents of the marked row afresh on each call, so attack and buffs share
// the row but not necessarily the same units. If no row was marked, it returns none.
Soldiers inEffectRow(Cast& cast) {
    return cast.memory.curVp ? cast.range.getOppLiveInLine(cast.memory.curVp->y) : Soldiers();
}

// The bonus hangs on the talent 3_c, not on the skill being cast, so the row 3_d can get it too
// through `growingAlongRow`.
double againstWei(Cast& cast, BaseSoldier& unit) {
    return cast.has("3_c") && unit.getFightFactor().getCountryType() == CountryType::Wei ? 0.3 : 0;
}

// The bonus grows by 0.2 for each column, counted in the direction the caster faces. Facing
// forward, column 1 adds 0 and column 4 adds 0.6, or 0.9 when the Wei bonus applies as well.
// Facing the other way, the count starts from the last column. A unit without a cell is treated as
// standing in that of a default `Cell`.
double growingAlongRow(Cast& cast, BaseSoldier& unit) {
    const int column = unit.cell().value_or(Cell()).x;
    return 0.2 * (cast.owner.forward() > 0 ? column - 1 : Cell::columns - column) + againstWei(cast, unit);
}

// ---- 4, Zhou Yu

void destroySummon(Cast& cast) {
    // The summoned unit may be gone by the time the bullet lands, hence the test.
    if (BaseSoldier* summon = cast.memory.curChosenUnAtker.get()) {
        cast.showHit(*summon);
        summon->doSecKilled(cast.owner);
    }
    // Outside the test on purpose of the flow: the caster gains the attack even when there was
    // nothing left to destroy.
    cast.stats.addAtk(0.1);
}

// The first six go to the far edge, two to a row.
Step push(void (*afterPush)(Cast&, BaseSoldier*)) {
    // Everyone alive is hit, but just the first six are moved and handed to `afterPush`. The
    // callback may be null, as in 4_d, where the `buffs` slot names all the opponents instead.
    return [afterPush](Cast& cast) {
        const Soldiers struck = cast.range.getAllOPPLiveArr();
        cast.hit(struck);
        // The facing is the one kept in `cast.memory`, not read from the caster at this point.
        const int edge = cast.memory.facing > 0 ? 1 : Cell::columns;
        for (size_t i = 0; i < std::min(struck.size(), size_t(6)); ++i) {
            // Indexes 0 and 1 go to row 1, 2 and 3 to row 2, 4 and 5 to row 3. A unit killed by
            // the hit stays where it is but still uses up its index, so the others do not move up.
            if (!struck[i]->getBDead())
                struck[i]->forceMoveBySkill(FightData::getRealPos({edge, int(i / 2) + 1}), pushSpeed);
            if (afterPush) afterPush(cast, struck[i]);
        }
    };
}

// ---- 5, Sun Ce

Step edgeStrike() {
    // What the first phase does, the last undoes: `toFront` is paired with `leaveFront`, and the
    // move to the row with `moveBack`. Keep the pairs together when adding or dropping phases.
    return phases({{vanish(), moveToFullestRow(), toFront()},
                   show(),
                   hit(rowAhead()),
                   hide(),
                   {show(), moveBack(), leaveFront()}});
}

// ---- 6, Zhao Yun, and 7, Ma Chao

Step dashStrikes() {
    // The target is picked once, in the first phase, and `picked()` is resolved when a dash runs,
    // so all three dashes go for the same unit rather than for whoever is frailest by then.
    const Step dash = {moveOnto(picked()), hit(picked())};
    return phases({{remember(), pick(frailest())}, dash, dash, dash, {moveBack(), [](Cast& cast) {
                                                                          cast.owner.resetAmaturePos();
                                                                      }}});
}

Step vanishingStrikes() {
    // One step used for three phases. The Dizzy bonus belongs to the blow and not to the pick, so
    // the choice of the target ignores it.
    const Step blow = directHit(picked(), ifCarries(Dizzy, 0.6));
    return phases({{pick(frailest()), vanish(), moveOnto(picked()), toFront()},
                   show(),
                   blow,
                   blow,
                   blow,
                   hide(),
                   {show(), moveBack(), leaveFront()}});
}

// The rate rises with the hp the caster has lost. At 40% hp and a `valueRate` of 1 it is 2.55 +
// 0.6 = 3.15 times his attack; at full hp it is 2.55.
void bloodDebt(Cast& cast) {
    cast.directHit(cast.memory.picked.get(),
                   (2.55 + (1 - cast.owner.getHpPer()) * cast.skill.valueRate) * cast.attack());
}

// ---- 8, Huang Zhong

Targets cellAfterCell() {
    // One cell at a time, from the nearest to the seventh, so the strike travels away from the
    // caster.
    return inTurn({cellAhead(1), cellAhead(2), cellAhead(3), cellAhead(4), cellAhead(5), cellAhead(6), cellAhead(7)});
}

void wholeHit(Cast& cast) {
    cast.directHit(cast.target, cast.value(), 1);
}

// ---- 9, Zhuge Liang

Soldiers wholeSide(Cast& cast) {
    return the<FightDirector>().getAllAlliesArr(cast.owner);
}

// The gift runs before the ally is chosen, so whatever it does to hp counts in the choice. It runs
// again on each call of this picker.
Soldiers mostWounded(Cast& cast) {
    cast.owner.getBaseGift().runBySkill("9_d", cast.skill);
    return cast.range.getMinHpNumAllies(1);
}

// What the others would lose goes to him, until the side's pool is spent.
Soldiers raiseWard(Cast& cast) {
    // There is one pool for each side, indexed by `isArmy()`. It is assigned, not added to, so a
    // new cast replaces what was left: a rate of 0.5 at 4000 hp sets it to 2000 again.
    the<FightDirector>().resistHp[cast.owner.isArmy()] = cast.skill.valueRate * cast.stats.getRealHp();
    Soldiers others = cast.range.getAllSelfLiveArr();
    // The caster is taken out because the ward moves the others' losses onto him.
    std::erase(others, &cast.owner);
    return others;
}

Soldiers raiseWardInShelter(Cast& cast) {
    cast.lay(&cast.owner, briefShelter);
    return raiseWard(cast);
}

// ---- 10, Gan Ning

void bulletFromOwnEdge(Cast& cast) {
    cast.bulletAt(cast.range.getMinHPOPPPerson(), cast.range.getSideBulletOriPos());
}

// Returning from inside the loop means that one ally at most is healed, the first that matches
// both the card and the gift. With no match nothing happens.
void recover9_cGift(Cast& cast, double hp) {
    for (BaseSoldier* ally : cast.range.getAllSelfLiveArr())
        if (ally->initId == "9_card" && ally->getBaseGift().containId("9_c")) return ally->recoverHp(hp);
}

// The draw must fall below the limit to kill: a limit of 100 leaves the draws 1 to 99, and 300
// leaves 1 to 299. In other cases, and against a boss whatever the draw, it is an ordinary hit.
Step execution(int drawBelow) {
    return [drawBelow](Cast& cast) {
        BaseSoldier* target = cast.target;
        if (!target) return;
        if (Cast::draw(1, 1000) >= drawBelow || target->getBBoss()) return void(cast.hit(target));
        // The victim's hp is what the ally receives, so it has to be read before the kill.
        recover9_cGift(cast, target->realBody().curHp);
        cast.showHit(*target);
        target->doSecKilled(cast.owner);
    };
}

}  // namespace

// The order of the attack phases and the `buffs` picker have to agree in each row: where the buff
// follows the hit, both slots name the same cells. A row with `current()` relies on its shot to
// set the targets.
SkillRows heroes1to10() {
    return {
        {.id = "1_a",
         .kong = watching(),
         .buff = {{Dizzy, 3}},
         .values = {.baseValue = 0.8, .grow = 0.005, .atkType = Physics, .buffRate = 1, .barrier = true},
         .attack = hit(longCross()),
         .buffs = longCross()},
        {.id = "1_b",
         .buff = {{Curse, 5}},
         .values = {.baseValue = 1.25, .grow = 0.015, .atkType = Physics, .odds = 0.16, .barrier = true},
         .attack = hit(rowAhead(2)),
         .buffs = inTurn({rowAhead(2), cellAhead(2), cellAhead(3)})},
        {.id = "1_c",
         .buff = {{Dizzy, 3}},
         .values = {.baseValue = 3, .grow = 0.02, .atkType = Physics, .buffRate = 0.35, .segRate = 0.3},
         .shot = effectOn(effectiveOpponents()),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "1_d",
         .buff = {{Dizzy, 5}},
         .values = {.baseValue = 2, .grow = 0.02, .atkType = Physics, .buffRate = 0.45},
         .shot = screenEffect(),
         .attack = directHit(effectiveOpponents(), unlessOfQun),
         .buffs = effectiveOpponents()},

        {.id = "2_a",
         .kong = whenHurt(0.4),
         .buff = {{AttackDown, 6, 0.08, 0.002}},
         .values = {.buffRate = 1},
         .buffs = claimMandate},
        {.id = "2_b",
         .buff = {{DefendDown, 6, 0.15, 0.002}},
         .values = {.buffRate = 0.15, .odds = 0.15},
         .attack = lay(effectiveOpponents(), {DefendDown, 6, 0.15}),
         .buffs = effectiveOpponents()},
        {.id = "2_c",
         .buff = {{AttackDown, 6, 0.4}},
         .values = {.baseValue = 2.8, .grow = 0.015, .atkType = Physics, .barrier = true},
         .attack = hit(bandAhead()),
         .buffs = bandAhead()},
        {.id = "2_d",
         .buff = {{AttackDown, 6, 0.4}},
         .values = {.baseValue = 2, .grow = 0.02, .atkType = Physics, .barrier = true},
         .attack = hit(bandAhead()),
         .buffs = bandAhead()},

        {.id = "3_a",
         .kong = watching(),
         .buff = {{HpUp, 8, 0.2, 0.01}},
         .values = {.baseValue = 0.15, .atkType = Magic, .buffRate = 1},
         .buffs = allies()},
        {.id = "3_b",
         .buff = {{Silence, 2}},
         .values = {.baseValue = 2, .grow = 0.01, .atkType = Magic, .buffRate = 1, .odds = 0.2},
         .shot = effectOn(effectiveOpponents()),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "3_c",
         .buff = {{Silence, 8}},
         .values = {.baseValue = 2, .grow = 0.01, .buffRate = 1},
         .shot = effectAlongFullestRow,
         .attack = hit(inEffectRow, againstWei),
         .buffs = inEffectRow},
        {.id = "3_d",
         .buff = {{Silence, 8}},
         .shot = effectAlongFullestRow,
         .attack = hit(inEffectRow, growingAlongRow),
         .buffs = inEffectRow},

        {.id = "4_a", .kong = whenSummoned(), .shot = bulletAt(chosen()), .attack = destroySummon},
        {.id = "4_b", .buff = {{Burn, 3}}, .shot = screenEffect(), .attack = hit(opponents()), .buffs = opponents()},
        {.id = "4_c",
         .buff = {{Ignite, 6}},
         .shot = {remember(), screenEffect()},
         .attack = push([](Cast& cast, BaseSoldier* unit) { cast.triggerBuff(unit); }),
         .buffs = given()},
        {.id = "4_d",
         .buff = {{Burn, 5}},
         .shot = {remember(), screenEffect()},
         .attack = push(nullptr),
         .buffs = opponents()},

        {.id = "5_a", .kong = atStart(), .buff = {{Inspire, 10}}, .buffs = allies()},
        {.id = "5_b", .buff = {{AtkUp, 6}}, .attack = hit(rowAhead(4)), .buffs = self()},
        {.id = "5_c", .attack = edgeStrike()},
        {.id = "5_d", .buff = {{Inspire, 8}}, .attack = edgeStrike(), .buffs = allies()},

        {.id = "6_a", .kong = watching(), .buff = {{Dizzy, 3}}, .buffs = chosen()},
        {.id = "6_b", .attack = dashStrikes()},
        {.id = "6_c", .attack = jumpStrike(frailest(), directHit(picked(), ifCarries(Dizzy, 0.2)))},
        {.id = "6_d", .attack = vanishingStrikes()},

        {.id = "7_a", .kong = byTurns(), .attack = hit(rowAhead(7))},
        {.id = "7_b", .attack = jumpStrike(area(&SkillRangeFunc::getMaxHPOPPPerson), bloodDebt)},
        {.id = "7_c", .attack = hit(around(), ifCarries(Silence, 0.2))},
        {.id = "7_d", .attack = hit(around(), ifCarries(Silence, 0.4))},

        {.id = "8_a", .kong = byTurns(), .attack = hit(cellAfterCell())},
        {.id = "8_b", .buff = {{BleedOut, 4}}, .shot = effectOn(frailest()), .attack = wholeHit, .buffs = current()},
        {.id = "8_c",
         .buff = {{StirUp, 2}},
         .shot = bulletAt(frailest()),
         .attack = sureHit(current()),
         .buffs = current()},
        {.id = "8_d",
         .buff = {{StirUp, 2}},
         .shot = bulletAt(frailest()),
         .attack = sureHit(current()),
         .buffs = current()},

        {.id = "9_a", .kong = whenHurt(0.6), .buff = {{TwoDefendUp, 10}}, .buffs = wholeSide},
        {.id = "9_b", .buff = {{Hero9_b, 6}}, .buffs = mostWounded},
        {.id = "9_c", .buff = {{ResistDamage, 8}}, .buffs = raiseWard},
        {.id = "9_d", .buff = {{ResistDamage, 8}}, .buffs = raiseWardInShelter},

        {.id = "10_a", .kong = byTurns(), .attack = criticalHit(area(&SkillRangeFunc::getMinHPOPPPersonNearby))},
        {.id = "10_b",
         .buff = {{Fear, 3}},
         .shot = bulletAt(frailest()),
         .attack = criticalHit(current()),
         .buffs = current()},
        {.id = "10_c", .shot = bulletFromOwnEdge, .attack = execution(100)},
        {.id = "10_d", .shot = bulletFromOwnEdge, .attack = execution(300)},
    };
}

}  // namespace skills
