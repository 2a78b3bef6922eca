#pragma once

#include <set>
#include <string>

#include "rules/Stats.h"

// The formulas of the leader, its equipment and its god weapon.
namespace LeaderRules {

// What an amount under a bonus key ("attack_add") gives; nothing for an unknown key.
Stats bonusOf(std::string_view key, double amount);
inline Stats mainOf(const MainStats& stats) {  // without the secondary stats
    return {stats};
}

// The share of its growth that the leader gets; it rises every ten levels.
double getUserLvFate(int level);

// All that a leader's stats are made of. Nothing is rounded.
struct Makings {
    int level = 1;
    Stats growth, secondary;  // of its row
    MainStats equipment, decorations;
    MainStats temple, starFaces, barracks, gems, title;
    Stats godWeapon;

    Stats own() const;  // level, equipment and decorations
    Stats total() const;
};

// An attribute of a piece of equipment, at the percentage of the piece's stars.
Stats starred(std::string_view key, double amount, double percent);

// Adds up active suit bonuses. Of a suit's bonuses to one stat only the first counts: the one for two pieces hides the
// one for four.
struct SuitSum {
    void add(int suit, const std::string& key, double amount);

    Stats sum;
    std::set<std::pair<int, std::string>> counted;
};

// These round as on paper: a sum of tenths that is whole there may miss it by a hair in binary.
int64_t floored(double);
Stats floored(const Stats&);
int64_t fightPower(const Stats& totals, int level);  // down
int64_t godPower(const Stats&);                      // up
// A lord is known by the power of his best team: his leader's, and that of so many heroes, the strongest that he has.
inline constexpr size_t bestTeamHeroes = 4;
// Whether a piece of equipment is worth changing to: it gains more than 1 set power, or just 1 and a stage.
bool isWorthWearing(double powerGained, int stagesGained);

}  // namespace LeaderRules
