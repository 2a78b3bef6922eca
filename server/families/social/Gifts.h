#pragma once

#include "server/families/social/Popularity.h"

// The gifts and eggs of a real player, the latest first.
struct GiftRecords {
    SAVED_AS("gifts")

    std::vector<GiftGiven> received, sent;
    std::set<std::string> turns;    // whose turn has been today: each player's gift yields something once a day
    int64_t flowers = 0, eggs = 0;  // that the player's client has yet to show

    RECORD(received, sent, turns, flowers, eggs)
};

// Those that real players have given made-up ones lately.
struct GiftShelf {
    SAVED_AS("gift_shelf")
    std::vector<GiftGiven> gifts;  // the latest first
    RECORD(gifts)
};

// Hands it over: the receiver's records and popularity change. Who pays is the sender's affair.
void deliver(Call&, const GiftGiven&);
