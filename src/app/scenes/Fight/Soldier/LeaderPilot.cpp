/*
 * Casts for a leader by two separate routes. A tick each second fills the cooldowns of two skills
 * and rolls for those that are full, while checkLeaderKongSkill reacts to full anger. Both routes
 * send the unit an event and then tell the matching button, if there is one.
 */
#include "app/scenes/Fight/Soldier/LeaderPilot.h"

#include "app/scenes/Fight/Crystals/ComCrystalData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/LeaderAi.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

constexpr double coloursReadAfter = 2;

}  // namespace

void LeaderPilot::readColours() {
    owner_.after(coloursReadAfter, [this] { setB3Color(); });
}

void LeaderPilot::setB3Color() {
    const FightDirector& director = the<FightDirector>();
    // A side without crystal data keeps false, and so never changes shape by full anger.
    if (const auto& crystals = owner_.isArmy() ? director.armyCrystalData : director.enemyCrystalData)
        b3Color_ = crystals->getB3Color();
}

void LeaderPilot::startSkCD() {
    if (NewbieDialog::getServerStep() == 0) return;
    // Stops a tick that is already going, or a second start would fill the cooldowns twice as
    // fast.
    skCDTick_.stop();
    skCDTick_ = owner_.every(1, [this] { cdUpdate(); });
}

// Both skills begin with a full cooldown, so they can roll on the first tick. A full one stays
// full after a failed roll and tries again next second. The return allows one skill per tick: Shen
// is asked first, and when it goes off, Hu doesn't gather that second.
void LeaderPilot::cdUpdate() {
    if (owner_.getBDead() || !the<FightDirector>().getIsFightState()) return;
    for (TimedSkill& skill : timedSkills_) {
        skill.gathered = std::min(skill.gathered + 1, skill.cooldown);
        if (skill.gathered < skill.cooldown || !judgeLeaderSkill(skill.slot)) continue;
        skill.gathered = 0;
        return triggerSkill(skill.slot);
    }
}

bool LeaderPilot::judgeLeaderSkill(SkillSlot slot) const {
    const bool shen = slot == SkillSlot::Shen;
    if (!LeaderAi::getCanReleaseSk(owner_, shen ? 4 : 5) || owner_.getBShift()) return false;
    if (!shen && !owner_.getBaseSkill().getCurTempleSkill()) return false;
    // The roll comes last, after all other conditions hold. A chance of 0 never passes, because
    // the draw starts at 1.
    return the<FightDirector>().random(1, 1000) < (shen ? chances_.shen : chances_.hu);
}

void LeaderPilot::triggerSkill(SkillSlot slot) {
    // Both gods' skills wait for the same things: no other skill running and no block on attacks.
    if (owner_.getBaseSkill().getSkillBRunning() || owner_.getAttackEventBlock()) return;
    owner_.doEvent(slot == SkillSlot::Shen ? SoldierEvent::toskill4 : SoldierEvent::toskill5);
    dealReleaseSk(slot);
}

void LeaderPilot::dealReleaseSk(SkillSlot slot) const {
    // The cast gives null for no board as well as for another kind of board. The enemy side has no
    // buttons, so its leader stops here too.
    const auto* board = dynamic_cast<NorFightUIBoard*>(the<FightDirector>().getFightUIBoard());
    if (!board || !owner_.isArmy()) return;
    NorSkBtn* button = slot == SkillSlot::Shen ? board->shenSkBtn
                       : slot == SkillSlot::Hu ? board->huSkBtn
                                               : board->mieSkBtn;
    if (button) button->dealReleaseSk();
}

void LeaderPilot::checkLeaderKongSkill() {
    if (!b3Color_ || owner_.anger < owner_.maxAnger || owner_.getBDead() || owner_.getBShift()) return;
    // Unlike the timed skills, this one asks for the block on moving.
    if (owner_.getBaseSkill().getSkillBRunning() || owner_.getMoveEventBlock()) return;
    if (!the<FightDirector>().getIsFightState()) return;
    // Spent before the event, so that a check made during the cast doesn't find it full again.
    owner_.resetAnger();
    owner_.doEvent(SoldierEvent::toskill1);
    dealReleaseSk(SkillSlot::Kong);
}
