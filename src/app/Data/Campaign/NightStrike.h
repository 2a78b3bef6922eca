#pragma once

#include <array>
#include <vector>

#include "app/Data/Campaign/Deck.h"
#include "app/Data/Heroes/CardModule.h"
#include "engine/base/Color.h"

// What the server tells of the night strike, in which caravans are escorted and robbed. `AcheronData` keeps it.

// A caravan on the road.
struct Caravan {
    void update(const Json& record);

    std::string uid, name;  // of its owner
    int64_t end_stamp = 0;  // it arrives then
    std::string chest;
    int64_t chest_cnt = 0;
    std::string anim;  // the owner's figure
    std::string pic;   // of the chest
};

struct NightRoad {
    void update(const Json& block);

    std::vector<Caravan> opponents;  // the player's own too
    int64_t period = 0;              // minutes on the road
    int64_t left_escort_cnt = 0, full_escort_cnt = 0;
    int64_t left_strike_cnt = 0, full_strike_cnt = 0;
    std::vector<std::string> resData;  // the figures, each once
};

// Another player as a caravan's owner, its guard or the robber's accomplice.
struct StrikePlayer {
    void update(const Json& player);

    bool chosen() const { return !cardsData.empty(); }

    Json record;  // as in any list of players
    std::vector<CardModule> cardsData;
};

// The chest that the next caravan will carry, and who guards it.
struct EscortChest {
    void update(const Json& block);

    std::string chest;
    int64_t refresh_gold = 0, supreme_coin = 0;
    StrikePlayer guard;
};

// A caravan that the player looks at.
struct EscortDetails {
    void update(const Json& block);

    std::string escort_id, chest;
    bool attacked = false;  // he can't rob it (again)
    StrikePlayer target_info, guard_info, accomplice_info;
};

// What happened to the player's caravans, or to those that he robbed.
struct GrabRecord {
    void update(const Json& entry);

    Json record;
    int64_t time = 0;
    std::string timeText, msgText;  // "22:14:05", "Silver Chest x 1"
    Color msgColor;
};

// Nine battle records by position; empty where nobody stands, and all together for no team.
using StrikeTeam = std::vector<Json>;
