#pragma once

#include "app/scenes/Fight/Skill/SkillRecord.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "engine/base/Weak.h"

// Decides when one hero's `Kong` fires, whom it chooses, and how long it rests afterwards. Its skills own it.
class KongSkillCheck {
public:
    // What a hero's condition sees.
    struct Watch {
        BaseSoldier& owner;
        const SkillRecord& skill;
        Weak<BaseSoldier> lastChosenOne;
        std::optional<double> alliesTotalHp;  // as it was when first asked for
        BaseSoldier* chosen = nullptr;        // a condition may leave one here
    };
    struct Rule;

    KongSkillCheck(BaseSoldier& owner, const SkillRecord& kong);

    // For a trigger of the skill's own kind.
    bool checkRelease(double param);

    // Hero 17's is a revival.
    bool getCanRevive();
    void doRevive();

private:
    bool answers(double param) const;

    Watch watch_;
    const Rule* rule_ = nullptr;
    bool lock_ = false;
    int useCnt_ = 0;
    size_t reviveCnt_ = 0;
    std::optional<bool> revives_;  // the decision about its next one
};
