#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <string_view>

// What client and server both know of the four daily trials.
namespace DailyTrials {

inline constexpr std::array<std::string_view, 4> kinds{"fly", "sky", "party", "food"};
inline constexpr int difficulties = 5, allStars = 3;
inline constexpr int64_t restAfterWin = 60;  // seconds

// Whether a hero may fight there. 1 is a man, 2 a woman.
constexpr bool admits(std::string_view kind, int sex) {
    return kind == "sky" ? sex != 2 : kind == "party" ? sex != 1 : true;
}

// The VIP level's bonus is told as a factor, such as 1.15, and counted in whole percents.
inline int percentOf(double factor) {
    return int(std::lround((factor - 1) * 100));
}
constexpr int64_t withBonus(int64_t count, int percent) {
    return count * (100 + percent) / 100;
}

}  // namespace DailyTrials
