#pragma once

#include <cstdint>

namespace Draws {

inline constexpr int weeklyVipLevel = 6;  // from which the draw of the week is offered

inline constexpr int oreOfAWeaponDraw = 50;

constexpr const char* forgeOrder(bool ten) {
    return ten ? "98_item" : "99_item";
}

constexpr int64_t discounted(int64_t price, int64_t tenths) {
    return price * tenths / 10;
}

}  // namespace Draws
