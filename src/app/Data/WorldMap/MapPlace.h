#pragma once

#include "rules/map/MapRules.h"

// A cell of the world map as the server tells it.
struct MapPlace {
    void update(const Json& record);

    bool isKnown() const { return cell.isOnMap(); }
    bool isCity() const { return building_type == "city"; }
    bool isMonster() const { return building_type == "mon"; }
    const std::string& holder() const { return isCity() ? lord : occupied_by; }  // his uid, or nobody's
    MapSide side() const { return {category, user_guild}; }

    MapCell cell;
    std::string building_type;  // "city", "wood", "stone", "iron", "herb" or "mon"; anything else is empty land
    int lv = 0;
    std::string lord, lord_name;  // of a city
    int lord_lv = 0;
    int category = 0;  // the kingdom
    std::string user_guild;
    std::string occupied_by;  // whose troop stays on an ore
    std::string city_fashion;
    int64_t wall_hp = MapRules::wholeWall;
    int64_t war_avoid_end = 0;
    Json record;  // whole, for what only one screen reads
};

// Pictures of what lies on a cell, and of the offices.
namespace MapPictures {

std::string getOrePic(std::string_view buildingType, std::string_view fashionOrMonster = {});
inline constexpr int firstBadge = 6;  // the lowest office that has one
std::string getPosPic(int officeLevel);

}  // namespace MapPictures
