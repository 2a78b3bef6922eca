#pragma once

#include <optional>

#include "engine/base/Random.h"
#include "rules/map/MapRules.h"
#include "server/Call.h"

// What lies on an area's map by itself: the four kingdoms around a neutral middle, the cities of some thousand made-up
// lords, ores and monsters. All of it follows from the area's seed, cell by cell, and none of it is saved.
//
// The map is cut into blocks of 4 by 4 cells. A block has at most one city, on a line of its last row or column, and
// ores and monsters lie within. Around each capital the blocks are seats, counted outwards: even ones are those of the
// area's inhabitants, odd ones wait for newcomers.
class Land {
public:
    struct Cell {
        std::string kind;  // "city", an ore's resource, "mon", or nothing
        int lv = 0;
        std::string lord;  // of a city
    };

    explicit Land(const Call&);

    // 1 left, 2 top, 3 right and 4 bottom, as the map is drawn, and 0 in the middle. But some blocks of each are held
    // by another kingdom, so that enemies are never far.
    int kingdomOf(MapCell) const;
    Cell at(MapCell) const;
    // Where a made-up lord has his city, if he has one: those whose level hasn't opened the map have none.
    std::optional<MapCell> cityOf(std::string_view lord) const;
    // The city sites that newcomers are offered in a kingdom, the nearest to its capital first.
    static MapCell newcomersSite(int kingdom, int number);
    static constexpr int newcomersSites = 220;

    // The lord of some city around there, if luck finds one.
    std::string anyLordNear(MapCell, Random&) const;

    // By chance, but always the same for a cell and a purpose.
    Random dice(MapCell, uint64_t purpose) const;

private:
    struct Block {
        int x = 0, y = 0;  // from 0
    };

    std::string lordOf(Block) const;  // nobody's: empty
    MapCell siteIn(Block) const;

    uint64_t seed_;
    const Content& content_;
    const std::vector<Resident>& residents_;
    int64_t settled_;  // so many of them, from the highest level down, have a city
};
