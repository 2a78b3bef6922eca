#pragma once

#include "app/Data/Campaign/DungeonData.h"
#include "engine/base/Services.h"

// Makes these the player's only results in the campaign: `setStars({{"1_1", 3}, {"1_2", 0}})`.
inline void setStars(const Json& starsByRoom) {
    std::vector<Json::Member> records;
    for (const auto& [room, stars] : starsByRoom.members()) records.push_back({room, {{"star", stars}}});
    the<DungeonData>().reorgCfg();
    the<DungeonData>().setUsrDungeonInfo({{"dungeon_info", Json::object(records)}});
}
