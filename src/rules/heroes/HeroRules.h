#pragma once

#include "rules/heroes/HeroAttributes.h"

// The arithmetic of heroes and their gear.
namespace HeroRules {

inline constexpr int maxStage = 15;
inline constexpr int maxStar = 10;

int stageAdd(int stage);  // the number after the name; 0 for none
int stageNew(int stage);  // the colour, 1 to 5

// All that a hero's stats are made of, beside its treasure, weapon and skills.
struct Makings {
    int level = 1, stage = 1, star = 1;
    Stats growth;     // of the main stats, for each level
    Stats secondary;  // the other four, with what its stars add
    // Shares of its growth.
    Stats gems, bonds;
    double officeShare = 0;
    // On top of that.
    double officeAttack = 0;
    MainStats potential;  // in points
    MainStats starFaces;
    Stats armor, suit;
};

// Gives a hero that has its treasure, weapon and skills its stats and its fight power. The tables are
// "cardstrengthxishuconfig" and "mainconfig".
void setStats(HeroAttributes&, const Makings&, const Json& factorTable, const Json& mainTable);

int64_t weaponPower(double power, int level, int refineLevel, double refineRate);
int64_t treasureBonus(double offer, int level, double refineRate);
// What a refine level makes of a weapon or treasure, from the table of its refine levels.
double refineRate(const Json& table, int refineLevel, int quality);

}  // namespace HeroRules
