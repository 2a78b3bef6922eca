#pragma once

#include "server/families/guild/Guilds.h"

// What a player's guild has learnt: the share by which his troops hurry ("hurry_troop") or gather more ("loot").
double technologyOf(Call&, std::string_view uid, std::string_view technology);
// "hurry_troop" and "loot", each with its "lv" and, while the guild studies the next one, its "end_time".
Json technologyInfo(Call&, std::string_view uid);
// Whenever a guild may have gained a level: it begins to study what that level opens.
void studyOn(Call&, Guild&);
