/*
 * Keeps the decks, the weekly awards and the current opponent of the single arena. Arena fights
 * and friendly ones start the same way: the reply updates the record, and then `setStartInfo`
 * takes the enemy team. `OtherModes` gives other code access to the decks and the friend's uid
 * without this class.
 */
#include "app/Data/Arena/PvpData.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"

PvpData::PvpData() : ArenaData(Arena::single) {
    the<Replies>().on(*this, {Req::PvpStartFight, Req::FriendFightStart}, [this](const Json& data) {
        setPvpData(data);
        setStartInfo(data["api_return"]);
    });
}

bool PvpData::isOpen() const {
    return ComFunc::checkOpen(Feature::pvp, Quiet::yes);
}

void PvpData::takeDecks(const Json& record) {
    // Each reply with a record replaces both decks, even an attack deck set by `initMyAttackDeck`.
    defendDeck_ = Deck::of(record["defend_pos_deck"]);
    attackDeck_ = Deck::of(record["attack_pos_deck"]);
}

void PvpData::takeResult(const Json& result) {
    if (result["show_week_award"].exists()) weekShow_ = ComFunc::getStuffInfoById(result["show_week_award"].toText());
    if (!result["week_award"].exists()) return;
    weekBands_.clear();
    for (const auto& [band, award] : result["week_award"].members()) {
        weekBands_.push_back({Json(band).toInt(), ComFunc::TidyAwardData(award)});
        // The pair compares cards before quality, so a card of quality 2 precedes an item of
        // quality 5. Equals keep their order.
        std::ranges::stable_sort(weekBands_.back().awardData, std::greater{},
                                 [](const StuffInfo& stuff) { return std::pair(stuff.isCard(), stuff.quality_); });
    }
    // The bands are keyed by text; sorting by number puts 2 before 10.
    std::ranges::sort(weekBands_, {}, &WeekBand::week_award);
}

void PvpData::setStartInfo(const Json& start) {
    DungeonData& dungeon = the<DungeonData>();
    oppDeck_ = Deck::mirrored(dungeon.setStartInit(start));
    startInfo_ = start;
    dungeon.meetTeam(oppDeck_);
    // The leader is the unit that has a "leader_id". A team without one clears `oppLeader_`, so
    // that no former opponent's leader lingers.
    const auto leader = std::ranges::find_if(oppDeck_, [](const Json& unit) { return unit["leader_id"].exists(); });
    oppLeader_ = leader == oppDeck_.end() ? Json() : *leader;
}

Deck OtherModes::getArenaDeck(ArenaDeck deck) {
    return deck == ArenaDeck::attack ? the<PvpData>().getMyAttackDeck() : the<PvpData>().getMyDefendDeck();
}

void OtherModes::setArenaAttackDeck(const Deck& deck) {
    the<PvpData>().initMyAttackDeck(deck);
}

void OtherModes::setDuelledFriend(const std::string& uid) {
    the<PvpData>().setFriendUid(uid);
}
