#pragma once

#include "server/States.h"

// What the players of an area share, such as a ladder: each feature's part is a `state<T>()`.
struct Area : States {
    std::string id;
    RECORD(id)
};
