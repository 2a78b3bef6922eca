#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "app/Data/Campaign/Deck.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"

// A hero or leader who is about to take his place in a team, whatever he is read from.
struct Combatant {
    static std::optional<Combatant> own(const std::string& ucid, int slot);  // or `Deck::leader`
    static std::vector<Combatant> ofDeck(const Deck&);                       // the player's own
    // Another player's nine records by position, or none. Who can't be built is left out.
    static std::vector<Combatant> ofRecords(std::span<const Json>);

    bool leads() const { return info.infoType == InfoType::leader; }

    int slot;
    std::string unitId;  // "31_card", "a01"
    CardInfo info;
};
