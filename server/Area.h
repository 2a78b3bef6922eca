#pragma once

#include "server/States.h"

// What the players of an area share, such as a ladder: each feature's part is a `state<T>()`.
struct Area : States {
    std::string id;
    int64_t caughtUpTo = 0;  // the moment up to which all that fell due has happened; 0 before the first request
    RECORD(id, caughtUpTo)
};
