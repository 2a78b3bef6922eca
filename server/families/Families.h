#pragma once

#include "server/Routes.h"

// Where the content names a starting leader, a new character gets it with a free name instead of creating one.
void giveStartingLeader(Call&);

// One file for each family of requests; `allRoutes` calls them in this order.
void addLogin(Routes&);
void addBaseData(Routes&);
void addProfile(Routes&);
void addItems(Routes&);
void addHeroes(Routes&);
void addDraws(Routes&);
void addLeaderGear(Routes&);
void addGodWeapons(Routes&);
void addCompanions(Routes&);
void addTemple(Routes&);
void addStarSigns(Routes&);
void addCampaign(Routes&);
void addFriends(Routes&);
void addActivities(Routes&);
void addShops(Routes&);
