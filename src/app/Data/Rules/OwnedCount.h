#pragma once

#include <cstdint>
#include <string_view>

enum class GearBag { leaderEquipment, godWeapons };

namespace ComFunc {

// How many of it the player owns, or of its shards or tokens; 0 for what isn't counted, such as fashions and armour.
int64_t getNumById(std::string_view stuffId);

// Before a battle or sweep that may bring more. When the bag is full, a toast says so.
bool checkGodWeaponFull(GearBag);

}  // namespace ComFunc
