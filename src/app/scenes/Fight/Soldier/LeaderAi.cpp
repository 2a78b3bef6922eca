/*
 * Decides by the opponents in front of a leader whether a skill is worth casting; the answer
 * depends on reach alone, not on anger or cooldown.
 */
#include "app/scenes/Fight/Soldier/LeaderAi.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/SkillRangeFunc.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

bool LeaderAi::canSkill(const BaseSoldier& leader, int slot) {
    switch (slot) {
    case 1: return true;
    case 2:
    case 5: return !getFrontArr(leader, 1).empty();
    case 3:
    case 4: return !getFrontArr(leader, 5).empty();
    default: return false;
    }
}

bool LeaderAi::getCanReleaseSk(const BaseSoldier& leader, int slot) {
    return !the<FightDirector>().bShift && canSkill(leader, slot);
}

Soldiers LeaderAi::getFrontArr(const BaseSoldier& leader, int cells) {
    Soldiers ahead;
    // Counts from 0 and includes the end, so 1 looks at two distances and 5 at six.
    for (int distance = 0; distance <= cells; ++distance)
        std::ranges::copy(leader.getSkRangeFunc().getFrontAtkArr(distance), std::back_inserter(ahead));
    return ahead;
}
