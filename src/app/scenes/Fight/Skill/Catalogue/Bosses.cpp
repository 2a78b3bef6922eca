// The bosses' skills, each with the cells that it warns of. BossSkillAi chooses among them.

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"

namespace skills {

namespace {

using enum BuffType;
using enum AtkType;
using Cells = std::vector<Cell>;

// ---- Warning marks

constexpr double warningTime = 1;

void showTintByArr(Cast& cast, const Cells& cells) {
    for (const Cell cell : cells) {
        // Shapes are laid out without regard to the edge; the part that falls outside the grid is
        // dropped here.
        if (!cell.onGrid()) continue;
        auto& mark = cast.owner.parent()->add<ComArmature>(ArmatureFile::common("extra"));
        mark.pos = FightData::getRealPos(cell);
        mark.z = groundZ;
        mark.playAnim("warning1", warningTime);
    }
}

// Both corners are included, row by row: {0, 0} to {3, 0} gives four cells. `first` must not lie
// beyond `last` in either direction, or the result is empty.
Cells block(Cell first, Cell last) {
    Cells cells;
    for (int y = first.y; y <= last.y; ++y)
        for (int x = first.x; x <= last.x; ++x) cells.push_back({x, y});
    return cells;
}

// For fixed cells of the grid, wherever the boss stands and faces. The step holds its own copy of
// them, as it outlives the call that builds the row.
Step warnAt(Cells cells) {
    return [cells](Cast& cast) { showTintByArr(cast, cells); };
}

// Counted from the boss's cell, the columns as he faces.
Step warnNear(Cells offsets) {
    return [offsets](Cast& cast) {
        const std::optional<Cell> own = cast.range.ownCell();
        if (!own) return;
        Cells cells;
        // Only the columns are mirrored. For a boss at {6, 2} whose `ahead()` is -1, the offset
        // {3, 0} becomes {3, 2}.
        for (const Cell offset : offsets) cells.push_back({own->x + offset.x * cast.range.ahead(), own->y + offset.y});
        showTintByArr(cast, cells);
    };
}

// ---- Strikes on cells that are drawn at the start

void drawEightCells(Cast& cast) {
    // Stores the very cells that it marks, so that `bombard` later strikes where the warning was.
    showTintByArr(cast, cast.memory.bossSkRandomArr = SkillRangeFunc::getRandomPos(8));
}

// Needs the cells that `drawEightCells` left at the start. Each gets an effect of its own, tied to
// its cell and not to a unit.
void bombard(Cast& cast) {
    for (const Cell cell : cast.memory.bossSkRandomArr)
        cast.effectAt(FightData::getRealPos(cell), Cast::Strikes::itsCell);
}

void drawBlock(Cast& cast) {
    constexpr int dodgingLesson = 6;
    // In this step of the tutorial the block is always around {2, 2}, so that the lesson plays out
    // the same way each time.
    const bool scripted = the<FightDirector>().getFightNewbieStep() == dodgingLesson;
    cast.memory.curVp = scripted ? Cell{2, 2} : SkillRangeFunc::getRandomPosInX(2, 5);
    showTintByArr(cast, cast.range.getNear3p3PosArr(cast.memory.curVp));
}

void effectOnBlock(Cast& cast) {
    // Set before the effect is made, because `inBlock` finds its victims by this cell when the
    // effect's events arrive. Without a drawn cell it is cleared, no effect appears and `inBlock`
    // answers nobody.
    cast.memory.skillEffectPos = cast.memory.curVp;
    if (cast.memory.curVp) cast.effectAt(FightData::getRealPos(*cast.memory.curVp));
}

Soldiers inBlock(Cast& cast) {
    return cast.memory.skillEffectPos ? cast.range.getNear3p3Arr(cast.memory.skillEffectPos) : Soldiers();
}

void drawRow(Cast& cast) {
    const int row = int(Cast::draw(1, Cell::rows));
    // The column only places the effect; `inDrawnRow` reads nothing but the row.
    cast.memory.curVp = Cell{5, row};
    showTintByArr(cast, block({1, row}, {7, row}));
}

void effectOnRow(Cast& cast) {
    // `effectAt` puts effects high above the field, so this one is lowered afterwards to the level
    // of the warning marks.
    if (cast.memory.curVp) cast.effectAt(FightData::getRealPos(*cast.memory.curVp)).z = groundZ;
}

Soldiers inDrawnRow(Cast& cast) {
    return cast.memory.curVp ? cast.range.getFrontNumLineArr(Cell::columns, cast.memory.curVp->y) : Soldiers();
}

// ---- The others

Step blow(int reach, double factor) {
    return [=](Cast& cast) {
        // Takes the factor straight from the caster's attack and leaves the skill's value rate
        // out: attack 1000 with factor 1.1 strikes for 1100.
        for (BaseSoldier* unit : rowAhead(reach)(cast)) cast.directHit(unit, cast.attack() * factor, 1);
    };
}

Targets cross(SkillRangeFunc::Arms arms) {
    return area(&SkillRangeFunc::get4DirectionsArr, arms);
}

Targets upTo(int count) {
    return area(&SkillRangeFunc::getRandomNumSoldier, count);
}

void shootAtFirstKept(Cast& cast) {
    // Goes by the units kept in the first phase, so the two shots of a cast share one choice.
    cast.bulletAt(kept().first(cast));
}

void shootAtLastKept(Cast& cast) {
    // If only one unit is kept, it is first and last at once and gets both bullets. If none is
    // left, nothing is fired.
    if (const Soldiers units = kept()(cast); !units.empty()) cast.bulletAt(units.back());
}

// Acts on the boss alone, so its row needs no warning, values or targets.
void rage(Cast& cast) {
    cast.stats.addAtk(0.1);
    cast.owner.recoverHp(cast.owner.hp * 0.1);
}

// It grows by a two-hundredth with each of the boss's levels.
SkillRow::Values strength(double value, AtkType type, std::optional<double> buffRate = {}) {
    return {.baseValue = value, .grow = value / 200, .atkType = type, .buffRate = buffRate};
}

// Hits those units, and may lay the buff on them.
SkillRow strike(SkillId id, Step warning, Targets struck, SkillRow::Values values, std::optional<SkillBuff> buff = {}) {
    // The buff uses the same targets as the hit, but they are looked up again when its event
    // comes. An area that is drawn at random must therefore not be passed here: such rows draw in
    // their start or shot step and strike what that step settled.
    return {.id = id,
            .buff = buff,
            .values = values,
            .start = std::move(warning),
            .attack = hit(struck),
            .buffs = buff ? struck : Targets()};
}

// The same, by the events of what the boss sends out.
SkillRow sending(Step shot, SkillRow row) {
    // Only the shot step is replaced. The row's attack and buff steps stay, and are run by the
    // events of the effect or bullet.
    row.shot = std::move(shot);
    return row;
}

}  // namespace

// Builds the rows 500 to 529. Warning and struck area are separate arguments with nothing to tie
// them together, so a change to one calls for a look at the other: 516 marks columns 4 to 7 of the
// middle row, while its victims come from `cellsAhead(4)`.
SkillRows bosses() {
    using enum SkillRangeFunc::Arms;
    // An empty step, for rows that mark no cells at their start.
    const Step unwarned;
    // The offset {0, 0} is the boss's own cell. The first shape is that cell and the three before
    // him, the second the nine cells around and including it.
    const Step warnAhead = warnNear(block({0, 0}, {3, 0})), warnAround = warnNear(block({-1, -1}, {1, 1}));
    const Step warnCross = warnNear({{0, 0}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}});
    // Seven cells: three in the boss's own row and two in each row beside it. The shape points the
    // way he faces, since the columns are mirrored with him.
    const Step warnWedge = warnNear({{0, 0}, {1, 0}, {2, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}});
    return {
        // b01
        {.id = "500",
         .values = {.atkType = Physics},
         .start = warnAhead,
         .attack = phases({blow(2, 1.1), blow(2, 1.5), blow(2, 2.5), blow(3, 2.5)})},
        {.id = "501",
         .buff = SkillBuff{Dizzy, 2},
         .values = strength(1.8, Physics, 0.4),
         .start = warnCross,
         .attack = phases({nothing(), hit(cross(near))}),
         .buffs = cross(near)},
        // b02, b03
        strike("506", warnAhead, rowAhead(2), strength(2.2, Physics, 0.5), {{BleedOut, 4}}),
        strike("507", warnCross, cross(far), strength(2, Physics)),
        // b04, b05
        strike("508", warnAround, around(), strength(1.8, Physics, 0.6), {{Cold, 4}}),
        sending(effectOn(area(&SkillRangeFunc::getNumOpp, 3)),
                strike("509", unwarned, current(), strength(1.8, Magic, 0.4), {{Frozen, 2}})),
        // b06, b07
        strike("510", warnWedge, area(&SkillRangeFunc::getFrontVShapeArr), strength(2.2, Physics)),
        sending(bulletAt(frailest()), strike("511", unwarned, current(), strength(3, Physics))),
        // b08, b09
        sending(phases({{keep(upTo(2)), shootAtFirstKept}, shootAtLastKept}),
                strike("518", unwarned, current(), strength(1.8, Physics, 0.5), {{DefendDown, 5, 0.25}})),
        {.id = "519", .attack = rage},
        // b10, b11
        strike("520", warnNear(block({1, 0}, {9, 0})), cellsAhead(9), strength(2, Magic, 0.6), {{Poison, 5}}),
        strike("521", warnAround, around(), strength(2.2, Physics, 0.4), {{StirUp, 1}}),
        // b12, b13
        strike("525", warnAhead, cellsAhead(3), strength(2.4, Physics, 0.5), {{Curse, 5}}),
        strike("526", warnAround, around(), strength(2.2, Magic, 0.5), {{Fear, 4}}),

        // The big ones have no normal attack: their weakest skill stands in for it.
        // s01
        sending(effectOn(upTo(3)), strike("502", unwarned, current(), strength(0.8, Magic))),
        strike("503", warnAt(block({5, 1}, {6, 3})), bandAhead(), strength(1.6, Physics, 0.3), {{Dizzy, 2}}),
        strike("504", warnAt(block({1, 2}, {7, 2})), rowAhead(), strength(2.2, Magic, 0.6), {{Burn, 4}}),
        sending(bombard, strike("505", drawEightCells, current(), strength(2.4, Magic, 0.6), {{Burn, 4}})),
        // s02
        strike("512", unwarned, bandAhead(), strength(0.8, Physics)),
        sending(effectOnBlock, strike("513", drawBlock, inBlock, strength(1.8, Physics))),
        sending(bombard, strike("514", drawEightCells, current(), strength(2.2, Physics))),
        // s03
        sending(effectOn(upTo(1)), strike("515", unwarned, current(), strength(1.3, Magic, 0.4), {{Cold, 3}})),
        strike("516", warnAt(block({4, 2}, {7, 2})), cellsAhead(4), strength(2.2, Magic, 0.4), {{Frozen, 2}}),
        sending(effectOnBlock, strike("517", drawBlock, inBlock, strength(2, Magic, 0.5), {{Mabi, 3}})),
        // s04
        strike("522", unwarned, bandAhead(), strength(0.8, Physics)),
        sending(effectOnRow, strike("523", drawRow, inDrawnRow, strength(2.4, Magic))),
        strike("524", unwarned, opponents(), strength(1.4, Magic)),
        // s06
        {.id = "527",
         .values = strength(1, Physics),
         .attack = {hit(area(&SkillRangeFunc::getRowOppArr, 6)), hit(area(&SkillRangeFunc::getRowOppArr, 7))}},
        strike("528", unwarned, opponents(), strength(1.5, Magic)),
        sending(effectOnBlock, strike("529", drawBlock, inBlock, strength(1.8, Magic, 0.4), {{StirUp, 1}})),
    };
}

}  // namespace skills
