#pragma once

#include <string>
#include <vector>

#include "rules/Requests.h"

enum class Arena { single = 1, warlords, fuzion };  // one team with its leader; nine positions; three teams

// All that tells the arenas apart on the wire. Stores and screens are written once, and read this.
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
