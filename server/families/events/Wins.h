#pragma once

#include "server/Events.h"
#include "server/people/People.h"

// What somebody has won or bought at an event of the area.
struct Win {
    int64_t at = 0;
    std::string name;
    Json award;  // a map of stuff
    RECORD(at, name, award)
};

// The record list of an event. The area's state keeps what real players have won; what the made-up ones have follows
// from their doings, each time that somebody looks.
using Wins = std::vector<Win>;

// What made-up players have done in that span, however long it is; and enough of an event to fill its list.
std::vector<Doing> allDoings(const Call&, const Habit&, int64_t since, int64_t until);
std::vector<Doing> latestDoings(const Call&, const Habit&, const Events::Window&);

void keepLatest(Wins&);                               // as many as the list shows
void noteWin(Wins&, const Call&, const Json& award);  // the sender's; the oldest are forgotten
Win winOf(const Call&, const Doing&, const Json& award);
// The latest of both, in order of time, as the client's stores read them: [{"name": ..., "award": {...}}].
Json latestOf(Wins, const Wins& others = {});
