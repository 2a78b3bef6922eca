/*
 * Builds the skill rows with ids 11_a to 20_d. A row is mostly data: an id, a condition under
 * `kong`, a buff, and the steps and target pickers for its shot, attack, buff and recover slots.
 * Slots are filled from the shared vocabulary or from the helpers ahead of the table, which get
 * the `Cast` when they run and take targets, strength and talents from it at that moment. State
 * that must outlast one call sits in a skill's memory, as the counters of `hitAndGrow` and `mend`
 * do, or in a shared object held by callbacks, as in `banish`.
 */
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace skills {

namespace {

using enum BuffType;
using Range = SkillRangeFunc;

// The amount comes from the caster's own magic defence, not his attack: a defence of 200 at a rate
// of 0.5 gives 100. The caster recovers that computed amount, whatever the prey really loses.
// Without a prey neither side changes.
void sapSturdiest(Cast& cast) {
    BaseSoldier* prey = cast.range.getMaxHPOPPPerson();
    if (!prey) return;
    const double amount = cast.stats.getRealMDefence() * cast.skill.valueRate;
    cast.showHit(*prey);
    prey->underBuffAtk(amount, &cast.owner);
    cast.owner.recoverHp(amount);
}

// The healing is a tenth of `cast.value()`, not of the damage the hit returns, so a value of 500
// gives back 50 for each unit struck, however much the hit took off.
void hitAndFeed(Cast& cast, BaseSoldier& unit) {
    cast.hit(&unit);
    cast.owner.recoverHp(0.1 * cast.value());
}

// The first call picks the row and puts the caster there; the second keeps that y and replaces x
// with the middle of the screen. The order matters, since `owner.pos.y` has to be the new row's by
// then.
void appearAmidFullestRow(Cast& cast) {
    appearAtFullestRow()(cast);
    cast.moveTo({designSize.width / 2, cast.owner.pos.y});
}

// The counter is compared before it is raised, so counting from zero the calls that see 0, 1 and 2
// add 0.03 each, 0.09 in total, and later ones just hit. The gain follows the hit that earned it.
void hitAndGrow(Cast& cast, BaseSoldier& unit) {
    cast.hit(&unit);
    if (cast.memory.triggerNum++ < 3) cast.stats.addAtk(0.03);
}

// A unit out of reach gets neither the hit nor the buff. The buff is set off here, unit by unit,
// so it stays tied to the reach test.
void cutInReach(Cast& cast, BaseSoldier& unit) {
    if (!cast.owner.inReach(unit)) return;
    cast.hit(&unit);
    cast.triggerBuff(&unit);
}

// The gift is run before the hit and once for each unit, with that unit handed over, so its effect
// can precede the damage.
void cleave(Cast& cast, BaseSoldier& unit) {
    cast.owner.getBaseGift().runBySkill("13_c", cast.skill, &unit);
    cast.hit(&unit);
}

// The timer is the field's, since a death or a won wave drops those of the two.
void showBleeding(Cast& cast, BaseSoldier& unit) {
    Node& clock = cast.owner.parent()->add<Node>();
    // The struck unit's real body gets the higher z of the two, 100010 against the caster's 10000.
    // Both are locked first and given back to `updateZorder` once the lock is off.
    for (const auto& [shown, z] : {std::pair{&unit.realBody(), 100010}, std::pair{&cast.owner, 10000}}) {
        shown->setZorderLock(true);
        shown->z = z;
        // Either unit may be gone after 1.5 seconds, so the callback holds a weak handle and does
        // nothing when it has expired.
        clock.after(1.5, [kept = ::Weak<BaseSoldier>(shown)] {
            if (!kept) return;
            kept->setZorderLock(false);
            kept->updateZorder();
        });
    }
    // The clock node removes itself after 2 seconds. That must stay longer than the 1.5 second
    // callbacks, which would otherwise go with the node and leave the z-order locked.
    clock.run(seq(delay(2), removeSelf()));
}

Soldiers physicalAllies(Cast& cast) {
    Soldiers allies = cast.range.getAllSelfLiveArr();
    std::erase_if(allies, [](BaseSoldier* ally) { return ally->getFightFactor().getAtkType() != AtkType::Physics; });
    return allies;
}

// The buff is added directly because the `buffs` slot of the rows using this step is already aimed
// at the opponents with Fear.
Step rouse(Targets roused) {
    return forEach(roused, [](Cast&, BaseSoldier& ally) { ally.addBuff({AtkUp, 6, 0.3}); });
}

// Ten phases, of which nine heal: the first also calls `breakOnHit` before its healing, the next
// eight are plain, and the last is replaced by the return to waiting for an attack. Changing the
// 10 changes the number of heals, always one less than the phases.
Step channelHealing() {
    std::vector<Step> pulses(10, heal(allies()));
    pulses.front() = {[](Cast& cast) { cast.breakOnHit(); }, heal(allies())};
    pulses.back() = [](Cast& cast) { cast.owner.waitForAttack(); };
    return phases(pulses);
}

// The damage of the whole volley is added up, scaled and split evenly: 1000 damage at a share of
// 0.6 among three living allies gives 200 each. Allies are fetched after the hit. With none alive
// the loop body never runs, so there is no division by zero.
Step hitAllAndShare(double share) {
    return [share](Cast& cast) {
        const double spoils = cast.hit(cast.range.getAllOPPLiveArr()) * share;
        const Soldiers allies = cast.range.getAllSelfLiveArr();
        for (BaseSoldier* ally : allies) ally->recoverHp(spoils / double(allies.size()));
    };
}

// The rows 16_c and 16_d differ just in id and targets. `adjustBuff` works on its own copy of the
// buff, so the 0.8 set for a caster with 16_c holds for this cast and leaves the row as it was.
SkillRow axes(SkillId id, Targets targets) {
    return {.id = id,
            .buff = {{RecoverDown, 8}},
            .shot = effectOn(targets),
            .attack = hit(current()),
            .buffs = current(),
            .adjustBuff = [](Cast& cast, SkillBuff buff) {
                if (cast.has("16_c")) buff.baseValue = 0.8;
                return buff;
            }};
}

// The wound is a share of the current hp, not of the full hp: at a rate of 0.1, a unit with 2000
// left loses 200, and a second wound would take a share of the remaining 1800. Bosses are passed
// over before anything is shown.
void woundUnlessBoss(Cast& cast, BaseSoldier& unit) {
    if (unit.getBBoss()) return;
    cast.showHit(unit);
    unit.underBuffAtk(unit.realBody().curHp * cast.skill.valueRate, &cast.owner);
}

// The odds lock is held for 11 seconds, one more than the summoned unit's 10, so it opens after
// that unit's time is up. If you change one duration, change the other. The callback refers to
// `cast.skills`, which has to live until then.
void callTheEightHundred(Cast& cast) {
    summon(cast.owner, {.kind = "m76", .defence = 0.7, .hp = cast.skill.valueRate, .seconds = 10});
    cast.owner.getBaseGift().runBySkill("18_d", cast.skill);
    cast.skills.setShaSkOddsLock(true);
    cast.skills.unlockAfter(11, [&own = cast.skills] { own.setShaSkOddsLock(false); });
}

// The counter lives in the ally's own skill memory, so each ally gains magic defence at most five
// times, 0.25 in total, however the healing reached it. Without 20_a the test stops early and the
// counter does not move.
void mend(Cast& cast, BaseSoldier& ally) {
    if (ally.getBDead()) return;
    cast.showHit(ally);
    ally.recoverHp(cast.value());
    if (cast.has("20_a") && ally.getBaseSkill().memory().rec20_bTime++ < 5) ally.getFightFactor().addMDefence(0.05);
}

Soldiers mostWoundedAllies(Cast& cast) {
    return cast.range.getMinHpNumAllies(cast.has("20_d") ? 3 : 1);
}

// The first of them to come back brings all into the caster's row.
void banish(Cast& cast) {
    // Shared by the callbacks of all the banished units. `first` holds those sent away, `rest`
    // those that stay but are still pulled into line afterwards.
    struct Away {
        KeptUnits first, rest;
        ::Weak<BaseSoldier> puller;
    };
    const Range::Banished lists = cast.range.getAllOPPAnotherDimension();
    // The callbacks run after this function has returned, so they share ownership of the lists
    // instead of referring to locals.
    const auto away = std::make_shared<Away>();
    away->first = lists.first;
    away->rest = lists.rest;
    away->puller = cast.owner;
    for (BaseSoldier* unit : lists.first)
        unit->anotherDimension({.armName = SpecialSkEffect::fileOf(cast.owner, cast.skill),
                                .playName = "skill" + std::to_string(cast.skill.skIdx) + "_1",
                                .atk = cast.value(),
                                .atker = cast.owner,
                                .fnc = [away] {
                                    // `exchange` empties the puller as it is read, so the first
                                    // callback does the pulling and the later ones find nothing to
                                    // do. The same test covers a caster who is gone by then.
                                    if (const ::Weak<BaseSoldier> puller = std::exchange(away->puller, {}))
                                        puller->getSkRangeFunc().setSolderInLine(away->first.get(), away->rest.get());
                                }});
}

}  // namespace

// Inside `phases` each entry is a phase of its own. Braces join several steps into one phase, and
// `nothing()` keeps a phase without work, so removing one shifts the steps after it.
SkillRows heroes11to20() {
    // Steps and pickers that appear more than once in the table are built here and copied into the
    // rows. They hold no target yet; that is looked up with the cast.
    const Step hitRow = hit(ownRow()), sweep = hit(cellsAhead(9));
    const Targets strongest = area(&Range::getMaxAttackPerson, Range::Among::opponents);
    const Targets ownFoe = area(&Range::getCanAttackSoldier);
    return {
        // Sima Yi
        {.id = "11_a", .kong = byTurns(), .buffs = acting(phases({sapSturdiest, nothing(), nothing()}))},
        {.id = "11_b", .shot = [](Cast& cast) { cast.bulletAhead(); }, .attack = forEach(current(), hitAndFeed)},
        {.id = "11_c",
         .buff = {{Curse, 5}},
         .attack = phases({vanish(), appearAmidFullestRow, hitRow, hide(), {show(), moveBack()}, hitRow}),
         .buffs = rowAhead()},
        {.id = "11_d",
         .buff = {{Curse, 6}},
         .attack = phases({vanish(), {appearAmidFullestRow, hitRow}, hitRow, hide(), {show(), moveBack()}}),
         .buffs = rowAhead()},

        // Sun Quan
        {.id = "12_a",
         .kong = whenOpponentCarries({Weak, StirUp}),
         .shot = effectOn(area(&Range::getMaxHPOPPPerson)),
         .attack = forEach(current(), hitAndGrow)},
        {.id = "12_b", .buff = {{Weak, 4}}, .attack = hit(rowAhead(4)), .buffs = rowAhead(4)},
        {.id = "12_c",
         .buff = {{StirUp, 2}},
         .attack = phases({vanish(), appearAtFullestRow(), hit(rowAhead()), nothing(), moveBack(), nothing()}),
         .buffs = rowAhead()},
        {.id = "12_d",
         .buff = {{StirUp, 2}},
         .attack =
             phases({vanish(), appearAtFullestRow(), sweep, sweep, sweep, sweep, sweep, hide(), {show(), moveBack()}}),
         .buffs = cellsAhead(9)},

        // Guan Yu
        {.id = "13_a",
         .kong = whenOpponentCarries({Fear, Dizzy}),
         .buff = {{Menace, 4}},
         .shot = effectOn(chosen()),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "13_b", .buff = {{BleedOut, 4}}, .attack = forEach(ownFoe, cutInReach), .buffs = given()},
        {.id = "13_c",
         .buff = {{Menace, 4}},
         .shot = effectOn(strongest),
         .attack = forEach(current(), cleave),
         .buffs = opponents()},
        {.id = "13_d",
         .buff = {{Menace, 5}},
         .shot = effectOn(strongest),
         .attack = {forEach(current(), cleave), lay(current(), {BleedOut, 5}), forEach(current(), showBleeding)},
         .buffs = opponents()},

        // Zhang Fei
        {.id = "14_a",
         .kong = whenOpponentCarries({BleedOut, Menace}),
         .shot = effectOn(chosen()),
         .attack = hit(current())},
        {.id = "14_b", .buff = {{StirUp, 2}}, .attack = hit(ownFoe), .buffs = ownFoe},
        {.id = "14_c", .buff = {{Fear, 4}}, .attack = {hit(opponents()), rouse(physicalAllies)}, .buffs = opponents()},
        {.id = "14_d",
         .buff = {{Fear, 5}},
         .attack = phases({vanish(),
                           {moveTo(designSize.center()), show()},
                           nothing(),
                           {hit(opponents()), rouse(allies())},
                           {show(), moveBack()},
                           nothing()}),
         .buffs = opponents()},

        // Xiahou Dun
        {.id = "15_a", .kong = watching(), .recover = channelHealing()},
        {.id = "15_b", .shot = effectOn(area(&Range::getLineFarestSoldier)), .attack = hit(current())},
        {.id = "15_c", .shot = screenEffect(), .attack = hitAllAndShare(0.6)},
        {.id = "15_d", .shot = screenEffect(), .attack = hitAllAndShare(0.9)},

        // Dian Wei
        {.id = "16_a",
         .kong = whenOpponentCarries({Burn}),
         .shot = {effectOn(chosen()), lift(chosen(), Burn)},
         .attack = hit(current())},
        {.id = "16_b",
         .buff = {{Taunt, 4}},
         .shot = effectOn(area(&Range::getRandomNumSoldier, 2)),
         .attack = hit(current()),
         .buffs = current()},
        axes("16_c", area(&Range::getRandomNumSoldier, 3)),
        axes("16_d", opponents()),

        // Xu Chu. His `Kong` is no cast: `KongSkillCheck` revives him.
        {.id = "17_a"},
        {.id = "17_b", .attack = drain(bandAhead(), 0.2)},
        {.id = "17_c", .buff = {{XuChu, 10}}, .buffs = area(&Range::getMinHpNumAllies, 3)},
        {.id = "17_d", .buff = {{XuChu, 10}}, .buffs = allies()},

        // Zhang Liao
        {.id = "18_a", .kong = atStart(), .attack = forEach(opponents(), woundUnlessBoss)},
        {.id = "18_b", .buff = {{Inspire, 5}}, .attack = {layOwnBuff(), callTheEightHundred}, .buffs = allies()},
        {.id = "18_c",
         .buff = {{Fear, 4}},
         .shot = effectOn(area(&Range::getMinHpNumOpp, 2)),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "18_d",
         .buff = {{Fear, 5}},
         .shot = effectOn(area(&Range::getMinHpNumOpp, 4)),
         .attack = hit(current()),
         .buffs = current()},

        // Sun Shangxiang
        {.id = "19_a",
         .kong = whenOpponentCarries({Poison, StirUp}),
         .shot = effectOn(chosen()),
         .attack = hit(current())},
        {.id = "19_b", .buff = {{Poison, 5}}, .attack = hit(rowAhead(4)), .buffs = rowAhead(4)},
        {.id = "19_c", .buff = {{Poison, 6}}, .shot = effectAhead(), .attack = hit(bandAhead()), .buffs = bandAhead()},
        {.id = "19_d", .buff = {{Burn, 5}}, .shot = screenEffect(), .attack = hit(opponents()), .buffs = opponents()},

        // Xiao Qiao
        {.id = "20_a", .kong = watching(), .recover = forEach(chosen(), mend)},
        {.id = "20_b", .recover = forEach(mostWoundedAllies, mend)},
        {.id = "20_c", .shot = phases({banish, nothing()})},
        {.id = "20_d", .shot = phases({banish, nothing()})},
    };
}

}  // namespace skills
