// A leader's three skills: his form's, his god weapon's and the temple gods'. Leader/ says when the last two land.

#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"

namespace skills {

namespace {

using enum BuffType;

// Each call of the rule searches again, so a skill that must stay with the same units has to store
// them, as atChosen() does.
Targets someOpponents(int count) {
    return area(&SkillRangeFunc::getNumOpp, count);
}

// Obstacles are included whether or not opponents are left, unlike a plain search for the living.
Targets allWithObstacles() {
    return area(&SkillRangeFunc::getAllOPPLiveArr, SkillRangeFunc::Obstacles::always);
}

// ---- Forms. The one attack that he makes in it throws the skill.

SkillRow form(SkillId id, Targets targets, double baseValue) {
    // The change of shape starts with the cast, while the harm waits for the effects: one is put
    // on each target, and the hit goes to the unit whose effect has its event.
    return {.id = id,
            .values = {baseValue, 0.02},
            .start = [](Cast& cast) { cast.owner.shape.shapePassAnim(); },
            .shot = effectOn(std::move(targets)),
            .attack = hit(current())};
}

// ---- God weapons

constexpr int weaponReach = 8;
// Given as a share of 1, so 0.25 is one in four; atNearest() doubles it to 0.5.
constexpr double weaponBuffRate = 0.25;

// The targets are stored first and then read three times, by the animation, the hit and the buffs.
// Choosing anew for each could show the weapon flying at one unit and harm another, so keep() must
// stay the first step.
SkillRow atChosen(SkillId id, SkillBuff buff, Targets chosen = someOpponents(5)) {
    return {.id = id,
            .buff = buff,
            .values = {.baseValue = 1.1, .grow = 0.04, .buffRate = weaponBuffRate},
            .shot = {keep(std::move(chosen)), [](Cast& cast) { cast.owner.playShenSkillAnim(kept()(cast)); }},
            .attack = hit(kept()),
            .buffs = kept()};
}

// The animation gets an empty list since the blow follows the row and not certain units. The row
// is read when the hit and the buffs land, so whoever has stepped into it by then is struck.
SkillRow alongRow(SkillId id, SkillBuff buff) {
    return {.id = id,
            .buff = buff,
            .values = {.baseValue = 1.8, .grow = 0.07, .buffRate = weaponBuffRate},
            .shot = [](Cast& cast) { cast.owner.playShenSkillAnim({}); },
            .attack = hit(rowAhead(weaponReach)),
            .buffs = rowAhead(weaponReach)};
}

// Starts from atChosen() to inherit its storing of targets, then replaces the values as a whole. A
// field added to the values there doesn't carry over to here.
SkillRow atNearest(SkillId id, SkillBuff buff) {
    SkillRow row = atChosen(id, buff, area(&SkillRangeFunc::getRecentlyOPPPersonInYLine, weaponReach));
    row.values = {.baseValue = 2.88, .grow = 0.12, .buffRate = 2 * weaponBuffRate};
    return row;
}

// Differs from atNearest() in how the leader gets to the target: the sprint flag and the speed,
// from 800 to 1200 in the table.
SkillRow dash(SkillId id, SkillBuff buff, double speed) {
    SkillRow row = atNearest(id, buff);
    row.bSprint = true;
    row.speed = speed;
    return row;
}

// ---- Temple gods

void triggerTempleEffect(Cast& cast, BaseSoldier* unit) {
    // A row without an effect blesses nobody. The star is handed over with the base value and the
    // growth, so the strength of the blessing follows the god's star and not the skill's level.
    if (const std::optional<SkillBuff>& effect = cast.skill.effect)
        cast.lay(unit, {effect->buffId, effect->buffTime, effect->baseValue, effect->grow, cast.skill.star});
}

// The blessed are looked up when the step runs, at the start of the cast and before any blow.
Step templeEffect(Targets blessed) {
    return [blessed](Cast& cast) {
        for (BaseSoldier* unit : blessed(cast)) triggerTempleEffect(cast, unit);
    };
}

void cleanseAndBless(Cast& cast) {
    for (BaseSoldier* ally : allies()(cast)) {
        // A rate of 0.6 gives a bound of 60, which the draws 1 to 59 stay below. A row without a
        // rate gives 0, and nobody is cleansed. The blessing that follows doesn't depend on the
        // draw.
        if (double(Cast::draw(1, 100)) < cast.skill.buffRate.value_or(0) * 100) ally->buffList.removeBadBuff();
        triggerTempleEffect(cast, ally);
    }
}

// Reads the list that the cast itself keeps, so the result grows or changes with the cast and is
// no search of the field.
Soldiers passedOver(Cast& cast) {
    return cast.passed;
}

// Without a mark there is no place to strike, and the result is empty.
Soldiers markedColumns(Cast& cast) {
    return cast.memory.curVp ? cast.range.get23OppArrByVp(*cast.memory.curVp) : Soldiers();
}

// Filters a local copy, so the remembered choice stays whole. The test is needed because units may
// die between the choice and the blow.
Soldiers chosenThatLive(Cast& cast) {
    Soldiers units = cast.memory.curChosenUnAtkerArr.get();
    std::erase_if(units, [](const BaseSoldier* unit) { return unit->getBDead(); });
    return units;
}

// Carries two different buffs: the first goes to the struck opponents with the attack, the effect
// to the blessed allies at the start. The struck rule is used twice and so is copied, while the
// blessed one can be moved.
SkillRow god(SkillId id, Targets struck, SkillBuff buff, Targets blessed, SkillBuff effect) {
    return {.id = id,
            .buff = buff,
            .effect = effect,
            .values = {.baseValue = 1.5, .grow = 0.1, .buffRate = 0.3},
            .start = templeEffect(std::move(blessed)),
            .attack = hit(struck),
            .buffs = struck};
}

}  // namespace

// The helpers give the usual shapes, and a row is written out where none fits: 3008 has its own
// start and lays no buff on opponents, and 4001 has just values and an attack.
SkillRows leaders() {
    const Targets twoAllies = area(&SkillRangeFunc::getRadomNumAllies, 2);
    return {
        form("1001", someOpponents(3), 3),
        form("1005", someOpponents(5), 2.2),
        form("1006", allWithObstacles(), 2.2),
        form("1007", allWithObstacles(), 2.2),

        atChosen("2002", {Cold, 3}),
        alongRow("2003", {DefendDown, 4, 0.15}),
        atChosen("2006", {Menace, 3}, allWithObstacles()),
        alongRow("2007", {DefendDown, 4, 0.15}),
        atChosen("2009", {Dizzy, 1}),
        alongRow("2010", {HitRightDown, 4, 0.2}),
        atChosen("2011", {Burn, 3}),
        alongRow("2012", {Poison, 4}),
        dash("2013", {Dizzy, 1}, 800),
        atChosen("2014", {Dizzy, 1}),
        alongRow("2015", {Burn, 3}),
        atNearest("2016", {Dizzy, 2}),
        atChosen("2017", {Mabi, 2}),
        alongRow("2018", {MDefendDown, 4, 0.15}),
        atNearest("2019", {BleedOut, 4}),
        dash("2020", {StirUp, 1}, 1000),
        atChosen("2021", {Silence, 2}),
        alongRow("2022", {StirUp, 1}),
        atNearest("2023", {BleedOut, 4}),
        atChosen("2024", {TwoDefendDown, 4, 0.2}),
        alongRow("2025", {StirUp, 1}),
        atNearest("2026", {Frozen, 2}),
        atChosen("2027", {Burn, 4}),
        alongRow("2028", {Cold, 4}),
        dash("2029", {Dizzy, 2}, 1200),
        atNearest("2030", {Fear, 4}),

        god("3001", bandAhead(), {Mabi, 2}, self(), {CriticalUp, 8, 0.5, 0.1}),
        god("3002", passedOver, {HitRightDown, 4, 0.2}, twoAllies, {AtkCDSpeedUp, 8, 0.2, 0.03}),
        god("3003", around(), {Frozen, 2}, self(), {PhHurtDown, 8, 0.2, 0.03}),
        god("3004", passedOver, {Burn, 4}, self(), {AtkUp, 8, 0.2, 0.04}),
        god("3005", bandAhead(), {Flooding, 4}, self(), {MaHurtDown, 8, 0.2, 0.03}),
        god("3006", markedColumns, {Dizzy, 2}, twoAllies, {TwoDefendUp, 8, 0.25, 0.04}),
        god("3007", effectiveOpponents(), {Fear, 3}, allies(), {AtkUp, 6, 0.12, 0.02}),
        {.id = "3008",
         .effect = SkillBuff{Recover1, 5, 0.02, 0.005},
         .values = {.baseValue = 2.6, .grow = 0.1, .buffRate = 0.6},
         .start = cleanseAndBless,
         .attack = hit(chosenThatLive)},
        {.id = "4001", .values = {2, 0.1}, .attack = hit([](Cast& cast) { return cast.range.getFrontNumLineArr(6); })},
    };
}

}  // namespace skills
