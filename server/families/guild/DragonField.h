#pragma once

#include "server/families/guild/Guilds.h"

// A guild's field of the dragon pulse: who stands there, and what the members have earned in this period.
struct DragonField {
    SAVED_AS("guildDragonField")

    struct Monster {
        int pos = 0;          // from 1 to 27
        int kind = 6;         // from 1 to 7
        std::string id;       // a row of the monsters' table
        std::string fighter;  // who fights it, if any, and until when
        int64_t until = 0;
        RECORD(pos, kind, id, fighter, until)
    };
    int64_t raid = 0;  // the day on which those that stand there came
    int64_t wave = 0;  // how many have come
    std::vector<Monster> monsters;
    Amounts points;  // of this period, by member
    RECORD(raid, wave, monsters, points)

    int64_t score() const;
};

// How the guilds of an area stood when the last period ended, and the best that each has ever done.
struct DragonBoards {
    SAVED_AS("dragonBoards")

    struct Standing {
        std::string guid, name, leader;
        int64_t score = 0;
        Amounts points;
        RECORD(guid, name, leader, score, points)
    };
    std::vector<Standing> last, history;  // the best first
    RECORD(last, history)
};

// The field at the moment of `call.now`: closed, it is empty; open, the fights that are over have ended, and when
// nobody was left the next wave has come.
DragonField& fieldOf(Call&, Guild&);
// Fills free places with so many of each kind.
void placeWave(const Call&, const Guild&, DragonField&, const Json& wave);
// A member's victory over the monster at that index. Answers the row of its kind.
Json beat(Call&, Guild&, const std::string& uid, size_t index);

// His fights of today: how many are left, and one more.
int64_t dragonFightsLeft(const Call&, const Guild&, std::string_view uid);
void useDragonFight(const Call&, Guild&, std::string_view uid);
