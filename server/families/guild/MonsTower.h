#pragma once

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

    RECORD(floor, tomorrow, highest, wounds, fighters, score, best, spoils, queues)
};

MonsTower& towerOf(Call&, Guild&);

// The deeds, each the same for real and made-up members. They refuse before they change anything.
// Answers the share of the room that the fight has taken: of the present floor alone, and no more than was left.
double woundGuard(Call&, Guild&, const std::string& uid, std::string_view wow, int64_t dmg);
void chooseFloor(Call&, Guild&, const std::string& uid, int floor);
void applyForSpoil(Call&, Guild&, const std::string& uid, const std::string& item);
void withdrawFromSpoils(Call&, Guild&, const std::string& uid);
enum class SpoilAnswer { accepted, rejected };
void answerApplicant(Call&, Guild&, const std::string& uid, SpoilAnswer, const std::string& applicant);
void turnTower(Call&, Guild&);  // at midnight
