#pragma once

#include <cstdint>
#include <map>
#include <string>

// The ground that the random player has covered, and what he has never reached.
struct Census {
    using Counts = std::map<std::string, int64_t>;

    Counts taps;      // by role
    Counts requests;  // that the server has granted
    Counts refusals;  // what it has said instead, and over which screen
    Counts screens, waves;
    Counts steps;  // of the tutorial, where the pupil took over

    int64_t allTaps() const;
    void print() const;
};
