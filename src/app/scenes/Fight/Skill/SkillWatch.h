#pragma once

#include "app/scenes/Fight/Buff/CfgBuff.h"
#include "app/scenes/Fight/Skill/TypedId.h"
#include "engine/base/Callback.h"

// The kinds of frame event that a skill answers, and its release.
enum class SkillEvent { start, attack, shot, recover, buff };

// Hears of all that fires in a battle. The game has none; a soak adds one to the session to learn what never did.
struct SkillWatch {
    Callback<BaseSoldier&, SkillId, SkillEvent> onSkill;  // whether or not the skill has a step for it
    Callback<BaseSoldier&, BuffType> onBuff;              // it starts
    Callback<BaseSoldier&, GiftId> onGift;                // its hook runs
};
