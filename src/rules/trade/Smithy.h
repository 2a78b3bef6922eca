#pragma once

namespace Smithy {

inline constexpr int resetPrice = 50;  // in diamonds

constexpr int weaponResetPrice(int quality) {
    return quality > 2 ? resetPrice : 0;
}

}  // namespace Smithy
