#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string_view>

// What client and server both act by in the night strike.
namespace NightStrikeRules {

inline constexpr int lowestLv = 50;

// What a caravan carries, from the worst to the best.
inline constexpr std::array<std::string_view, 5> ladder{"1000_box", "1001_box", "1002_box", "1003_box", "1004_box"};

// The place on the ladder, from 1; 0 for anything else.
inline int gradeOf(std::string_view chest) {
    const auto found = std::ranges::find(ladder, chest);
    return found == ladder.end() ? 0 : int(found - ladder.begin()) + 1;
}

// Twice as many of both in a caravan that was sent while awards are doubled.
inline constexpr int64_t chestsSent = 5, chestsSafe = 3;

constexpr bool isSafe(int64_t chestsLeft) {
    return chestsLeft == chestsSafe || chestsLeft == 2 * chestsSafe;
}

// Diamonds, to be home at once: so many for each minute that has begun.
constexpr int64_t priceOfArrival(int64_t secondsLeft) {
    return (std::max<int64_t>(secondsLeft, 0) + 59) / 60 * 5;
}

}  // namespace NightStrikeRules
