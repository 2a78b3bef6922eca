#pragma once

#include "engine/base/Json.h"

struct SpecialDungeon;

// The cycle of the timed trial that runs, by the event's window.
struct TimeCome {
    static constexpr int difficulties = 5;

    static TimeCome now();

    Json room(int difficulty) const;
    int64_t triesLeft() const;
    int64_t secondsLeft() const;  // below 0 once it is over
    static const SpecialDungeon& course();
    static bool isLimited(const Json& cycle, const Json& hero);  // he fights there at half strength

    std::string number;
    Json row;  // of "timedungeonconfig"
    int64_t end = 0;
};
