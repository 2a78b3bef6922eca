/*
 * Gives the named fields of Stats a second access by Stat value or text key, and builds reading,
 * adding and rating on it. One table ties each key to its field, so the lookups can't disagree.
 */
#include "app/Data/Rules/Stats.h"

#include <algorithm>
#include <cmath>

namespace {

// The rows must stand in the order of the Stat enum, whose value is the index here.
constexpr struct {
    std::string_view key;
    double Stats::*amount;
} columns[] = {
    {"attack", &Stats::attack},     {"defence", &Stats::defence},     {"hp", &Stats::hp},
    {"mdefence", &Stats::mdefence}, {"hit_right", &Stats::hit_right}, {"critical_hit", &Stats::critical_hit},
    {"hit_void", &Stats::hit_void}, {"luck", &Stats::luck},
};

}  // namespace

std::string_view keyOf(Stat stat) {
    return columns[size_t(stat)].key;
}

std::optional<Stat> statOf(std::string_view key) {
    for (const Stat stat : allStats)
        if (keyOf(stat) == key) return stat;
    return {};
}

Stats Stats::of(const Json& record, std::string_view prefix) {
    Stats stats;
    record.eachMember([&](std::string_view key, const Json& amount) {
        if (!key.starts_with(prefix)) return;
        // With the prefix "add_", "add_hp" sets hp; a key that names no stat is skipped.
        if (const std::optional<Stat> stat = statOf(key.substr(prefix.size()))) stats[*stat] = amount.toReal();
    });
    return stats;
}

double& Stats::operator[](Stat stat) {
    return this->*columns[size_t(stat)].amount;
}

double Stats::operator[](Stat stat) const {
    return this->*columns[size_t(stat)].amount;
}

Stats& Stats::operator+=(const Stats& other) {
    for (const Stat stat : allStats) (*this)[stat] += other[stat];
    return *this;
}

int64_t wholeOf(double amount) {
    constexpr double bound = 1e15;
    // The bounds come before the conversion because a double outside the range of int64_t has no
    // defined result. Rounding goes down, so -2.5 gives -3.
    return std::isnan(amount) ? 0 : int64_t(std::clamp(std::floor(amount), -bound, bound));
}

double powerOf(const MainStats& stats, double weaponAttack) {
    // With hp 100, attack 10, both defences 5 and weapon attack 4 this is (10 + 50 + 50 + 50 + 20)
    // * 0.1 = 18.
    return (stats.hp * 0.1 + stats.attack * 5 + stats.defence * 10 + stats.mdefence * 10 + weaponAttack * 5) * 0.1;
}
