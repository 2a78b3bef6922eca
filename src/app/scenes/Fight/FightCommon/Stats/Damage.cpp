/*
 * Works out what one blow does, in two steps. `rollHit` draws the random numbers and settles
 * whether the blow is avoided, lands or is critical; `hurtOf` then computes the harm from that
 * roll, the two sides' factors and the optional hooks. `getRealHurt` does both in turn. The
 * factors are changed on the way, as the attacker's sure critical hit is reset once a blow has
 * landed.
 */
#include "app/scenes/Fight/FightCommon/Stats/Damage.h"

#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Buff/BaseBFBuff.h"

namespace {

// One side is a hundredth of a percent.
constexpr int64_t rollSides = 10'000;

bool restrains(CountryType one, CountryType other) {
    using enum CountryType;
    // A ring: Wei beats Shu, Shu beats Wu and Wu beats Wei. Other pairs, and two of the same
    // country, are neutral.
    return (one == Wei && other == Shu) || (one == Shu && other == Wu) || (one == Wu && other == Wei);
}

double restraintOf(const FightFactor& atker, const FightFactor& defender) {
    const double factor = Damage::AttrRestriData(atker.getCountryType(), defender.getCountryType());
    // The pet's addition counts only for an attacker with the advantage: 1.15 with 0.1 gives 1.25,
    // while 0.85 and 1 stay.
    return factor > 1 ? factor + defender.getFPetKezhiAdd(defender.getSuperSkillType()) : factor;
}

double defenceAgainst(AtkType type, FightFactor& defender, const BlowHooks& hooks) {
    if (hooks.ignoresDefence && hooks.ignoresDefence(type)) return 0;
    // Any type but magic meets the physical defence.
    return type == AtkType::Magic ? defender.getRealMDefence() : defender.getRealDefence();
}

}  // namespace

bool Damage::judgeRandom(double percent, Random& random) {
    // 25 percent becomes 2500, which beats the rolls from 1 to 2499; 0 percent beats none.
    return percent * 100 > double(random.between(1, rollSides));
}

double Damage::AttrRestriData(CountryType atker, CountryType defender) {
    return restrains(atker, defender) ? 1.15 : restrains(defender, atker) ? 0.85 : 1;
}

HitRoll Damage::rollHit(AtkType type, FightFactor& atker, const FightFactor& defender, Random& random) {
    // The tutorial takes the default roll and draws no number.
    if (defender.rules().newbie) return {};
    const bool critical = judgeRandom(atker.getRealCriticalHit(), random);
    if (critical && judgeRandom(defender.getRealCriticalVoid(), random)) return {AtkResultType::CriticalVoid};
    // Only a blow that isn't critical can miss this way; a critical one has had its own check
    // above.
    if (!critical && !judgeRandom(defender.getFinalHitRight(atker, type), random)) return {AtkResultType::AttackVoid};
    // Harm varies between 0.8 and 1 of its full amount.
    return {.bCritical = critical, .factor = double(random.between(8000, rollSides)) / rollSides};
}

Hurt Damage::hurtOf(const Blow& blow, const HitRoll& roll, FightFactor& atker, FightFactor& defender,
                    const BlowHooks& hooks) {
    const AtkType type = blow.atkType.value_or(atker.getAtkType());
    if (roll.result == AtkResultType::AttackVoid && hooks.checkVoid) hooks.checkVoid();
    // An avoided blow ends here, before the reset and the hooks below.
    if (roll.result != AtkResultType::Hurt) return {.result = roll.result, .atkType = type};

    // A rate of 0 stands for a whole blow. The rate scales the defence and the equipment's attack
    // but not `blow.attack`, which must already be the segment's share: 500 against a defence of
    // 300 at 0.5 leaves 350.
    const double segRate = blow.segRate == 0 ? 1 : blow.segRate;
    const double critical = roll.bCritical ? atker.getRealCriticalFix() * defender.getRealCriticalDef() : 1;
    const double kezhi = restraintOf(atker, defender);
    // Not below 0 before the factors: a negative one would make much of a blow that the defence has stopped.
    double harm = std::max(0.0, blow.attack - defenceAgainst(type, defender, hooks) * segRate);
    harm *= critical * roll.factor * kezhi * defender.getHurtTakenF(type) * atker.getHurtDealtF(type);
    // The floor of 1 comes before the flat additions, so a fully stopped blow with an equipment
    // attack of 40 at rate 0.5 does 1 + 20, and the pet's share on top.
    harm = std::max(1.0, harm) + atker.getRealEquipAttack() * segRate + atker.getIPetHurtAdd();

    if (hooks.getAttackAdd) harm *= 1 + hooks.getAttackAdd();
    // A reduction of 0.3 leaves 0.7 of the harm; one above 1 leaves 0 and never heals.
    if (hooks.getHurtReduce) harm *= std::max(0.0, 1 - hooks.getHurtReduce(type));
    atker.resetBSureCriticalHit();
    if (hooks.checkNorAtkHitHurt) harm = hooks.checkNorAtkHitHurt(harm);
    // The hook before this may return any number, so it is held at 0 or more once again.
    harm = BaseBFBuff(blow.bfBuffId).getHurt(std::max(0.0, harm), type, defender.side());
    if (roll.bCritical && hooks.checkCritical) hooks.checkCritical(harm);
    return {.harm = harm, .bCritical = roll.bCritical, .kezhi = kezhi, .atkType = type};
}

Hurt Damage::getRealHurt(const Blow& blow, FightFactor& atker, FightFactor& defender, Random& random,
                         const BlowHooks& hooks) {
    const HitRoll roll = rollHit(blow.atkType.value_or(atker.getAtkType()), atker, defender, random);
    return hurtOf(blow, roll, atker, defender, hooks);
}

double AtkSegmentCfg::getRate(std::string_view fightId, int idx) {
    constexpr std::string_view leaders[] = {"a01", "a02", "a04", "a05"}, twoHitHeroes[] = {"2", "38", "39", "46", "47"};
    constexpr std::array leaderRates{0.4, 0.45, 0.48, 0.52, 0.65};
    const std::string id = HFunc::getDefaultLeaderIdByAnimId(fightId);
    // Hits count from 1, so a leader's third has 0.48. From the sixth on, the last line gives 1.
    if (std::ranges::count(leaders, id) && idx >= 1 && idx <= std::ssize(leaderRates)) return leaderRates[idx - 1];
    return std::ranges::count(twoHitHeroes, id) && (idx == 1 || idx == 2) ? 0.5 : 1;
}
