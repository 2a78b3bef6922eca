/*
 * Creates the crystal stores of both sides, finds the lucky side and then drives the battle's
 * crystals from a timer of 20 ticks a second. Each tick of the fight looks up both timetables and
 * moves the tray's progress; each full second tries to release one super skill.
 * setTwoSideCystalData has to come first, because update reads the stores it puts into the
 * director.
 */
#include "app/scenes/Fight/PVP/PvpCrystalNode.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/FightUI/CrystalBoard.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/PVP/CrystalTimetable.h"
#include "app/scenes/Fight/PVP/PvpSoldier.h"

namespace {

int64_t fightPowerOf(const BaseSoldier* unit) {
    return unit->getFightFactor().getFightPower();
}

int64_t totalPowerOf(const Soldiers& side) {
    int64_t total = 0;
    for (const BaseSoldier* unit : side) total += fightPowerOf(unit);
    return total;
}

}  // namespace

double PvpCrystalNode::luckOf(const Soldiers& side) {
    double total = 0;
    for (const BaseSoldier* unit : side)
        if (!unit->getBLeader()) total += unit->getFightFactor().getBaseLuck();
    return total;
}

void PvpCrystalNode::setTwoSideCystalData() {
    using enum SoldierGroupType;
    FightDirector& director = the<FightDirector>();
    director.armyCrystalData = std::make_shared<ComCrystalData>(Army);
    director.enemyCrystalData = std::make_shared<ComCrystalData>(Enemy);
    director.enemyCrystalData->setTarget(tray_);
    tray_.watch(*director.armyCrystalData);

    const Soldiers army = director.getArmyArr(), enemies = director.getEnemyArr();
    const bool stronger = totalPowerOf(army) >= totalPowerOf(enemies);
    director.biggerFightPowerSide = stronger ? Army : Enemy;
    const double own = luckOf(army), other = luckOf(enemies);
    // More luck decides, and equal luck falls back on fight power, where a tie goes to the army.
    // With luck 120 on both sides and power 5000 against 6000, the enemy is the lucky side.
    armyIsLucky_ = own == other ? stronger : own > other;
    for (BaseSoldier* unit : armyIsLucky_ ? army : enemies) unit->setBLucker(true);

    // One draw serves both sides: each gets this colour as its first crystal, at its own time.
    firstColour_ = enumCrystalType(director.random(int(enumCrystalType::blue), int(enumCrystalType::red)));
    // A second timer would make the count run at double speed, so a repeated call keeps the
    // running one.
    if (!tick_.running()) tick_ = every(1.0 / CrystalTimetable::ticksInASecond, [this] { update(); });
}

void PvpCrystalNode::update() {
    const FightDirector& director = the<FightDirector>();
    // Leaving before the count goes up means that a pause delays the crystals but skips none.
    if (!director.getIsFightState()) return;
    ++upCnt_;
    ComCrystalData &army = *director.armyCrystalData, &enemy = *director.enemyCrystalData;
    handOut(CrystalTimetable::early, armyIsLucky_ ? army : enemy);
    handOut(CrystalTimetable::late, armyIsLucky_ ? enemy : army);
    // The tray follows the timetable of the player's side. After its last threshold there is no
    // share, and the tray isn't updated here any more.
    if (const auto share = (armyIsLucky_ ? CrystalTimetable::early : CrystalTimetable::late).progressAt(upCnt_))
        tray_.setProgress(*share);
    // The enemy side is tried only if no hero of the army has released in this second.
    if (upCnt_ % CrystalTimetable::ticksInASecond == 0 && !releaseOneOf(director.getArmyArr(), army))
        releaseOneOf(director.getEnemyArr(), enemy);
}

void PvpCrystalNode::handOut(const CrystalTimetable& table, ComCrystalData& store) const {
    if (const auto colour = table.crystalAt(upCnt_, firstColour_)) store.addEnergy(enumEnergyAddType::Time, colour);
}

bool PvpCrystalNode::releaseOneOf(Soldiers side, ComCrystalData& store) {
    // side is a copy, so sorting doesn't disturb the director's order. Heroes of equal power keep
    // their places.
    std::ranges::stable_sort(side, std::greater{}, fightPowerOf);
    for (BaseSoldier* unit : side) {
        auto* hero = dynamic_cast<PvpSoldier*>(unit);
        if (!hero || hero->getBDead() || !hero->getMieTimeUp()) continue;
        // The crystal is tested first, since checkReleaseMieSkill doesn't just ask but acts. If it
        // answers false, even because the hero has begun to sing, the next one gets his chance.
        if (!store.getContainCrystal(hero->getSuperSkillType()) || !hero->checkReleaseMieSkill()) continue;
        if (auto* head = dynamic_cast<NorFightHead*>(hero->getFightHead())) head->setSkillReleased();
        store.removeEnergy(hero->getSuperSkillType());
        return true;
    }
    return false;
}
