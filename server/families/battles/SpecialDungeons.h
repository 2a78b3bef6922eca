#pragma once

#include "server/Call.h"

// How far a player has come in each special dungeon: the expedition's "who" and "mon", the timed trial "time" and the
// daily trials. The features that play them change their own world's course:
//     Course& course = call.account.state<SpecialDungeons>().worlds["who"];
struct SpecialDungeons {
    SAVED_AS("specialDungeons")

    struct Course {
        Json deck = Json::object();  // the saved team
        int64_t today_times = 0;     // gone at midnight
        int64_t last_win_times = 0;  // the moment of the last win
        Amounts has_play{};          // the rooms that were won, with their stars
        int64_t max_cross_step = 0;
        int64_t opened = 0;  // the game day on which it opened for the player
        RECORD(deck, today_times, last_win_times, has_play, max_cross_step, opened)
    };
    std::map<std::string, Course> worlds{};
    RECORD(worlds)
};

// Whether the sender may enter that world today, by its row of "sepcialdungeonworldconfig".
bool isOpenToday(Call&, const Json& world);

// For the leaderboards: the sender has beaten so many waves in a last stand.
void noteLastStand(Call&, int64_t waves);

// The reply's "special_dungeon". The client forgets its saved teams when one of these comes without it, so each family
// adds this after its own handler: DungeonInfo, NewDayInfo, BuyResetRoom, DungeonSpecialDungeonInfo, and start, end and
// sweep of any special dungeon.
void tellSpecialDungeons(Call&);
