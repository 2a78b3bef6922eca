#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Data/Campaign/Deck.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"

// A hero or leader who is about to take his place in a team, whatever he is read from.
struct Combatant {
    static std::optional<Combatant> own(const std::string& ucid, int slot);  // or `Deck::leader`
    static std::vector<Combatant> ofDeck(const Deck&);                       // the player's own
    static std::vector<Combatant> ofRecords(const BattleTeam&);  // another player's; who can't be built is left out

    bool leads() const { return info.infoType == InfoType::leader; }

    int slot;
    std::string unitId;  // "31_card", "a01"
    CardInfo info;
};
