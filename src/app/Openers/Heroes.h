#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Callback.h"

class Mortal;
struct StuffInfo;

// The popup that says where a thing is to be had. It shows the thing's `num_` as what the player owns.
struct GetWay {
    std::optional<int64_t> needed;
    std::optional<std::string> itemId;  // what a sweep that it leads to counts
    // Closes the opener's screens: when the player has left for a feature, or returns to the city from a room.
    Callback<> onJump;
};
void openGetWay(Mortal& opener, const StuffInfo&, GetWay = {});

// A hero's page of the book, for previews of awards: without the buttons that lead to its shards.
void openHeroBook(Mortal& opener, std::string_view cid);
