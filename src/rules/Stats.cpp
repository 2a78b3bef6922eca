/*
 * Reads stat amounts from JSON, writes them back and adds them up, with one table tying each key
 * to its field. Key lookup, indexing and toJson go through that table, so Stats are read, written
 * and summed over the same eight entries, while MainStats names its four fields by hand. The
 * rounding functions bring amounts to whole numbers.
 */
#include "rules/Stats.h"

#include <algorithm>
#include <cmath>

namespace {

// The rows stand in the order of the Stat enum, because a Stat is cast straight to an index here.
// A row out of place would swap two stats without any error.
constexpr struct {
    std::string_view key;
    double Stats::*amount;
} columns[] = {
    {"attack", &Stats::attack},     {"defence", &Stats::defence},     {"hp", &Stats::hp},
    {"mdefence", &Stats::mdefence}, {"hit_right", &Stats::hit_right}, {"critical_hit", &Stats::critical_hit},
    {"hit_void", &Stats::hit_void}, {"luck", &Stats::luck},
};

}  // namespace

MainStats MainStats::of(const Json& bonus, std::string_view suffix) {
    MainStats stats;
    stats.update(bonus, suffix);
    return stats;
}

void MainStats::update(const Json& bonus, std::string_view suffix) {
    // The present amount goes in as the default, so an absent key leaves its field as it was.
    const auto valueOf = [&](std::string stat) { return bonus[stat.append(suffix)]; };
    attack = valueOf("attack").toReal(attack);
    defence = valueOf("defence").toReal(defence);
    hp = valueOf("hp").toReal(hp);
    mdefence = valueOf("mdefence").toReal(mdefence);
}

MainStats& MainStats::operator+=(const MainStats& other) {
    attack += other.attack;
    defence += other.defence;
    hp += other.hp;
    mdefence += other.mdefence;
    return *this;
}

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
        // With the prefix "baby_", "baby_attack" is looked up as "attack"; a remainder that names
        // no stat is passed over.
        if (!key.starts_with(prefix)) return;
        if (const std::optional<Stat> stat = statOf(key.substr(prefix.size()))) stats[*stat] = amount.toReal();
    });
    return stats;
}

Json Stats::toJson(std::string_view prefix) const {
    std::vector<Json::Member> members;
    for (const auto& [key, amount] : columns) members.push_back({std::string(prefix).append(key), this->*amount});
    return Json::object(members);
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
    // NaN is caught first because clamp would let it through, and casting NaN or too large a
    // double to int64_t is undefined. Infinities end at the bound.
    constexpr double bound = 1e15;
    return std::isnan(amount) ? 0 : int64_t(std::clamp(std::floor(amount), -bound, bound));
}

int64_t nearestWhole(double amount) {
    // Compares the fraction, since adding 0.5 before the floor can round a value just below a half
    // up. For -2.5 the floor is -3 and the fraction 0.5, which gives -2.
    const double whole = std::floor(amount);
    return wholeOf(amount - whole < 0.5 ? whole : whole + 1);
}

double powerOf(const MainStats& stats, double weaponAttack) {
    return (stats.hp * 0.1 + stats.attack * 5 + stats.defence * 10 + stats.mdefence * 10 + weaponAttack * 5) * 0.1;
}
