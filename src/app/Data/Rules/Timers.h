#pragma once

#include "rules/Regrowth.h"

// What grows back between two replies. Each adds what is due to its store, and answers the seconds until the next one,
// or `Regrowth::idle` (-1) at the cap. Screens ask once a second.
namespace ComFunc {

int64_t updateStamTime();
int64_t updateStamTimeStar();
int64_t updateStarTime();  // the fights of the star signs
int64_t updateTicketTime();
int64_t updateSkPointTime();

// The guild tower's challenges have no cap, and their record names the time of the next one.
struct TowerChallenges {
    int64_t left_cnt = 0, next_cnt_time = 0;
    double recover_period = 0;  // hours
};
int64_t updateChallengeTime(TowerChallenges&);  // 0 when they don't grow

Meal checkGetStamina();
Meal getInReplenishStatimaType();  // the one that can be made up for

}  // namespace ComFunc
