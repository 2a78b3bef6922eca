#pragma once

#include "server/families/guild/Guilds.h"

// Has made-up players do all that they have done since the guilds were last looked at, and what fell due meanwhile.
void liveOn(Call&, GuildsOfArea&);

// What falls due for all guilds of an area day by day, each in the file of its feature.
void turnTowers(Call&);
inline constexpr int towersKeepRoomsUntil = 22;  // o'clock
void fightWhatWasHeldBackInTowers(Call&);
void turnTripods(Call&);
void clearGroundOfMoneyTrees(Call&);
void studyOnEverywhere(Call&);
void payRebatesOfGroupBuy(Call&);
void endPeriodOfDragonPulse(Call&);
void forgetOldDaysOfGuilds(Call&);

void addGuildLife(Routes&);
