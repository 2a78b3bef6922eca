#pragma once

#include "engine/base/Random.h"
#include "server/Account.h"

// Gives an account that has only its leader and level what a player could have gathered by then: heroes and their gear,
// the leader's gear, gods, companions and looks. `zeal`, up to 1, is the share of it that this one has.
void makeUpCareer(Account&, const Content&, double zeal, Random dice);
