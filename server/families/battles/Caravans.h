#pragma once

#include "rules/battles/NightStrikeRules.h"
#include "server/Call.h"

// A caravan that a lord has sent through the night.
struct Escort {
    // A made-up lord who is going to fall upon it.
    struct Raid {
        int64_t at = 0;
        std::string uid;
        int64_t seed = 0;
        RECORD(at, uid, seed)
    };

    std::string owner, guard, chest;  // no guard: ""
    int64_t sent = 0, end = 0;
    int64_t factor = 1;               // 2 when it was sent while awards were doubled
    int64_t robbed = 0;               // how often
    Amounts battles{};                // until when a chest is kept back for a robber who fights for it
    std::set<std::string> robbers{};  // the real players who have tried
    std::vector<Raid> raids{};        // the earliest first
    RECORD(owner, guard, chest, sent, end, factor, robbed, battles, robbers, raids)

    static constexpr int64_t mostRobberies = NightStrikeRules::chestsSent - NightStrikeRules::chestsSafe;

    int64_t chestsLeft() const { return (NightStrikeRules::chestsSent - robbed) * factor; }
    bool canLoseAnother(int64_t now) const {
        const auto fights = std::ranges::count_if(battles, [now](const auto& battle) { return battle.second > now; });
        return robbed + fights < mostRobberies;
    }
};

// The caravans of an area's real players until their chests are paid, and those of made-up lords that a player has
// attacked.
struct Caravans {
    SAVED_AS("caravans")
    std::map<std::string, Escort> of;  // by their ids
    RECORD(of)
};

std::string caravanId(const Escort&);
// All that travel at the moment, by their ids, with those of the made-up lords: one of each owner.
std::map<std::string, Escort> caravansOnRoad(Call&);
// One that isn't worse than the present, if there is any.
std::string drawChest(const Call&, Random&, std::string_view present = {});
