#pragma once

#include "server/States.h"
#include "server/records/Rows.h"

// The area's lottery. Each good is raffled in numbered cycles: whoever buys the last share of one has it drawn, and the
// next begins. It belongs to one window of the event, and what isn't full by its end is paid back.
struct Lottery {
    SAVED_AS("lottery")

    struct Purchase {
        std::string uid;
        int64_t at = 0, first = 0, count = 0;  // the numbers follow each other
        RECORD(uid, at, first, count)
    };
    struct Cycle {
        std::string good;
        int64_t number = 0, taken = 0;
        int64_t ended = 0, hit = 0;  // when, and the number that won: both 0 while it is open
        std::vector<Purchase> purchases;
        RECORD(good, number, taken, ended, hit, purchases)

        const Purchase* winner() const;
        int64_t sharesOf(std::string_view uid) const;
    };
    struct Win {
        std::string good;
        int64_t cycle = 0, at = 0;
        RECORD(good, cycle, at)
    };
    struct Wins {
        std::vector<Win> latest;
        RECORD(latest)
    };

    static constexpr int64_t firstNumber = 10'001;

    int64_t window = -1;     // the event's number; -1: none is open
    int64_t closesAt = 0;    // its end, as of the last look
    int64_t caughtUpTo = 0;  // up to which the made-up players have bought
    int64_t nextDraw = 0;    // when they will fill a cycle that a real player has a share of; 0: none such
    std::map<std::string, int64_t> latest;  // the newest cycle of each good
    Rows<Cycle> cycles;                     // by idOf
    Rows<Wins> wins;                        // by uid, of real players; they outlast the window
    RECORD(window, closesAt, caughtUpTo, nextDraw, latest, cycles, wins)

    static std::string idOf(std::string_view good, int64_t cycle);
};
