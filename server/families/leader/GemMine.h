#pragma once

#include "server/States.h"

// A player as a miner of gems.
struct Miner {
    SAVED_AS("miner")

    int lv = 1;
    int64_t exp = 0;  // within the level
    int64_t freeDigs = 0, lastRecovery = 0;

    RECORD(lv, exp, freeDigs, lastRecovery)
};
