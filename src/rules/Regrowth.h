#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/Json.h"

// How a count grows back with time: by one in each period, up to a cap. Without a period nothing grows.
struct Regrowth {
    static constexpr int64_t idle = -1;
    static constexpr int64_t maxSkillPoints = 20;

    int64_t period = 0;  // seconds
    int64_t cap = INT32_MAX;

    // By the table "mainconfig".
    static Regrowth ofStamina(const Json& mainConfig);
    static Regrowth ofTickets(const Json& mainConfig);
    static Regrowth ofSkillPoints(const Json& mainConfig, int vipLevel);
    static Regrowth ofStarStamina(const Json& mainConfig, int playerLevel);

    // Adds what is due since `lastStep`, which moves on by whole periods. Answers the seconds until the next one, or
    // `idle` when none will come.
    int64_t catchUp(int64_t& count, int64_t& lastStep, int64_t now) const;
};

// One of the day's three free helpings of stamina: "lunch", "supper" or "late_supper", or none.
struct Meal {
    bool canGet = false;
    std::string_view name;

    // Both take the table "mainconfig", the hour of the game's day, and the list of the meals that were claimed today.
    // The one that is being served, else the coming one.
    static Meal at(const Json& mainConfig, int hour, const Json& claimed);
    // The first whose hours have passed unclaimed.
    static Meal missed(const Json& mainConfig, int hour, const Json& claimed);

    bool operator==(const Meal&) const = default;
};
