#pragma once

#include <algorithm>
#include <cstdint>

// What the god weapons' screens promise, and the server acts by.
namespace GodWeapons {

inline constexpr char iron[] = "8_item", stone[] = "9_item", sureStone[] = "10_item";

// A new weapon's attributes lie between these percentages of the table's.
inline constexpr int64_t lowestRoll = 70, highestRoll = 110;

// From this level on a weapon is recast instead of decomposed, and is no material for refining.
inline constexpr int recastLevel = 10;
inline constexpr int64_t recastPrice = 50;
inline constexpr int oneKeyQuality = 4;  // what "decompose all" takes

// The least of a weapon that is refined. The quality is also the least of its material.
inline constexpr int refineQuality = 5, refineLevel = 8;

struct Grade {
    int quality = 0, needLv = 0, lv = 0;
};

// The material must also have the attribute that is refined.
constexpr bool mayRefineWith(const Grade& master, const Grade& material) {
    return material.needLv == master.needLv && material.lv < recastLevel && material.quality >= refineQuality;
}

// The diamonds that stand in for the iron that is missing.
constexpr int64_t priceOfMissingIron(int64_t needed, int64_t owned, int64_t ironPerDiamond) {
    const int64_t rate = std::max<int64_t>(ironPerDiamond, 1);
    return needed > owned ? (needed - owned - 1) / rate + 1 : 0;
}

}  // namespace GodWeapons
