#pragma once

#include "server/Events.h"
#include "server/Offers.h"

struct Area;

// An entry of the event hub. content/server/activities.json lists them in the hub's order, each with its badge, texts
// and rows, and content/server/events.json has the window of the same name. A row there is enough for whatever counts
// deeds or sells. Anything else is registered by its id, with what differs:
//     routes.activities["lucky_wheel"] = {.entry = tellWheel, .redPoint = hasFreeSpin};
struct Activity {
    // The record as the client's `ActivityEntry` reads it; none: it isn't listed now. By default its offers' rows as
    // "award", with "text" and "end_time". `Activities::entryOf` makes that one, to add to.
    std::function<Json(Call&, const Events::Window&)> entry{};
    // Whoever claims says so by `award_type`, and `Activities::claim` takes the offer. By default the rows of the
    // content.
    std::function<Offers(const Account&, const Content&, const Events::Window&)> offers{};
    // Besides what waits to be claimed.
    std::function<bool(const Account&, const Content&, const Area&)> redPoint{};
    // Once, for each player who was there while it ran: what goes to him by mail. By default all that is due.
    std::function<std::vector<Json>(Account&, const Content&, const Events::Window&)> ended{};
};

// How a player has taken part in one activity, from the start of its window.
struct Participation {
    int64_t start = 0, end = 0, number = 0;  // the window's
    bool looked = false;                     // at its page, which ends its "new" mark
    Amounts before{};                        // what he had done by then of what it counts
    Amounts taken{};                         // how often each of its rows was claimed or bought
    RECORD(start, end, number, looked, before, taken)

    Events::Window window() const { return {start, end, number}; }
};

struct Participations {
    SAVED_AS("activities")
    std::map<std::string, Participation, std::less<>> running;
    RECORD(running)
};

namespace Activities {

// None while it doesn't run for him.
const Participation* partOf(const Account&, std::string_view id);
// To change it; refuses then.
Participation& partOf(Call&, std::string_view id);
// The window of one that the hub lists for that player; else it refuses.
Events::Window windowOf(const Call&, std::string_view id);
// Its offers, as they stand for him; none while it doesn't run.
Offers offersOf(const Account&, const Content&, std::string_view id);
// The record that the hub's general pages read.
Json entryOf(Call&, std::string_view id);
// Gives the offer, once or as often as it may be had, for its "cost" if it has one. Where its award is a choice, the
// request's "item_id" says which.
void claim(Call&, std::string_view id, std::string_view offerId);
// The one that the request's "award_id" names, of an activity that the hub lists.
void claimInHub(Call&, std::string_view id);

}  // namespace Activities
