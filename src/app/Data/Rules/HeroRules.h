#pragma once

#include "app/Data/Rules/Stats.h"

// The arithmetic of heroes and their gear.
namespace HeroRules {

inline constexpr int maxStage = 15;
inline constexpr int maxStar = 10;

int stageAdd(int stage);  // the number after the name; 0 for none
int stageNew(int stage);  // the colour, 1 to 5

// How much a hero's level, stage and star make of its growth.
struct Factors {
    double level = 0, stage = 0, star = 0;

    // From the table of factors. Of the bands of ten levels that hold the level, the highest counts.
    static Factors of(const Json& table, int level, int stage, int star);
};

// The four main stats as growth alone gives them.
Stats grown(const Stats& growth, int level, const Factors&);
int64_t fightPower(const Stats& total, double weaponAttack, const std::array<int, 3>& skillLevels);

int64_t weaponPower(double power, int level, int refineLevel, double refineRate);
int64_t treasureBonus(double offer, int level, double refineRate);
// What a refine level makes of a weapon or treasure, from the table of its refine levels.
double refineRate(const Json& table, int refineLevel, int quality);

}  // namespace HeroRules
