/*
 * Builds the skill rows with ids 21_a to 30_d from the shared vocabulary and a set of local
 * helpers. Two of these, `tide` and `longShot`, return whole rows for skills that share a shape;
 * the others are steps, pickers and bonus functions placed in single slots. They look up units
 * when the cast runs, so each sees the field as it is then. The pair `markFarthestColumn` and
 * `markedColumn` passes a column through `cast.memory`, which needs the shot to come before the
 * attack and the buffs.
 */
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace skills {

namespace {

using enum BuffType;
using Range = SkillRangeFunc;

void finishOff(Cast& cast, BaseSoldier& unit) {
    unit.realBody().getHpPer() < 0.3 ? cast.directHit(&unit, cast.value() * 1.2, 1) : cast.hit(&unit);
}

// The hit always lands; the draw decides just the healing, which goes ahead for draws 1 to 499.
// Damage of 800 gives 600 to share, so four allies get 150 each. A share of 1 or less is dropped.
void hitAndMayShare(Cast& cast) {
    const double spoils = cast.hit(rowAhead(3)(cast)) * 0.75;
    if (Cast::draw(1, 1000) >= 500) return;
    const Soldiers allies = cast.range.getAllSelfLiveArr();
    for (BaseSoldier* ally : allies)
        if (const double share = spoils / double(allies.size()); share > 1) ally->recoverHp(share);
}

// It heals by a share of the hardest of its hits.
SkillRow tide(SkillId id, double share) {
    // Units are hit one by one because the largest single result is needed, where a hit on the
    // whole list would give a sum. Hits of 100, 300 and 200 at a share of 0.8 heal the weakest
    // ally by 240.
    const Step flood = [share](Cast& cast) {
        double hardest = 0;
        for (BaseSoldier* unit : bandAhead()(cast)) hardest = std::max(hardest, cast.hit(unit));
        if (BaseSoldier* ally = cast.range.getSelfMinHpSolder()) ally->recoverHp(hardest * share);
    };
    return {.id = id, .buff = {{Cold, 6}}, .shot = effectAhead(), .attack = flood, .buffs = bandAhead()};
}

// The rank counts from 0, and the two strongest are looked up again for each shot. With a single
// opponent the rank 1 has no entry, so the second phase fires nothing.
Step shootByAttack(size_t rank) {
    return [rank](Cast& cast) {
        const Soldiers strongest = cast.range.getMaxAttackOppArr(2);
        if (rank < strongest.size()) cast.bulletAt(strongest[rank]);
    };
}

// It shows on the row of the lowest defence, though it strikes the lowest magic defence.
SkillRow longShot(SkillId id) {
    const Targets prey = area(&Range::getMinMDefendSoldier);
    // Only the height comes from the unit; x is the middle of the screen, so the effect spans the
    // row instead of sitting on the unit.
    const auto acrossItsRow = [](Cast& cast, BaseSoldier& unit) { cast.effectAt({designSize.width / 2, unit.pos.y}); };
    return {.id = id,
            .buff = {{MDefendDown, 8}},
            .shot = forEach(area(&Range::getMinDefendSoldier), acrossItsRow),
            .attack = hit(prey),
            .buffs = prey};
}

// The row 24_a may run this a second time through the talent 24_c, so it must not assume that it
// is the first decoy. The gift goes on the new decoy, not on the caster.
void callDecoy(Cast& cast) {
    BaseSoldier& decoy = summon(cast.owner, {.defence = 0.7, .hp = cast.skill.valueRate});
    if (cast.has("24_d")) decoy.getBaseGift().addGiftByTeam("24_d");
}

// Heals exactly the gap up to the full hp: with 5000 in all and 1800 left, that is 3200. The buff
// is triggered after the healing.
void restore(Cast& cast, BaseSoldier& ally) {
    cast.showHit(ally);
    ally.recoverHp(ally.getFightFactor().getRealHp() - ally.curHp);
    cast.triggerBuff();
}

double againstMen(Cast&, BaseSoldier& unit) {
    return unit.getFightFactor().getSexType() == SexType::Male ? 0.2 : 0;
}

// Into the cells around the caster, of which it leaves out the first `skipped` until the others are taken.
Step dragIn(int count, size_t skipped) {
    // Returns a step that moves up to `count` opponents and then hits them. With `skipped` at 1
    // and eight cells, five units take the cells 1 to 5, and cell 0 stays free.
    return [=](Cast& cast) {
        const std::vector<Cell> cells = cast.range.getNear3p3PosArr();
        const Soldiers dragged = cast.range.getNumOpp(count);
        // The modulo wraps when there are more units than cells, so some then share a cell. With
        // no cells the loop is skipped, which also keeps the modulo from dividing by zero.
        for (size_t i = 0; i < dragged.size() && !cells.empty(); ++i)
            dragged[i]->forceMoveBySkill(FightData::getRealPos(cells[(i + skipped) % cells.size()]), pushSpeed);
        // Stands outside the loop, so the dragged units are hit even when there was no cell to
        // move them to.
        cast.hit(dragged);
    };
}

// The unit is ignored: `forEach` calls this once for each chosen unit, and each call raises the
// caster's attack.
void gainAttack(Cast& cast, BaseSoldier&) {
    cast.stats.addAtk(cast.skill.valueRate);
}

// An empty result overwrites the mark of an earlier cast, so a stale column is not struck again.
// Of the stored cell just the column counts; the effect is set on row 2 of it.
void markFarthestColumn(Cast& cast) {
    const BaseSoldier* farthest = cast.range.getLineFarestSoldier();
    cast.memory.curVp = farthest ? farthest->cell() : std::nullopt;
    if (cast.memory.curVp) cast.effectAt(FightData::getRealPos({cast.memory.curVp->x, 2}));
}

// `getRowOppArr` is given the x of the cell, so the units returned are those of a column. Without
// a mark there are none.
Soldiers markedColumn(Cast& cast) {
    return cast.memory.curVp ? cast.range.getRowOppArr(cast.memory.curVp->x) : Soldiers();
}

// Burn is laid here by hand, right after each hit, since the row's own buff slot carries Ignite.
// The row 30_d runs this in four phases, so a unit that stays in the row is hit and set burning
// four times.
Step scorchRow(double seconds) {
    return forEach(rowAhead(), [seconds](Cast& cast, BaseSoldier& unit) {
        cast.hit(&unit);
        cast.lay(&unit, {Burn, seconds});
    });
}

}  // namespace

SkillRows heroes21to30() {
    // `takeAim` is a step of the attack because the `buffs` slot of its rows already puts Frozen
    // on the opponents, while this buff goes to the caster.
    const Step takeAim = lay(self(), {HitRightUp, 3, 0.5}), scorch = scorchRow(8);
    const Targets bestArmoured = area(&Range::getMaxDefendSoldier);
    return {
        // Guan Ping
        {.id = "21_a",
         .kong = whenHurt(),
         .buff = {{Suck, 8}},
         .buffs = acting(crystal(enumCrystalType::colorful), allies())},
        {.id = "21_b", .shot = bulletAt(area(&Range::getMaxHPOPPPerson)), .attack = sureHit(current())},
        {.id = "21_c", .shot = effectOn(frailest()), .attack = forEach(current(), finishOff)},
        {.id = "21_d", .shot = effectOn(area(&Range::getMinHpNumOpp, 3)), .attack = forEach(current(), finishOff)},

        // Da Qiao
        {.id = "22_a", .kong = watching(), .buff = {{RecoverRepeat, 8}}, .buffs = chosen()},
        {.id = "22_b", .attack = hitAndMayShare},
        tide("22_c", 0.8),
        tide("22_d", 1.2),

        // Taishi Ci
        {.id = "23_a",
         .kong = whenOpponentCarries({HitRightDown, Cold}),
         .shot = bulletAt(chosen()),
         .attack = hit(current())},
        {.id = "23_b",
         .buff = {{HitRightDown, 5}},
         .shot = phases({shootByAttack(0), shootByAttack(1)}),
         .attack = hit(current()),
         .buffs = current()},
        longShot("23_c"),
        longShot("23_d"),

        // Lu Xun
        {.id = "24_a", .kong = atStart(), .shot = {callDecoy, withTalent("24_c", below(50, 1000, callDecoy))}},
        {.id = "24_b",
         .buff = {{Inflammable, 8}},
         .attack = jumpStrike(bestArmoured, hit(picked())),
         .buffs = picked()},
        {.id = "24_c", .shot = effectOn(bestArmoured), .attack = hit(current(), ifCarries(DefendUp, 0.4))},
        {.id = "24_d", .shot = effectOn(bestArmoured), .attack = hit(current(), ifCarries(DefendUp, 0.6))},

        // Guo Jia
        {.id = "25_a", .kong = whenHurt(), .buffs = acting([](Cast& cast) {
                                               // The rate is added again each time the condition
                                               // fires, so the gain builds up over the fight. No
                                               // unit is targeted; the `buffs` slot just carries
                                               // the step.
                                               cast.stats.addHitVoid(cast.skill.valueRate);
                                           })},
        {.id = "25_b",
         .buff = {{Cold, 5}},
         .shot = bulletAt(area(&Range::getMinMDefendSoldier)),
         .attack = {hit(current()), layOwnBuff()},
         .buffs = current()},
        {.id = "25_c",
         .buff = {{Frozen, 3}},
         .shot = effectAhead(),
         .attack = {hit(bandAhead()), takeAim},
         .buffs = bandAhead()},
        {.id = "25_d",
         .buff = {{Frozen, 3}},
         .shot = effectOn(opponents()),
         .attack = {hit(current()), takeAim},
         .buffs = current()},

        // Zhen Ji
        {.id = "26_a",
         .kong = watching(),
         .buff = {{DefendUp, 10}},
         .shot = forEach(chosen(), restore),
         .buffs = chosen()},
        {.id = "26_b", .attack = jumpStrike(area(&Range::getRandomNumSoldier, 1), hit(picked()))},
        {.id = "26_c", .shot = {effectOn(opponents()), below(35, 100, anyCrystal())}, .attack = hit(current())},
        {.id = "26_d",
         .shot = {effectOn(opponents()), below(65, 100, crystal(enumCrystalType::colorful))},
         .attack = hit(current())},

        // Diao Chan
        {.id = "27_a", .kong = whenOpponentCarries({Dizzy}), .shot = {anyCrystal(), lift(chosen(), Dizzy)}},
        {.id = "27_b", .buff = {{Dizzy, 2}}, .attack = hit(rowAhead(5)), .buffs = rowAhead(5)},
        {.id = "27_c",
         .buff = {{Petrifaction, 3}},
         .shot = effectOn(effectiveOpponents()),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "27_d",
         .buff = {{Petrifaction, 3}},
         .shot = effectOn(effectiveOpponents()),
         .attack = hit(current(), againstMen),
         .buffs = current()},

        // Dong Zhuo
        {.id = "28_a", .kong = watching(), .buff = {{Hero28_a, 10}}, .shot = bulletAt(chosen()), .buffs = chosen()},
        {.id = "28_b", .buff = {{Hero28_b, 2}}, .buffs = self()},
        {.id = "28_c", .attack = dragIn(3, 0)},
        {.id = "28_d", .attack = dragIn(5, 1)},

        // Zhang Jiao
        {.id = "29_a",
         .kong = whenOpponentCarries({Mabi}),
         .attack = {lift(chosen(), Mabi), forEach(chosen(), gainAttack)}},
        {.id = "29_b", .buff = {{Mabi, 4}}, .attack = hit(rowAhead(5)), .buffs = rowAhead(3)},
        {.id = "29_c",
         .buff = {{Thunder, 4}},
         .shot = screenEffect(),
         .attack = hit(opponents()),
         .buffs = opponents()},
        {.id = "29_d",
         .buff = {{Thunder, 4}},
         .shot = screenEffect(),
         .attack = drain(opponents(), 0.25),
         .buffs = opponents()},

        // Yuan Shao
        {.id = "30_a", .kong = whenAllyGets({Burn, Ignite}), .shot = effectOn(chosen()), .attack = hit(current())},
        {.id = "30_b",
         .buff = {{Inflammable, 8}},
         .shot = markFarthestColumn,
         .attack = hit(markedColumn),
         .buffs = markedColumn},
        {.id = "30_c",
         .buff = {{Ignite, 6}},
         .attack = phases({vanish(), appearAtFullestRow(), scorchRow(6), nothing(), moveBack()}),
         .buffs = rowAhead()},
        {.id = "30_d",
         .buff = {{Ignite, 8}},
         .attack = phases({vanish(), appearAtFullestRow(), scorch, scorch, scorch, scorch, moveBack()}),
         .buffs = rowAhead()},
    };
}

}  // namespace skills
