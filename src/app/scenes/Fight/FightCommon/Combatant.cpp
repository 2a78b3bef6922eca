/*
 * Turns a deck or another player's records into a list of fighters, each with its slot, its
 * figure's id and its card info. Both ways go through the slots in set-up order, back row first,
 * so the list is not sorted by slot number. Places that yield nobody are skipped, and `slot` tells
 * where a fighter belongs.
 */
#include "app/scenes/Fight/FightCommon/Combatant.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightData.h"

// The leader has no card, so his marker is checked before the search. An id that matches none of
// the player's cards gives nothing.
std::optional<Combatant> Combatant::own(const std::string& ucid, int slot) {
    if (ucid == Deck::leader) return Combatant{slot, HFunc::getMyLeaderAnimIdByFashion(), CardInfo::ofMyLeader()};
    const CardModule* card = the<CardData>().getAllUserCardsByUcid(ucid);
    return card ? std::optional(Combatant{slot, card->cid_, CardInfo::ofCard(*card)}) : std::nullopt;
}

std::vector<Combatant> Combatant::ofDeck(const Deck& deck) {
    std::vector<Combatant> team;
    for (const int slot : FightData::slotsInSetUpOrder)
        if (const auto combatant = own(deck[slot], slot)) team.push_back(*combatant);
    return team;
}

std::vector<Combatant> Combatant::ofRecords(std::span<const Json> records) {
    std::vector<Combatant> team;
    if (records.empty()) return team;
    for (const int slot : FightData::slotsInSetUpOrder) {
        // Slots count from 1 and records from 0: slot 7 reads `records[6]`. A list that isn't
        // empty must therefore have all nine.
        const Json& record = records[size_t(slot - 1)];
        const std::string leaderId = record["leader_id"].toText(), cid = record["cid"].toText();
        // A leader's id goes before a card id. A record with neither a leader nor a known card
        // leaves its place empty.
        if (!leaderId.empty())
            team.push_back({slot,
                            HFunc::getLeaderAnimIdByFashion(leaderId, record["leader_fashion"].toText(),
                                                            record["shaper"].toText()),
                            CardInfo::ofLeaderRecord(record)});
        else if (the<DICT>().getBaseCardByCid(cid).exists())
            team.push_back({slot, cid, CardInfo::ofHeroRecord(record)});
    }
    return team;
}
