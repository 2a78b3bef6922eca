#pragma once

#include "server/Call.h"

// How popular everybody in an area has become this week, real or made up. With the week's end it begins anew.
struct Popularity {
    SAVED_AS("popularity")

    Amounts of, received;     // by uid; `received` are all gifts that somebody has ever been given
    std::string king;         // of the last week
    int64_t countedUpTo = 0;  // what made-up players have given each other

    RECORD(of, received, king, countedUpTo)
};

inline const Popularity& popularityIn(Call& call) {
    return std::as_const(call.area()).state<Popularity>();
}

// A gift or egg on its way, or one that has arrived.
struct GiftGiven {
    std::string from, to;
    int id = 0;
    int64_t time = 0;
    RECORD(from, to, id, time)
};

// What made-up players have given each other after `since`, up to `until`.
std::vector<GiftGiven> giftsAmongMadeUp(const Call&, int64_t since, int64_t until);

// Counts those in, at most once an hour. Each night does so too.
void updatePopularity(Call&);
