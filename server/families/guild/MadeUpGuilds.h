#pragma once

#include "server/families/guild/Guilds.h"

// Founds the area's first guilds, out of the made-up players that live there.
void foundMadeUpGuilds(Call&, GuildsOfArea&);
