/*
 * Plays the pet's attack on a one-second tick, and the events in that animation cast its skill.
 */
#include "app/scenes/Fight/Soldier/Pet.h"

#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

// The leader's petSkillData must not be empty, since its first key names the figure. The armature
// is asked for through a function, because a change of shape replaces it.
Pet::Pet(BaseSoldier& leader)
    : PetFigure(leader.getFightFactor().petSkillData().begin()->first, [&leader] { return leader.armature; }),
      petSkill_(leader) {}

void Pet::init() {
    PetFigure::init();
    armature().onFrameEvent = [this](const std::string& events) { petSkill_.doPetSkill(events); };
    every(1, [this, period = petSkill_.getLoopAttackTime()] {
        // A period of 3 attacks on the 3rd, 6th and 9th counted second. Locked seconds aren't
        // counted, and a period of 0 is caught before the modulo.
        if (!updateLock_ && period > 0 && ++time_ % period == 0) playArmatureAnim("attack");
    });
}
