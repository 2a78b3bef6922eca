#pragma once

#include "server/families/guild/Guilds.h"

// A guild's tripod. Members throw six dice before it, for gifts to themselves and for the guild's name.
struct Tripod {
    SAVED_AS("guildTripod")

    using Faces = std::vector<int>;
    struct Throw {
        std::string uid;
        Faces faces;
        RECORD(uid, faces)
    };

    int lv = 1;
    int64_t exp = 0;                                      // within the level
    int64_t score = 0;                                    // of this week
    Throw best;                                           // of this week; without faces while nobody has prayed
    std::map<std::string, Faces, std::less<>> bestToday;  // by member
    RECORD(lv, exp, score, best, bestToday)
};

// The rarity of a throw, and the key of its row among "throws": "222" for three pairs.
std::string throwKind(const Tripod::Faces&);
// One prayer of a member, real or made up. Answers what it has shown.
Tripod::Faces pray(Call&, Guild&, const std::string& uid, Random& dice);
