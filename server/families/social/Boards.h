#pragma once

#include "rules/Calendar.h"
#include "server/Routes.h"

// Weeks begin on Monday; 1970 began on a Thursday.
constexpr int64_t weekOf(int64_t moment) {
    return (Calendar::dayOf(moment) + 3) / 7;
}

// One place of a leaderboard.
struct Ranked {
    std::string uid;
    int64_t value = 0;
    Json more{};  // what the row shows beside the value
};

// The greatest value first; of equals, the lower uid.
void sortRanked(std::vector<Ranked>&);

// What the leaderboards that rank players have in common. A feature adds a board of its own as a row:
//     routes.boards.push_back({"who", "who_dungeon", [](Call& call) { return Boards::page(call, ranking(call)); }});
namespace Boards {

constexpr size_t shown = 50;

// The first ones' rows, and where the sender stands. `all` is in order; who has no place in it is unranked.
Json page(Call&, std::vector<Ranked> all);

}  // namespace Boards
