#pragma once

#include "rules/StuffId.h"
#include "server/Call.h"

// A pool is a list of lots, {"weight": 30, "num": 5, "of": ["1_item", "2_item"]}: a lot is drawn by its weight, and
// then one of its ids. An id that begins with "@" stands for the list of that name under "lists" in draws.json, and may
// go on with an ending for each: "@rare heroes+_patch".
StuffCount drawFrom(Call&, const Json& pool);
std::vector<std::string> candidatesOf(const Content&, const Json& pool);  // each id once

// Draws from the "pool" of a draw's rules, and gives its "extra" for each; the player has made `before` such draws.
// Every "sure_every"-th comes from the pool "sure". His very first brings the hero "first", or, if he has him, a sure
// one.
void drawTimes(Call&, const Json& rules, int64_t count, int64_t before = 0);
