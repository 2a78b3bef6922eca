#pragma once

#include "engine/scene/Node.h"

// A player's title and guild, around the node. With both, they take turns.
class TitleNode final : public Node {
public:
    static std::string file();

    void show(std::string_view titleId, std::string_view guildName);  // "1_title"; either may be empty

private:
    Node& addTitle(std::string_view titleId);
    Node& addGuild(std::string_view guildName);
};
