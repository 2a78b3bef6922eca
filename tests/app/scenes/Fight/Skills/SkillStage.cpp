/*
 * Runs battles in which units act only on a test's order, and records what their skills do. The
 * constructor hooks the session's watch, so that skill events, buffs and talents land in the
 * stage's own records; setUp() empties these, opens a fight, locks everybody's attacks and moves
 * the units to the cells asked for. A test then casts by skill id: the letter of the id picks the
 * slot, the slot picks the event sent to the caster, and time runs until the cast and its effects
 * are over. The losses can then be compared with the caster's attack times the skill's rate.
 */
#include "app/scenes/Fight/Skills/SkillStage.h"

#include "app/Data/Heroes/CardData.h"
#include "app/scenes/Fight/Effects/Projectile.h"

namespace {

// The letters count from 'a' as slot 0, so "7_c" is slot 2. The number before the letter is
// ignored: the caster's own skill in that slot is used.
SkillSlot slotOf(SkillId id) {
    return SkillSlot(id.letter() - 'a');
}

}  // namespace

Fighter dummy(Cell cell, Json more, std::string id) {
    return {.cell = cell, .id = std::move(id), .hp = 10'000, .more = std::move(more)};
}

Fighter hero(int number, Cell cell, Json more) {
    // The caller's fields are merged in last, so a test can replace the open stage with a lower
    // one.
    return dummy(cell, Json{{"stage", OpenLv2}}.with(more), std::to_string(number) + "_card");
}

SkillStage::SkillStage() {
    withoutChance();
    SkillWatch& watch = the<Session>().add<SkillWatch>();
    watch.onSkill = [this](BaseSoldier&, SkillId id, SkillEvent event) {
        // Counted before the test's own callback runs, which therefore finds the event already
        // included.
        ++events[{id, event}];
        onEvent(event);
    };
    watch.onBuff = [this](BaseSoldier& unit, BuffType id) { laid.emplace_back(id, unit); };
    watch.onGift = [this](BaseSoldier&, GiftId id) { talentsRun.insert(id); };
}

SkillStage::SkillStage(std::vector<Fighter> army, std::vector<Fighter> enemies, std::vector<Cell> obstacles)
    : SkillStage() {
    setUp(std::move(army), std::move(enemies), std::move(obstacles));
}

// They enter on the slots of their sides, and are then put where they belong. A big boss keeps his cell.
void SkillStage::setUp(std::vector<Fighter> army, std::vector<Fighter> enemies, std::vector<Cell> obstacles,
                       uint64_t seed) {
    // The old battle is left before the records are emptied, so nothing that leaving sets off is
    // counted for the new one.
    if (theIfAny<FightDirector>() && director().getFightLayer()) leave();
    events.clear();
    laid.clear();
    talentsRun.clear();
    // Only the player's own heroes earn crystals.
    for (const Fighter& fighter : army)
        if (fighter.id.ends_with("_card"))
            the<CardData>().addCardWithTab({{fighter.id, {{"ucid", fighter.id}, {"cid", fighter.id}}}});
    // Works on a copy of the side, because the cells that the test asked for are needed again
    // after the entry. More units than there are slots make at() throw.
    const auto onSlots = [](std::vector<Fighter> side, SoldierGroupType group) {
        for (size_t i = 0; i < side.size(); ++i)
            if (!side[i].id.starts_with('s'))
                side[i].cell = FightData::cellOf(FightData::slotsInSetUpOrder.at(i), group);
        return side;
    };
    // A second wave, so that the one under test is not the last.
    const WavePlan last{{dummy({9, 1})}};
    open({.army = onSlots(army, SoldierGroupType::Army),
          .waves = {{.enemies = onSlots(enemies, SoldierGroupType::Enemy), .obstacles = obstacles}, last},
          .seed = seed});
    // Locked before the first frame runs, or units could attack while they enter.
    for (BaseSoldier* unit : director().getAllSoldierArr()) unit->setAtkUpdateLock(true);
    while (state() == FightState::newro) frame(0.1);
    // Only now, when the entry is over, are the positions set; the entry starts from the slots.
    for (size_t i = 0; i < army.size(); ++i) this->army(i).pos = FightData::getRealPos(army[i].cell);
    for (size_t i = 0; i < enemies.size(); ++i) enemy(i).pos = FightData::getRealPos(enemies[i].cell);
    // The positions were written directly, so the drawing order has to be brought up to date by
    // hand.
    for (BaseSoldier* unit : director().getAllSoldierArr()) unit->updateZorder();
}

void SkillStage::release(SkillId id, BaseSoldier& caster) {
    using enum SoldierEvent;
    // The order is that of the slots a to d. An id with another letter makes at() throw.
    caster.doEvent(std::array{toskill1, toskill2, toskill3, toskill6}.at(size_t(slotOf(id))));
}

void SkillStage::cast(SkillId id, BaseSoldier& caster) {
    release(id, caster);
    playOut(caster);
}

// An effect on a unit appears a moment after the event that orders it.
void SkillStage::playOut(BaseSoldier& caster) {
    playUntil([&] { return !caster.getBaseSkill().getSkillBRunning(); }, 30);
    wait(0.15);
    while (isOpen<SpecialSkEffect>() || isOpen<Projectile>()) wait(0.1);
}

const SkillRecord& SkillStage::record(SkillId id, BaseSoldier& caster) {
    return *caster.getBaseSkill().getSkill(slotOf(id));
}

double SkillStage::value(SkillId id, BaseSoldier& caster) {
    return caster.getFightFactor().getRealAttack() * record(id, caster).valueRate;
}

std::vector<double> SkillStage::enemiesLost() {
    std::vector<double> losses;
    for (const BaseSoldier* unit : director().getEnemyArr()) losses.push_back(std::round(lost(*unit)));
    return losses;
}

std::vector<double> SkillStage::statsOf(const BaseSoldier& unit) {
    FightFactor& sheet = unit.getFightFactor();
    std::vector stats{sheet.getRealAttack(),
                      sheet.getRealEquipAttack(),
                      sheet.getRealSkAtkF(),
                      sheet.getRealHp(),
                      sheet.getRealDefence(),
                      sheet.getRealMDefence(),
                      sheet.getRealHitVoid(),
                      sheet.getRealCriticalHit(),
                      sheet.getRealCriticalFix(),
                      sheet.getBaseLuck(),
                      sheet.getRealSpeed(),
                      sheet.getRealAtkSpeed(),
                      double(sheet.getBHitRightLimit())};
    for (const AtkType type : {AtkType::Physics, AtkType::Magic})
        stats.insert(stats.end(), {sheet.getRealHitRight(type), sheet.getHurtTakenF(type), sheet.getHurtDealtF(type)});
    // Rounded to six decimals, so that a bonus added and taken away again leaves equal lists in
    // spite of floating-point residue.
    for (double& stat : stats) stat = std::round(stat * 1e6) / 1e6;
    return stats;
}
