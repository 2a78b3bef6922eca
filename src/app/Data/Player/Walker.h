#pragma once

#include <string>

class Json;

// A player who walks about in a place that many share, such as the guild's hall: how his leader looks there.
struct Walker {
    // From any server record of a player that has his look.
    static Walker of(const Json& player);

    std::string armatureId, lgwid, name, guild_name, useTitle, pet;
    bool isMe = false;
};
