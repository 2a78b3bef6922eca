#pragma once

#include <optional>
#include <vector>

#include "app/scenes/Fight/Buff/CfgBuff.h"
#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/Skill/TypedId.h"

// On a condition, by chance, the super skill, its joint form, the god weapon's and the temple god's.
enum class SkillSlot { Kong, Sha, Mie, Ao, Shen, Hu };

// What makes a hero's `Kong` fire.
enum class KongSkillType {
    Odds = 1,
    CDStep,
    StartFight,
    Void,
    HpChange,
    BuffCombo,
    Crystal,
    Listen,
    Dead,
    UnderAttack,
    CallCombo,
    AlliesBuffCombo,
};

struct KongTrigger {
    KongSkillType kongType;
    std::vector<BuffType> buffs;          // that a combo answers, or that the hero looks out for
    std::optional<double> conditonParam;  // a share of hit points
};

// The buff that a skill or a temple god lays, at level 1.
struct SkillBuff {
    BuffType buffId;
    double buffTime = 0, baseValue = 0, grow = 0;
};

// The values of one skill. Each unit has copies of its own, at its levels.
struct SkillRecord {
    SkillId skId;                    // empty in a slot that isn't open yet
    double baseValue = 0, grow = 0;  // mostly a multiple of the caster's attack
    std::optional<AtkType> atkType;  // none: the caster's own
    double segRate = 1;
    bool barrier = false;  // it strikes obstacles too
    double odds = 0;       // of a `Sha`, on each attack turn
    int CDStep = 0;        // of a `Kong` that fires on every so-manieth turn
    std::optional<KongTrigger> kong;
    std::optional<SkillBuff> buff;
    std::optional<double> buffRate;   // without one, a bad buff never lands
    std::optional<SkillBuff> effect;  // what a temple god gives its own side
    int skIdx = 0;                    // its animations are "skill" and this number
    bool bSprint = false;             // a god weapon that dashes, at `speed`
    double speed = 800;

    int lv = 1;
    double valueRate = 0;           // `baseValue`, grown to the level
    int animPos = 1, effectLv = 1;  // of a god weapon
    int star = 1;                   // of a temple god

    void setSkillData(int level) {
        lv = level;
        valueRate = baseValue + grow * (level - 1);
    }
    bool isSuper() const { return skId.letter() == 'c' || skId.letter() == 'd'; }
};
