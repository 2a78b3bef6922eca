#pragma once

#include "rules/guild/TowerRules.h"
#include "server/families/guild/Guilds.h"

// How far a guild has come in the monster tower. It ends with the guild.
struct MonsTower {
    SAVED_AS("monsTower")

    struct Fighter {
        int64_t attacks = 0, dmg = 0;
        RECORD(attacks, dmg)
    };

    int floor = 0, tomorrow = 0;                                          // 0: `towerOf` has yet to begin it
    int highest = 0;                                                      // of those that it has cleared
    std::vector<int64_t> wounds;                                          // of each room's guard
    std::map<std::string, Fighter, std::less<>> fighters;                 // of this day
    int64_t score = 0, best = 0;                                          // of this day, and of the best one
    Amounts spoils;                                                       // that nobody has been given
    std::map<std::string, std::vector<std::string>, std::less<>> queues;  // who waits for each, the first first
    Amounts heldBack;                                                     // fights of made-up members, for a late mate

    RECORD(floor, tomorrow, highest, wounds, fighters, score, best, spoils, queues, heldBack)
};

// What a player keeps to himself, whatever his guild.
struct TowerChallenges {
    SAVED_AS("tower")

    struct Box {
        std::string box_id;     // none: the place is empty
        int64_t open_time = 0;  // 0: it waits to be unlocked
        RECORD(box_id, open_time)
    };

    int64_t left = 0, bought = 0;  // of those that are left; midnight takes the others
    int64_t lastStep = 0;
    int64_t freeBoxAt = 0;
    std::vector<Box> boxes = std::vector<Box>(TowerRules::boxSlots);
    Json decks = Json::object();  // by the room's number

    RECORD(left, bought, lastStep, freeBoxAt, boxes, decks)
};

MonsTower& towerOf(Call&, Guild&);
bool isTowerOpenFor(const Call&, const Guild&);
Guild& climbingGuild(Call&);            // the sender's; refuses while its tower is closed to it or to him
int64_t towerPeriodOf(const Content&);  // after which a challenge comes back, and the free box

// The deeds, each the same for real and made-up members. They refuse before they change anything.
// Answers the share of the room that the fight has taken: of the present floor alone, and no more than was left.
double woundGuard(Call&, Guild&, const std::string& uid, std::string_view wow, int64_t dmg);
void chooseFloor(Call&, Guild&, const std::string& uid, int floor);
void turnTower(Call&, Guild&);  // at midnight
