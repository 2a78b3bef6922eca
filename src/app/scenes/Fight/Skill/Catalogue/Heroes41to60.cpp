/*
 * Defines the skills of heroes 41 to 60 as rows, returned by heroes41to60(), with the steps that
 * the shared vocabulary doesn't offer written out above it. In a row made with phases(), each
 * animation event runs the next step, so the order and number of steps must fit the animation.
 * Steps that span several events keep their state in cast.memory or in the picked unit, and must
 * fill it before a later event reads it. Where a hit takes an extra, 0 means the plain strength, 1
 * twice that, and a negative number less.
 */
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace skills {

namespace {

using enum BuffType;
using Range = SkillRangeFunc;

// The draw runs from 1 to 100 and must be below 40, so 39 of the 100 values stun.
void mayStun(Cast& cast, BaseSoldier& unit) {
    if (Cast::draw(1, 100) < 40) cast.lay(&unit, {Dizzy, 3});
}

constexpr double fullSong = 5;  // seconds

// As hard as its song was long; unsung, at its full strength.
SkillRow lament(SkillId id) {
    // A song of 2.5 seconds gives 2.5 / 5 - 1 = -0.5, half the strength; a full one gives 0.
    // Without a song time the full length stands in, which gives 0 as well.
    const auto strike = [](Cast& cast, BaseSoldier& unit) {
        cast.hit(&unit, cast.owner.song.getSingTime().value_or(fullSong) / fullSong - 1);
        // Runs after the hit and once per unit struck, with that unit passed along.
        cast.owner.getBaseGift().runBySkill("42_d", cast.skill, &unit);
    };
    return {.id = id, .shot = effectAhead(0), .attack = forEach(rowAhead(8), strike)};
}

// Until it dies, no other is called.
void landBehindTheEnemy(Cast& cast) {
    const std::optional<Cell> own = cast.range.ownCell();
    // Set before the summoning and before the check of the cell, so the lock holds even when the
    // raider is left where summon() put it.
    cast.skills.setShaSkOddsLock(true);
    BaseSoldier& raider = summon(cast.owner, {.kind = "m43", .hp = cast.skill.valueRate, .seconds = 600});
    if (!own) return;
    // Whatever the raider began on arrival was meant for its first place, so it is broken off
    // before the move.
    raider.interrupt();
    raider.pos = FightData::getRealPos({cast.farColumn(), own->y});
    // It stands at the far end and has to face back, hence the mirror image of the caster.
    raider.armature->scaleX = -cast.owner.armature->scaleX;
}

SkillRow raid(SkillId id) {
    return {.id = id,
            .buff = {{Flooding, 6}},
            .shot = effectOn(area(&Range::getMinDefendSoldier)),
            .attack = hit(current()),
            .buffs = current()};
}

// Doubling applies to the bound of the draw: 15 percent succeeds on 1 to 14, and with the talent
// 46_d on 1 to 29. The draw is made for each unit separately.
Step hitPastDefence(int percent) {
    return forEach(current(), [percent](Cast& cast, BaseSoldier& unit) {
        unit.getFightFactor().setBDefIgnored(Cast::draw(1, 100) < percent * (cast.has("46_d") ? 2 : 1));
        cast.hit(&unit);
        // The mark lies on the unit struck and not on this blow, so it must be cleared at once, or
        // later blows from anyone would pass its defence too.
        unit.getFightFactor().setBDefIgnored(false);
    });
}

// The caster was hidden by the event before, so he is shown again even if the row holds no
// opponent. The choice is recorded for the blow in the next event.
void appearBehindFarthest(Cast& cast) {
    BaseSoldier* farthest = cast.range.getLineFarestSoldier();
    cast.skills.setCurChosenUnAtker(farthest);
    if (farthest) {
        const int column = farthest->cell()->x;
        cast.moveTo(farthest->pos);
        // First onto the target's place, then 120 further on, past its back. In the first or last
        // column there is no cell behind it, so he stays on its place.
        if (column != 1 && column != Cell::columns) cast.moveTo(cast.pointAhead(120));
    }
    cast.show();
}

// An extra of 1 doubles the blow against units whose attack is magic; others take the plain one.
double againstMages(Cast&, BaseSoldier& unit) {
    return unit.getFightFactor().getAtkType() == AtkType::Magic ? 1 : 0;
}

// Each swing has its chance in percent, and the n-th is n times as hard as the first.
Step wildSwings(const std::vector<double>& chances) {
    // The size of the list before each insertion serves as the extra. The chances 100, 50 and 25
    // thus go with extras 0, 1 and 2, that is one, two and three times the strength.
    std::vector<Step> swings;
    for (const double chance : chances)
        swings.push_back(forEach(cellsAhead(4), [chance, extra = double(swings.size())](Cast& cast, BaseSoldier& unit) {
            // The chance is temporary, so it is set again before each unit's hit; setting it once
            // per swing could leave the later units without it.
            cast.stats.setTempFinalHitRight(chance);
            cast.owner.getBaseGift().runBySkill("47_d", cast.skill);
            cast.hit(&unit, extra);
        }));
    return phases(swings);
}

// Braces inside phases() join several steps into one event, so this takes five events. He vanishes
// and moves while unseen, and is hidden again after the blow until the event that brings him back.
Step runDown() {
    const Targets prey = area(&Range::getOPPMinCurHpSolder);
    return phases(
        {{vanish(), pick(prey), moveOnto(picked())}, show(), hit(prey), hide(), {show(), moveBack(), faceAsBefore()}});
}

// Only the hit points are given, and the rest is left to the defaults of summon(). 49_a runs it
// twice, 0.2 seconds apart.
void callDouble(Cast& cast) {
    summon(cast.owner, {.hp = cast.skill.valueRate});
}

Soldiers ofTheThreeKingdoms(Cast& cast) {
    Soldiers units = cast.range.getAllOPPLiveArr();
    std::erase_if(units, [](BaseSoldier* unit) {
        const CountryType country = unit->getFightFactor().getCountryType();
        return country != CountryType::Wei && country != CountryType::Shu && country != CountryType::Wu;
    });
    return units;
}

// They land in the caster's row, from its far end inwards. An effect's end shows its unit again, whatever became of the
// events between.
Step spiritAway(int fewest, int most) {
    // Landings are stored from the last place to the first because carryOff() takes them from the
    // back: three units store places 2, 1, 0 and use 0, 1, 2. There are as many landings as units
    // found, even if fewer than wanted. A caster without a cell falls back on row 2.
    return [=](Cast& cast) {
        const Soldiers taken = cast.range.getNumOpp(fewest == most ? most : int(Cast::draw(fewest, most)));
        // Counts and landings left from an earlier cast would make its units start at the wrong
        // event, so both are emptied first.
        cast.memory.time59.clear();
        cast.memory.skPos59Arr.clear();
        for (int place = int(taken.size()); place-- > 0;)
            cast.memory.skPos59Arr.push_back({cast.farColumn(place), cast.range.ownCell().value_or(Cell{1, 2}).y});
        // The effect may outlast the unit's body, hence the weak reference and the test inside.
        for (BaseSoldier* unit : taken)
            cast.effectOn(unit, [body = ::Weak<BaseSoldier>(unit->realBody())] {
                if (body) body->armature->visible = true;
            });
    };
}

// The first event takes it away, the second shows it, and the others are blows.
void carryOff(Cast& cast, BaseSoldier& unit) {
    // A unit already dead takes no landing, so the next one gets it instead.
    if (unit.getBDead()) return;
    // A unit not met before starts from 0, so its first event counts as 1. Each unit has its own
    // count, as the events of several effects may interleave.
    const int event = ++cast.memory.time59[&unit];
    unit.realBody().armature->visible = event > 1;
    if (event > 2) cast.hit(&unit);
    std::vector<Cell>& landings = cast.memory.skPos59Arr;
    // Past this point comes the first event only: the unit is moved while hidden and its action
    // broken off. The second event has nothing left to do after showing it.
    if (event > 1 || landings.empty()) return;
    Range::setDemensionPos(unit, FightData::getRealPos(landings.back()));
    landings.pop_back();
    unit.interrupt();
}

// Obstacles count as targets here, but other rows are not searched.
BaseSoldier* foeInRow(Cast& cast) {
    return cast.owner.getAttackTarget(BaseSoldier::Targets::orObstacles, BaseSoldier::Reach::ownRow);
}

Step demonsLeap(double extra) {
    const auto pierce = [](Cast& cast, BaseSoldier&) { cast.owner.getBaseGift().runBySkill("60_c", cast.skill); };
    const Step blow{hit(picked(), ifCarries(StirUp, extra)), forEach(picked(), pierce)};
    return phases({{remember(), pick(area(&Range::getNumOpp, 1))}, moveOnto(picked()), nothing(), blow, moveBack()});
}

}  // namespace

SkillRows heroes41to60() {
    const Step onChosen = effectOn(chosen());
    // Named because two rows use each; the search itself happens during the cast.
    const Targets sturdiest = area(&Range::getMaxHPOPPPerson), bestArmoured = area(&Range::getMaxDefendSoldier);
    return {
        // Huang Gai
        {.id = "41_a",
         .kong = watchingFor({Poison, BleedOut, Burn}),
         .buff = {{Burn, 4}},
         .attack = hit(around()),
         .buffs = around()},
        {.id = "41_b",
         .buff = {{Ignite, 5}},
         .shot = effectOn(area(&Range::getNumOpp, 2)),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "41_c", .buff = {{DianWei, 8}}, .attack = hit(ownRow()), .buffs = self()},
        {.id = "41_d",
         .buff = {{DianWei, 10}},
         .shot = {screenEffect(), forEach(effectiveOpponents(), mayStun)},
         .attack = hit(opponents()),
         .buffs = self()},

        // Cai Wenji
        {.id = "42_a", .kong = byTurns(), .buff = {{AtkUp, 8}}, .shot = {anyCrystal(), layOwnBuff()}, .buffs = self()},
        {.id = "42_b",
         .buff = {{Silence, 3}},
         .shot = bulletAt(bestArmoured),
         .attack = {hit(current()), layOwnBuff()},
         .buffs = current()},
        lament("42_c"),
        lament("42_d"),

        // Lu Meng
        {.id = "43_a", .kong = whenSummoned(), .shot = onChosen, .attack = hit(current())},
        {.id = "43_b", .shot = landBehindTheEnemy},
        raid("43_c"),
        raid("43_d"),

        // Meng Huo
        {.id = "45_a", .kong = watching(), .buff = {{Recover1, 6}}, .buffs = chosen()},
        {.id = "45_b", .buff = {{MaHurtReduce, 8}}, .buffs = area(&Range::getRandomNumAllies, 1)},
        {.id = "45_c", .buff = {{Hero45_c, 10}}, .buffs = area(&Range::getRandomNumAllies, 3)},
        {.id = "45_d", .buff = {{Hero45_c, 10}}, .buffs = allies()},

        // Zhu Rong
        {.id = "46_a",
         .kong = whenOpponentCarries({Burn, Ignite}),
         .shot = bulletAt(chosen()),
         .attack = hitPastDefence(15)},
        {.id = "46_b", .shot = bulletAt(area(&Range::getRandomNumSoldier, 1)), .attack = hitPastDefence(20)},
        {.id = "46_c", .shot = effectOn(sturdiest), .attack = hitPastDefence(30)},
        {.id = "46_d", .shot = effectOn(sturdiest), .attack = hitPastDefence(40)},

        // Yan Liang
        {.id = "47_a", .kong = atStart(), .attack = phases({hide(), appearBehindFarthest, hit(chosen())})},
        {.id = "47_b", .attack = hit(cellsAhead(4), againstMages)},
        {.id = "47_c", .attack = wildSwings({100, 50, 25})},
        {.id = "47_d", .attack = wildSwings({100, 75, 50, 25, 20})},

        // Wen Chou
        {.id = "48_a", .kong = whenOpponentCarries({BleedOut}), .shot = onChosen, .attack = hit(current())},
        {.id = "48_b",
         .buff = {{BleedOut, 4}},
         .shot = effectOn(area(&Range::getLineFarestSoldier)),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "48_c", .attack = runDown()},
        {.id = "48_d", .attack = runDown()},

        // Hua Xiong. The buffs of his super skills keep the account of who has hurt him, and settle it.
        {.id = "49_a", .kong = whenHurt(), .shot = {later(0.05, callDouble), later(0.25, callDouble)}},
        {.id = "49_b", .attack = hit(cellsAhead(5))},
        {.id = "49_c", .buff = {{Hero49_c, 6}}, .buffs = self()},
        {.id = "49_d", .buff = {{Hero49_d, 6}}, .buffs = self()},

        // Zuo Ci
        {.id = "59_a",
         .kong = byTurns(),
         .buff = {{Curse, 3}},
         .shot = effectOn(ofTheThreeKingdoms),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "59_b",
         .buff = {{Petrifaction, 2}},
         .shot = effectOn(bestArmoured),
         .attack = hit(current()),
         .buffs = current()},
        {.id = "59_c",
         .buff = {{Dizzy, 2}},
         .shot = spiritAway(3, 3),
         .attack = forEach(current(), carryOff),
         .buffs = current()},
        {.id = "59_d",
         .buff = {{Dizzy, 3}},
         .shot = spiritAway(3, 5),
         .attack = forEach(current(), carryOff),
         .buffs = current()},

        // Lu Lingqi
        {.id = "60_a", .kong = byTurns(), .buff = {{StirUp, 2}}, .attack = hit(rowAhead(9)), .buffs = rowAhead(9)},
        {.id = "60_b", .shot = criticalHit(foeInRow)},
        {.id = "60_c", .attack = demonsLeap(0.25)},
        {.id = "60_d", .attack = demonsLeap(0.55)},
    };
}

}  // namespace skills
