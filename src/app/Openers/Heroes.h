#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Callback.h"

class Mortal;
struct StuffInfo;

// The popup that says where a thing is to be had.
struct GetWay {
    std::optional<int64_t> needed;
    std::optional<std::string> itemId;  // what a sweep that it leads to counts
    Callback<> onJump;                  // the player has left for one of those places
};
void openGetWay(Mortal& opener, const StuffInfo&, GetWay = {});
