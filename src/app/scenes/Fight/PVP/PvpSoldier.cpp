#include "app/scenes/Fight/PVP/PvpSoldier.h"

#include <cmath>

#include "app/scenes/Fight/Crystals/ComCrystalData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/LeaderAi.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

constexpr double coloursReadAfter = 2;  // by then the fight has begun, and the sides have their crystals
constexpr int shenDrawsBelow = 240, huDrawsBelow = 280;  // of 1000, each second
constexpr double mieTicksInASecond = 20;

}  // namespace

void PvpSoldier::init() {
    BaseSoldier::init();
    if (getBLeader()) after(coloursReadAfter, [this] { setB3Color(); });
}

void PvpSoldier::setB3Color() {
    const FightDirector& director = the<FightDirector>();
    if (const auto& crystals = isArmy() ? director.armyCrystalData : director.enemyCrystalData)
        b3Color_ = crystals->getB3Color();
}

// A death has dropped its timers.
void PvpSoldier::startFight(Start start) {
    BaseSoldier::startFight(start);
    if (getBDead()) return;
    if (getBLeader()) startSkCD();
    if (!getMieTimeUp()) startMieTick();
}

// A form that dies with its leader must not hold the other leader's skills back for good.
void PvpSoldier::deadEv() {
    FightDirector& director = the<FightDirector>();
    if (getBLeaderShift())
        director.bShift = std::ranges::any_of(director.getOpponnetArr(*this), &BaseSoldier::getBLeaderShift);
    BaseSoldier::deadEv();
}

// ---- The leader's skills

void PvpSoldier::startSkCD() {
    if (NewbieDialog::getServerStep() == 0) return;
    skCDTick_.stop();
    skCDTick_ = every(1, [this] { cdUpdate(); });
}

void PvpSoldier::cdUpdate() {
    if (getBDead() || !the<FightDirector>().getIsFightState()) return;
    for (TimedSkill& skill : timedSkills_) {
        skill.gathered = std::min(skill.gathered + 1, skill.cooldown);
        if (skill.gathered < skill.cooldown || !judgeLeaderSkill(skill.slot)) continue;
        skill.gathered = 0;
        return triggerSkill(skill.slot);
    }
}

bool PvpSoldier::judgeLeaderSkill(SkillSlot slot) const {
    const bool shen = slot == SkillSlot::Shen;
    if (!LeaderAi::getCanReleaseSk(*this, shen ? 4 : 5) || bShift) return false;
    if (!shen && !getBaseSkill().getCurTempleSkill()) return false;
    return the<FightDirector>().random(1, 1000) < (shen ? shenDrawsBelow : huDrawsBelow);
}

void PvpSoldier::triggerSkill(SkillSlot slot) {
    if (getBaseSkill().getSkillBRunning() || getAttackEventBlock()) return;
    doEvent(slot == SkillSlot::Shen ? SoldierEvent::toskill4 : SoldierEvent::toskill5);
    dealReleaseSk(slot);
}

void PvpSoldier::dealReleaseSk(SkillSlot slot) const {
    const auto* board = dynamic_cast<NorFightUIBoard*>(the<FightDirector>().getFightUIBoard());
    if (!board || !isArmy()) return;
    NorSkBtn* button = slot == SkillSlot::Shen ? board->shenSkBtn
                       : slot == SkillSlot::Hu ? board->huSkBtn
                                               : board->mieSkBtn;
    if (button) button->dealReleaseSk();
}

void PvpSoldier::addAnger(double points, EvenDead evenDead) {
    BaseSoldier::addAnger(getBLeader() ? points : 0, evenDead);
    checkLeaderKongSkill();
}

void PvpSoldier::checkLeaderKongSkill() {
    if (!getBLeader() || !b3Color_ || anger < maxAnger || getBDead() || bShift) return;
    if (getBaseSkill().getSkillBRunning() || getMoveEventBlock() || !the<FightDirector>().getIsFightState()) return;
    resetAnger();
    doEvent(SoldierEvent::toskill1);
    dealReleaseSk(SkillSlot::Kong);
}

// ---- The hero's super skill

bool PvpSoldier::checkReleaseMieSkill() {
    if (soldierType_ != SoldierType::Hero || !getBaseSkill().getMieSkill() || getBSilence() || bShift) return false;
    if (!getBaseSkill().checkMieAoRelease() || getMoveEventBlock()) return false;
    if (checkReadyMieSing()) {
        the<FightDirector>().removePvpEnergyBySoldier(*this);
        return false;
    }
    checkReleaseMie();
    spendMie();
    return true;
}

// A song that runs out releases the skill past the schedule.
void PvpSoldier::doEvent(SoldierEvent event) {
    if (getBSing() && (event == SoldierEvent::toskill3 || event == SoldierEvent::toskill6)) spendMie();
    BaseSoldier::doEvent(event);
}

void PvpSoldier::spendMie() {
    setCurMieCDTime(0);
    startMieTick();
}

void PvpSoldier::startMieTick() {
    mieTick_.stop();
    mieTick_ = every(1 / mieTicksInASecond, [this] { updateMie(); });
}

void PvpSoldier::updateMie() {
    const double ticks = std::round(getCurMieCDTime() * mieTicksInASecond) + 1;
    setCurMieCDTime(std::min(ticks / mieTicksInASecond, maxMieTime));
    if (getMieTimeUp()) mieTick_.stop();
}
