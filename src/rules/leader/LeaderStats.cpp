/*
 * Adds up a leader's stats and turns stats into whole powers. own gives the base and total puts
 * the remaining bonuses on it; starred and SuitSum both rely on bonusOf to find the stat behind a
 * key. The rounding functions share one small tolerance.
 */
#include "rules/leader/LeaderStats.h"

#include <algorithm>
#include <cmath>

namespace {

// Covers binary error but no real fraction: 2.99999999 is floored to 3, and 2.9 to 2.
constexpr double hair = 1e-7;

}  // namespace

Stats LeaderRules::bonusOf(std::string_view key, double amount) {
    constexpr std::string_view ending = "_add";
    Stats bonus;
    if (!key.ends_with(ending)) return bonus;
    if (const auto stat = statOf(key.substr(0, key.size() - ending.size()))) bonus[*stat] = amount;
    return bonus;
}

double LeaderRules::getUserLvFate(int level) {
    constexpr std::array byTens{0.02, 0.05, 0.1, 0.18, 0.3, 0.42, 0.54, 0.69, 0.84, 0.99, 1.14};
    // Level 25 gets 0.1, and from level 100 on it stays at 1.14. The clamps keep the index inside
    // the table.
    return byTens[std::min(size_t(std::max(level, 0) / 10), byTens.size() - 1)];
}

Stats LeaderRules::Makings::own() const {
    Stats bare{{.attack = 2.8, .defence = 1.7, .hp = 10, .mdefence = 1.7}};
    // At level 30 with a growth of 10 this adds 30 + 0.18 * 0.3 * 30 * 10 = 46.2.
    for (const Stat stat : mainStats) bare[stat] += level + getUserLvFate(level) * 0.3 * level * growth[stat];
    return bare + mainOf(equipment) + mainOf(decorations) + secondary;
}

Stats LeaderRules::Makings::total() const {
    MainStats bonuses = temple;
    bonuses += {.attack = starFaces.attack, .hp = starFaces.hp};
    for (const MainStats& bonus : {barracks, gems, title}) bonuses += bonus;
    return own() + (mainOf(bonuses) + godWeapon);
}

Stats LeaderRules::starred(std::string_view key, double amount, double percent) {
    return bonusOf(key, amount * percent / 100);
}

void LeaderRules::SuitSum::add(int suit, const std::string& key, double amount) {
    // emplace succeeds only for a new pair of suit and key, so the order of calls decides which
    // amount counts: the bonus for fewer pieces must be added first.
    if (counted.emplace(suit, key).second) sum += bonusOf(key, amount);
}

int64_t LeaderRules::floored(double amount) {
    return wholeOf(amount + hair);
}

Stats LeaderRules::floored(const Stats& stats) {
    Stats whole;
    for (const Stat stat : allStats) whole[stat] = double(floored(stats[stat]));
    return whole;
}

int64_t LeaderRules::fightPower(const Stats& totals, int level) {
    return floored(powerOf(totals) + level * 12.0);
}

int64_t LeaderRules::godPower(const Stats& stats) {
    // Without the hair taken off, 12.00000001 would be rounded up to 13.
    return wholeOf(std::ceil(powerOf(stats) - hair));
}

bool LeaderRules::isWorthWearing(double powerGained, int stagesGained) {
    // With a stage gained, a gain of exactly 1 passes; without one, it must be clearly above 1.
    return powerGained > 1 + (stagesGained > 0 ? -hair : hair);
}
