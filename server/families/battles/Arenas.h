#pragma once

#include "rules/battles/ArenaTraits.h"
#include "server/States.h"

struct Call;

// Units by "pos_1" to "pos_9"; an empty place is left out.
using Team = std::map<std::string, std::string>;

// Where a real player stands in the arenas, by their words. Today's challenges are counts in `Account::today`.
struct ArenaStandings {
    SAVED_AS("arenas")

    struct Fight {
        std::string uid;  // the other player
        int res = 0;
        int64_t up_rank = 0, fight_time = 0;
        RECORD(uid, res, up_rank, fight_time)
    };
    struct Challenge {
        int64_t id = 0;          // 0: none has been paid for
        std::string opponent{};  // empty until its battle starts
        Team team{};
        std::string paidFor{};  // the opponent whom the bans were for
        RECORD(id, opponent, team, paidFor)
    };
    struct Standing {
        int64_t rank = 0, bestRank = 0;  // 0 before the first visit
        std::vector<Team> defence;       // until the player sets one, the most grown heroes defend
        Team attack;
        std::vector<std::string> offer;  // as the player last saw it: he names an opponent by his place in it
        int64_t offeredAt = 0;           // the rank for which it was drawn
        std::string faced;               // the opponent whose card he saw last, where bans follow it
        int64_t next_fight_time = 0;
        Challenge challenge;
        int64_t lastChallengeId = 0;
        std::vector<Fight> fights;  // the latest first
        bool wasAttacked = false;   // since the player last read them
        Json untoldAward;           // only in older saves, which are read whole or not at all
        RECORD(rank, bestRank, defence, attack, offer, offeredAt, faced, next_fight_time, challenge, lastChallengeId,
               fights, wasAttacked, untoldAward)
    };

    std::map<std::string, Standing> of;
    RECORD(of)
};

// An area's ladders, by the arenas' words. A ladder is set up when its arena has its first visitor.
struct ArenaLadders {
    SAVED_AS("ladders")

    struct Ladder {
        std::vector<std::string> uids;  // the first rank first
        Amounts wins, losses;
        RECORD(uids, wins, losses)

        int64_t rankOf(std::string_view uid) const;  // 0 for one who isn't on it
        const std::string& uidAt(int64_t rank) const { return uids.at(size_t(rank - 1)); }
    };

    std::map<std::string, Ladder> of;
    RECORD(of)
};

// The ladder of the sender's area. It begins with the made-up players who may enter that arena, by their power.
ArenaLadders::Ladder& ladderOf(Call&, Arena);
