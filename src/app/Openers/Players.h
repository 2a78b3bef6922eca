#pragma once

#include <string>

#include "engine/base/Callback.h"

class Json;
class Mortal;

// What can be done with another player, from wherever he is shown: a chat line, a ranking, a guild, the map. `player`
// is any server record of him ("uid", "name", "leader_id", "shaper", "avatar_info"...). Never for the player himself:
// the caller asks. Each lies over its opener, takes all touches, and tells `onClose` that it is gone.

// The menu of all that follows, with adding him as a friend and, when the record has a guild's "gContent" and the
// player has no guild, with applying there.
struct PlayerMenu {
    std::string title{};    // in place of the player's name
    bool canBlock = false;  // with the entry that blocks him
    bool fromChat = false;  // beside the chat panel, with the entry that turns it to the private chat
    Callback<> onClose{};
};
void openPlayerMenu(Mortal& opener, const Json& player, PlayerMenu = {});

// His card. Given his name as well, it is the reduced one that only shows him, for those whom the player has met as an
// enemy in the dark.
struct PlayerCardView {
    std::string name{};
    Callback<> onClose{};
};
void openPlayerCard(Mortal& opener, const std::string& uid, PlayerCardView = {});

// These check their feature's lock themselves, with its toast.
void openGiftSender(Mortal& opener, const Json& player, Callback<> onClose = {});
void openEggSender(Mortal& opener, const Json& player, Callback<> onClose = {});
