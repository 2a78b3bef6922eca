#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/Json.h"

// What client and server both know of raising a hero's weapon, treasure and armour.
namespace GearGrowth {

inline constexpr int treasureHeroStage = 5;     // from this stage on a hero carries a treasure
inline constexpr int treasureRefineLevel = 42;  // of the player
inline constexpr size_t treasureFeeds = 5;      // materials at a time
inline constexpr std::string_view treasureExpItems[] = {"18_item", "19_item", "20_item"};
inline constexpr size_t armorMergeCount = 5;

// The gold of each level of one piece: rows by the level to reach, columns by quality or stage.
struct LevelPrices {
    // As many levels as are allowed and can be paid.
    struct Plan {
        int count = 0;
        int64_t total = 0;
        bool reachesBound = false;  // the highest level ends it, whether or not the gold does too
        bool operator==(const Plan&) const = default;
    };

    Json rows;
    int column = 1;

    Json of(int level) const;  // nothing for a level that is not for sale
    Plan plan(int level, int highest, int64_t gold) const;
};

}  // namespace GearGrowth
