#pragma once

#include <array>
#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "rules/heroes/GearGrowth.h"

// The materials that are chosen for a treasure, by the stores as they are now.
struct TreasureFeed {
    // An experience item's id or a spare treasure's unique id; empty where there is none.
    std::array<std::string, GearGrowth::treasureFeeds> slots;

    static StuffInfo stuffOf(const std::string& material);  // one that is gone doesn't exist

    bool isEmpty() const;
    int64_t exp() const;
    Json costs() const;           // as the request lists them
    std::string dearest() const;  // the name of the best treasure among them, if it is one to think twice about

    // What could still be put in to feed that treasure: the items, then the treasures from the humblest on.
    std::vector<std::string> choices(std::string_view fedUtid) const;
    int64_t countLeft(const std::string& itemId) const;
};
