#pragma once

#include <array>

#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/Skill/SkillRecord.h"
#include "engine/scene/Action.h"

class BaseSoldier;

// Casts for a leader whom nobody steers: his god weapon's and his gods' skills by cooldown and chance, and his change
// of shape when his anger is full and his side has heroes of all three colours. The unit owns it.
class LeaderPilot {
public:
    // Of 1000, each second.
    struct Chances {
        int shen, hu;
    };

    LeaderPilot(BaseSoldier& owner, Chances chances) : owner_(owner), chances_(chances) {}

    void readColours();  // soon: by then his side has its crystals, if it ever does
    void startSkCD();
    void checkLeaderKongSkill();  // after each gain of anger

private:
    struct TimedSkill {
        SkillSlot slot;
        int cooldown, gathered = cooldown;
    };

    void setB3Color();
    void cdUpdate();
    bool judgeLeaderSkill(SkillSlot) const;
    void triggerSkill(SkillSlot);
    void dealReleaseSk(SkillSlot) const;

    BaseSoldier& owner_;
    Chances chances_;
    std::array<TimedSkill, 2> timedSkills_{{{SkillSlot::Shen, FightData::shenCD}, {SkillSlot::Hu, FightData::huCD}}};
    Handle skCDTick_;
    bool b3Color_ = false;
};
