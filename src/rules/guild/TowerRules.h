#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>

// The guild's monster tower, as client and server both know it.
namespace TowerRules {

inline constexpr size_t rooms = 4, boxSlots = 4;
inline constexpr int floors = 7;
inline constexpr double mostOfAFight = 0.2;        // of a room's guard
inline constexpr char heroesOnly[] = "card_only";  // the condition of a room that no leader may enter

// In diamonds, to open a box that would need so many seconds more.
constexpr int64_t priceOf(int64_t seconds) {
    return (std::max<int64_t>(seconds, 0) + 599) / 600 * 10;
}

}  // namespace TowerRules
