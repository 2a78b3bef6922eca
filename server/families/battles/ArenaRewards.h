#pragma once

#include "server/Account.h"
#include "server/Content.h"
#include "server/families/battles/Arenas.h"

// What ranks and wins in the arenas are worth.

// The first of the bands whose "to" reaches that rank; one without reaches all.
Json bandOf(const Json& bands, int64_t rank);

// Gives the rank, and the titles that go with it, in the arena of that word.
void setRank(Account&, const std::string& word, int64_t rank, const Content&);

// Pays the sender for a win that took him up so many ranks. The result of the reply shows it, so it is not among the
// reply's awards. The diamonds of a new best rank come by mail.
Json rewardWin(Call&, Arena, ArenaStandings::Standing&, int64_t climbed);

// Mails each player of the area the awards of the ranks that he holds, in all arenas.
void payDailyAwards(Call&);
