#pragma once

#include "server/States.h"

// How far a player has come in the courts of the god palace.
struct PalaceCourts {
    SAVED_AS("godPalace")

    std::map<std::string, std::set<std::string>, std::less<>> beaten{};  // the guards of those that aren't passed
    std::set<std::string, std::less<>> passed{};
    std::string earned{};  // whose box waits to be opened; there is only ever one
    int64_t factor = 1;    // of that box, as it was when its last battle began

    RECORD(beaten, passed, earned, factor)

    void close(const std::string& court) {
        passed.insert(court);
        beaten.erase(court);
        if (earned == court) earned.clear();
    }
};
