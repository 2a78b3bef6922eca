#pragma once

#include "server/families/map/Realm.h"

// What has happened on the map before the player looks at it.
using History = std::function<void(Call&, Realm::City& own)>;

RealmPlace nearest(Call&, const std::function<bool(const RealmPlace&)>& fits);  // to the own city
inline constexpr auto isMonster = [](const RealmPlace& place) { return place.isMonster(); };

void sendOut(Call&, const std::vector<std::string>& heroes);  // to a free ore, some minutes away

// His guild has a rally of his own and one of a mate's, and reinforcements in the cities of both. He joins a guild of
// made-up players if he must.
void gatherMates(Call&, Realm::City&);
std::vector<std::string> matesOf(Call&);  // his guild's members with cities
