#pragma once

#include "server/families/guild/Guilds.h"

// Has made-up players do all that they have done since the guilds were last looked at.
void liveOn(Call&, GuildsOfArea&);

void addGuildLife(Routes&);
