#pragma once

#include <string>
#include <vector>

#include "rules/Requests.h"

enum class Arena { single = 1, warlords, fuzion };  // one team with its leader; nine positions; three teams

// What a later arena asks of a player for whom the first is open.
struct ArenaEntry {
    int needLv = 0, needHeroNum = 0;
};
inline constexpr ArenaEntry warlordsEntry{45, 5}, fuzionEntry{60, 15};

// All that tells the arenas apart on the wire. Stores, screens and handlers are written once, and read this.
struct ArenaTraits {
    static const ArenaTraits& of(Arena);

    std::string word;  // of the record in a reply, of the red point, and of the deck type of a player's card
    Request info, setDefence, refresh, resetCooldown, buy, start, end, top50, records;

    // The fields of other players: in the offer, and on their cards.
    std::string rank, offerPower, cardPower, wins, losses, cardDeck;
    std::string ownPower;  // of the player's record

    std::string purchaseKind, resetPrice;  // in rules/Prices.h; in the main configuration
    std::string shop, rules;
    std::vector<std::string> rankAward;
    std::string fightAward;
};
