#pragma once

#include <cstdint>

// What client and server both hold about the courts of the god palace.
namespace GodPalace {

inline constexpr int palaces = 3, courts = 3;  // a court's id is the palace's number and its own: "2_3"
inline constexpr int guards = 6;               // then its box opens

// Each guard takes a sixth of the run's price.
constexpr int64_t shareOf(int64_t price) {
    return price / guards;
}

}  // namespace GodPalace
