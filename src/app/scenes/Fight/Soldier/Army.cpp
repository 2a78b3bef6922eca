/*
 * Puts one condition before two of the base class's skill checks; when it fails, the base method
 * isn't run at all.
 */
#include "app/scenes/Fight/Soldier/Army.h"

#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"

bool Army::checkKongSkRelease(KongSkillType trigger, double param) {
    return passesCrystalGate() && BaseSoldier::checkKongSkRelease(trigger, param);
}

bool Army::judgeAttackBySkill() {
    return passesCrystalGate() && BaseSoldier::judgeAttackBySkill();
}

// Modes without `oneCrystalStrikes` let everybody through, and the day's crystal isn't looked at.
bool Army::passesCrystalGate() const {
    return !BattleMode::of(getFightFactor().rules().dungeonType).oneCrystalStrikes ||
           the<FightDirector>().starTodayCrystal == getSuperSkillType();
}
