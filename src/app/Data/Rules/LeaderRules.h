#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/Data/Rules/Stats.h"

// The formulas of the leader, its equipment and its god weapon.
namespace LeaderRules {

// What an amount under a bonus key ("attack_add") gives; nothing for an unknown key.
Stats bonusOf(std::string_view key, double amount);
std::string bonusText(std::string_view key, double amount);  // "ATK:+120"
inline Stats mainOf(const MainStats& stats) {                // without the secondary stats
    return {stats};
}

// The share of its growth that the leader gets; it rises every ten levels.
double getUserLvFate(int level);
// The four main stats of a leader that wears nothing.
Stats bareStats(int level, const Stats& growth);

// These round as on paper: a sum of tenths that is whole there may miss it by a hair in binary.
int64_t floored(double);
Stats floored(const Stats&);
int64_t fightPower(const Stats& totals, int level);  // down
int64_t godPower(const Stats&);                      // up
// Whether a piece of equipment is worth changing to: it gains more than 1 set power, or just 1 and a stage.
bool isWorthWearing(double powerGained, int stagesGained);

}  // namespace LeaderRules
