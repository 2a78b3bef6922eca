#pragma once

#include <string>

#include "app/scenes/Fight/FightCommon/FightEnums.h"
#include "rules/Stats.h"

// A unit's stats before anything in the battle has changed them. Summons are made from a scaled copy.
struct FightFactorModule {
    int lv_ = 0;
    double baseHp_ = 0, baseAttack_ = 0, baseDefence_ = 0, baseMdefence_ = 0;
    double baseCriticalHit_ = 0, baseHitRight_ = 0, baseHitVoid_ = 0, baseLuck_ = 0;
    double baseCriticalFix_ = 1.5;  // multiplies the critical hits that it deals
    double baseCriticalDef_ = 1;    // and those that it takes
    Stats baby_;                    // what its treasure adds

    std::string wid_;  // the weapon that it shows; empty for none
    double eqAttack_ = 0, eqHitRight_ = 0;
    WeaponType weaponType_ = WeaponType::Jian;
    std::string baseUseWeaponStage_ = "A";  // its mastery of that kind

    AtkType atkType_ = AtkType::Physics;
    double atkCD_ = 3;      // seconds between attacks
    double baseSpeed_ = 0;  // points a second
    int atkRange_ = 1;      // cells
    CountryType countryType_ = CountryType::Qun;
    SexType sexType_{};
    int64_t fightPower_ = 0;
};
