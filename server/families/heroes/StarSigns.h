#pragma once

#include "server/States.h"

// The constellations that the player has lit, and the fights that are left.
struct StarSigns {
    SAVED_AS("starSigns")

    std::map<std::string, std::set<std::string>> faces;  // the lit constellations by room
    std::map<std::string, std::string> star_deck;
    int64_t left_star_cnt = 0, refresh_left_star_cnt_time = 0;
    int64_t refresh_time = 0;  // of star stamina

    RECORD(faces, star_deck, left_star_cnt, refresh_left_star_cnt_time, refresh_time)
};
