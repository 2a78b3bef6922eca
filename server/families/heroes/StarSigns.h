#pragma once

#include "server/States.h"

struct Account;
class Content;

// The constellations that the player has lit, the fights that are left, and the bosses.
struct StarSigns {
    SAVED_AS("starSigns")

    std::map<std::string, std::set<std::string>> faces;  // the lit constellations by room
    std::map<std::string, std::string> star_deck;
    int64_t left_star_cnt = 0, refresh_left_star_cnt_time = 0;
    int64_t refresh_time = 0;  // of star stamina

    Amounts bosses_gone;      // by room
    std::string beaten_room;  // whose last boss may be fought again
    int64_t repeats = 0;      // how often he was

    RECORD(faces, star_deck, left_star_cnt, refresh_left_star_cnt_time, refresh_time, bosses_gone, beaten_room, repeats)
};

// One boss of a star room. A player's own follow each other by his uid alone.
struct StarSignBoss {
    std::string cardId;
    size_t rank = 0;  // of the ranks in stars.json
    bool angry = false;
    std::vector<std::string> pieces;

    static StarSignBoss of(const Account&, const Content&, const std::string& room, int64_t number);
};

// The heroes who are boosted today, as a row of stars.json.
Json featuredStars(const Account&, const Content&);

// Whether the player may enter a star room.
bool isStarRoomOpen(const Account&, const Json& room);
