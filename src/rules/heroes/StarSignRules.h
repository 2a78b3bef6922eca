#pragma once

// What client and server both know of the star signs.
namespace StarSignRules {

inline constexpr int guideNumber = 28;
inline constexpr char essence[] = "5_item";

// How many times the usual souls one of the day's heroes gives on top, by his place among them from 0: 1, 2 and 4.
constexpr int bonusOf(int place) {
    return 1 << place;
}

}  // namespace StarSignRules
