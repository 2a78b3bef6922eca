#pragma once

#include "app/scenes/Fight/Buff/CfgBuff.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Talent/Gift.h"

// The words that the talents' rows are written in.
namespace talents {

using Act = std::function<void(Gift&)>;

// ---- Whom

using Whom = std::function<Soldiers(Gift&)>;

// A kind of unit, by its weapon, attack type, sex, country or crystal colour; without one, any unit.
class Trait {
public:
    Trait() = default;
    template <class Kind>
    requires std::is_enum_v<Kind> Trait(Kind kind) : kind_(kind) {}

    bool fits(const BaseSoldier&) const;

private:
    std::variant<std::monostate, WeaponType, AtkType, SexType, CountryType, enumCrystalType> kind_;
};

Whom self();
Whom allies(Trait = {});            // the living, its holder among them
Whom wholeSide(Trait = {});         // with the dead
Whom opponents(Trait = {});         // never obstacles
Whom newOpponents(Trait = {});      // each of them once in the holder's life
Whom firstOpponents(size_t count);  // an obstacle takes a place too

// ---- What

using Factor = void (FightFactor::*)(double);
struct Bonus {
    Factor factor;
    double amount;
};
using Bonuses = std::vector<Bonus>;

inline constexpr Factor attack = &FightFactor::addAtk, weaponAttack = &FightFactor::addEqAtk,
                        skillAttack = &FightFactor::addSkAtkF, hitPoints = &FightFactor::addHpF,
                        defence = &FightFactor::addDefence, magicDefence = &FightFactor::addMDefence,
                        hurtTaken = &FightFactor::addHurt, magicHurtTaken = &FightFactor::addMaHurt,
                        physicalHurtDealt = &FightFactor::addAtkPhHurt, magicHurtDealt = &FightFactor::addAtkMaHurt,
                        critical = &FightFactor::addCriticalHit, criticalHurt = &FightFactor::addCriticalFix,
                        aim = &FightFactor::addHitRight, dodge = &FightFactor::addHitVoid,
                        luck = &FightFactor::addFLuck, moveSpeed = &FightFactor::addSpeed,
                        attackSpeed = &FightFactor::addAtkSpeed;

void grant(BaseSoldier&, const Bonuses&, double times = 1);
bool drawsBelow(int bound, int sides = 1000);  // one draw from 1 to `sides`

Act each(Whom, std::function<void(Gift&, BaseSoldier&)>);
Act give(Whom, Bonuses);
Act giveUpTo(int times, Bonuses);  // to its holder
Act lay(Whom, BuffParams);         // in its holder's name
Act share(Whom);                   // they hold the talent too

// ---- Whole hooks

GiftType::Init always(Whom, Bonuses);
// At exactly that share of its hit points nothing changes.
GiftType::HpChange whileBelow(double share, Bonuses);
GiftType::HpChange whileAbove(double share, Bonuses);
GiftType::ImmuneBuff immuneTo(std::vector<BuffType>);
GiftType::AttackAdd against(Trait, double extra);

}  // namespace talents
