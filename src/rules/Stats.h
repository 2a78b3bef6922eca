#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "engine/base/Json.h"

// The four main stats, or a bonus to them.
struct MainStats {
    double attack = 0, defence = 0, hp = 0, mdefence = 0;

    // Reads "attack_add" and its three sisters; with the suffix "_add_pre", "attack_add_pre" and so on.
    static MainStats of(const Json& bonus, std::string_view suffix = "_add");
    void update(const Json& bonus, std::string_view suffix = "_add");  // takes those that are there

    MainStats& operator+=(const MainStats&);
    bool operator==(const MainStats&) const = default;
};

// The four main stats and the four secondary ones, in the order in which they are listed.
enum class Stat { attack, defence, hp, mdefence, hit_right, critical_hit, hit_void, luck };

inline constexpr std::array mainStats{Stat::attack, Stat::defence, Stat::hp, Stat::mdefence};
inline constexpr std::array secondaryStats{Stat::hit_right, Stat::critical_hit, Stat::hit_void, Stat::luck};
inline constexpr std::array allStats{Stat::attack,    Stat::defence,      Stat::hp,       Stat::mdefence,
                                     Stat::hit_right, Stat::critical_hit, Stat::hit_void, Stat::luck};

// As tables and servers write it: "attack", "hit_right".
std::string_view keyOf(Stat);
std::optional<Stat> statOf(std::string_view key);

// An amount of each stat.
struct Stats : MainStats {
    double hit_right = 0, critical_hit = 0, hit_void = 0, luck = 0;

    // Reads "attack", "luck" and the others; with a prefix, "baby_attack" and so on.
    static Stats of(const Json&, std::string_view prefix = {});
    Json toJson(std::string_view prefix = {}) const;

    double& operator[](Stat);
    double operator[](Stat) const;
    Stats& operator+=(const Stats&);
    friend Stats operator+(Stats a, const Stats& b) { return a += b; }
    bool operator==(const Stats&) const = default;
};

// Rounded down. Amounts come from the server and may be anything, so it stops at a bound that leaves room for sums.
int64_t wholeOf(double amount);
int64_t nearestWhole(double amount);  // half goes up: 2.5 to 3, -2.5 to -2

// What the main stats, and a hero's weapon, count towards any fight power. Not rounded.
double powerOf(const MainStats&, double weaponAttack = 0);
