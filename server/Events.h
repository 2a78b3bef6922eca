#pragma once

#include <optional>

#include "server/Call.h"

// The calendar of timed events: content/server/events.json.
//     if (Events::running(call, "time")) ...
//     battle.factor = Events::factorOf(call, "elite_dungeon");  // at the deed's start: it holds until the deed's end
namespace Events {

struct Window {
    int64_t start = 0, end = 0;  // runs from `start` up to, but without, `end`
    int64_t number = 0;          // of those that have been, from 0

    bool runsAt(int64_t moment) const { return start <= moment && moment < end; }
};

// The window of a row that runs, or else the next. None when its last is over, or its account's day hasn't come.
std::optional<Window> windowOf(const Json& row, const Account&, int64_t now);
// The same for an event of the calendar. In an area of full accounts it is held again as soon as its days are over, so
// that it always runs.
std::optional<Window> windowOf(const Content&, std::string_view event, const Account&, int64_t now);

// The event's row while it runs for the sender, with its "now_cycle"; else it doesn't exist.
Json running(const Call&, std::string_view event);
// By how much a feature's awards are multiplied now, or at another moment: 1, or what its double-award row says.
int64_t factorOf(const Call&, std::string_view feature, std::optional<int64_t> at = {});

// All windows, as the client is told them.
Json toldTo(const Call&);

}  // namespace Events
