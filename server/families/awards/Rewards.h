#pragma once

#include "server/Account.h"

// The free meals that the player has had. They turn over at five in the morning.
struct Meals {
    SAVED_AS("meals")
    std::set<std::string> taken;
    RECORD(taken)
};

// What the award hub remembers. A claim is "type/id".
struct Rewards {
    SAVED_AS("rewards")
    std::set<std::string> claimed, claimedThisMonth, claimedToday;
    int64_t month = 0;                            // of `claimedThisMonth`, counted from the year 0
    int64_t firstDay = 0, lastDay = 0, days = 0;  // on which the player has come
    bool hasFund = false, hasRated = false;
    Amounts lastDayOfCard;
    RECORD(claimed, claimedThisMonth, claimedToday, month, firstDay, lastDay, days, hasFund, hasRated, lastDayOfCard)
};

// The card, "month" or "year", pays its allowance from today on; one that runs is lengthened.
void startCard(Account&, const Content&, std::string_view card);
