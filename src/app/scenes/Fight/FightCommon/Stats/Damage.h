#pragma once

// The damage formula: what one hit, normal or of a skill, takes from the unit that it meets.

#include <functional>

#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"

class Random;

struct Blow {
    double attack = 0;               // with the segment rate and the attacker's factors in it
    std::optional<AtkType> atkType;  // none: the attacker's own
    double segRate = 1;              // scales the defence and the weapon's attack; 0 counts as 1
    int bfBuffId = 0;                // the battlefield's buff, if any
};

// Where talents and buffs have their say, in the order in which they are asked. Any may be left out.
struct BlowHooks {
    std::function<void()> checkVoid;                   // the defender has dodged; nothing else follows
    std::function<bool(AtkType)> ignoresDefence;       // the attacker, the defence against this kind
    std::function<double()> getAttackAdd;              // the attacker's talents: a share more
    std::function<double(AtkType)> getHurtReduce;      // the defender's talents: a share less
    std::function<double(double)> checkNorAtkHitHurt;  // the attacker's see the damage, and answer what it becomes
    std::function<void(double)> checkCritical;         // the attacker's talents see a critical hit's final damage
};

// What chance has decided about a hit.
struct HitRoll {
    AtkResultType result = AtkResultType::Hurt;
    bool bCritical = false;
    double factor = 1;  // 0.8 to 1
};

struct Hurt {
    AtkResultType result = AtkResultType::Hurt;
    double harm = 0;  // with its fraction; 0 unless it has landed
    bool bCritical = false;
    double kezhi = 1;  // above 1: the attacker's country restrains the defender's
    AtkType atkType = AtkType::Physics;

    bool landed() const { return result == AtkResultType::Hurt; }
};

namespace Damage {

// The whole formula, which is the two steps below. Both use up the sheets' one-shot flags. The caller plays the sound.
Hurt getRealHurt(const Blow&, FightFactor& atker, FightFactor& defender, Random&, const BlowHooks& = {});
HitRoll rollHit(AtkType, FightFactor& atker, const FightFactor& defender, Random&);
Hurt hurtOf(const Blow&, const HitRoll&, FightFactor& atker, FightFactor& defender, const BlowHooks& = {});

// The battle's roll. A chance of 100 still fails once in 10,000.
bool judgeRandom(double percent, Random&);
// Wei restrains Shu, Shu Wu, and Wu Wei.
double AttrRestriData(CountryType atker, CountryType defender);
// The fight effect that a landed hit plays.
inline std::string_view soundOf(AtkType type) {
    return type == AtkType::Magic ? "magicAtk" : "phyAtk";
}

}  // namespace Damage

namespace AtkSegmentCfg {

// The share of a unit's attack that hit number `idx` (from 1) of its attack animation deals.
double getRate(std::string_view fightId, int idx);

}  // namespace AtkSegmentCfg
