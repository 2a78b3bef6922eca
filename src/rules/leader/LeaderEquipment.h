#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/base/Json.h"

// What may be done with the leader's equipment, for its screens and for the server.
namespace LeaderEquipment {

inline constexpr size_t attributeSlots = 6;

inline constexpr char starStone[] = "105_item";
inline constexpr int starsOpenAt = 40;  // the player's level
inline constexpr int topStar = 9;
inline constexpr int stonesReturnFrom = 6;  // stars of a piece that is decomposed

constexpr bool takesStars(int64_t requiredLevel, int64_t stage) {
    return requiredLevel >= 30 && stage >= 5;
}
// What stars that raise a value to `percent` add to it.
constexpr int64_t starGain(double value, int64_t percent) {
    return std::max<int64_t>(int64_t(value * double(percent - 100) / 100), 0);
}

// Between the worn piece of a position and a loose one, by their stages.
constexpr bool mayWash(int64_t worn, int64_t loose) {
    return worn > 2 && loose > 2;
}
constexpr bool mayTransfer(int64_t worn, int64_t loose) {
    return mayWash(worn, loose) && worn <= loose;
}

inline int64_t washOpensAt(const Json& mainConfig) {
    return mainConfig["xilian_kaiqi"].toInt(40);
}
// The diamonds that bring back an attribute of that stage after a wash.
inline int64_t recoverPrice(const Json& mainConfig, int64_t stage) {
    if (stage == 4) return mainConfig["xilian_baoliu_zi"].toInt();
    return stage == 5 ? mainConfig["xilian_baoliu_orange"].toInt() : 0;
}

}  // namespace LeaderEquipment
