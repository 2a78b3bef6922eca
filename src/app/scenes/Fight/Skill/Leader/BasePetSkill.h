#pragma once

#include "app/scenes/Fight/Skill/SkillRecord.h"

// The skill of a leader's pet, at the level of its companion. The pet owns it.
class BasePetSkill {
public:
    explicit BasePetSkill(BaseSoldier& leader);

    int getLoopAttackTime() const { return time_; }  // in seconds; 0 for a pet without a skill
    void doPetSkill(std::string_view events) const;

private:
    BaseSoldier& owner_;
    SkillRecord skData_;
    int time_ = 0;
};
