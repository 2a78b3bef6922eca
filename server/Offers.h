#pragma once

#include <functional>

#include "server/Account.h"

// Something that a player reaches, and then claims: a task, a milestone, a row of an event. What a screen lists, its
// red points, the claim itself and the letter with what was left unclaimed all follow from the same offers.
struct Offer {
    std::string id;
    Json award;
    bool reached = false;
    Json row{};                     // of the content, where that says more than the award
    std::function<Json()> state{};  // what the client is told besides; the red points of every reply don't ask
    int64_t fromDay = 0;            // of the first week
    bool missed = false, claimed = false;

    bool due() const { return reached && !claimed; }
    bool isGift() const { return due() && !row["cost"].exists(); }
};
using Offers = std::vector<Offer>;

// Rows whose id is what they ask for.
Offers milestonesOf(const Json& awards, int64_t reached);
// What is due of those that cost nothing. Whoever forgets offers sends it by `mailUnclaimed` first.
std::vector<Json> unclaimed(const Offers&);
// As the client's `ClaimRow` reads them.
Json rowsOf(const Offers&);
