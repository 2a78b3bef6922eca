#pragma once

#include <string_view>

#include "engine/base/Json.h"

// The four main stats, or a bonus to them.
struct MainStats {
    double attack = 0, defence = 0, hp = 0, mdefence = 0;

    // Reads "attack_add" and its three sisters; with the suffix "_add_pre", "attack_add_pre" and so on.
    static MainStats of(const Json& bonus, std::string_view suffix = "_add");
    void update(const Json& bonus, std::string_view suffix = "_add");  // takes those that are there

    MainStats& operator+=(const MainStats&);
    bool operator==(const MainStats&) const = default;
};
