#pragma once

#include <optional>

#include "app/Data/Leader/GemHole.h"

struct DecorationModule;
struct ItemModule;

// What gems are set into, read from the stores at each call. Holes count from 1.
struct GemBearer {
    int index = 0;  // 0: the worn god weapon; else the position of a decoration

    bool isGodWeapon() const { return index == 0; }
    const DecorationModule* decoration() const;
    Json id() const;  // as requests name it: the weapon's unique id, or the position as a number
    GemHoles holes() const;

    Json rowOf(int hole) const;  // of the table "decorationshole"; nothing for a god weapon
    bool isOffered() const;      // the player's level reaches its first hole
    bool canOpen(int hole) const;

    const ItemModule* gemIn(int hole) const;
    std::optional<int> holeHolding(std::string_view colour) const;
    // Where a gem of that colour would go, in place of what is there.
    std::optional<int> holeFor(std::string_view colour) const;
};
