#pragma once

#include "app/Data/Arena/ArenaData.h"
#include "app/Data/Rules/ArenaUnlocks.h"

// The nine-position arena, which the server calls "war". No leader fights in it.
class WarlordsData final : public ArenaData {
public:
    WarlordsData();

    bool isOpen() const override { return warlordsGate.isOpen(); }
    void setWarlordsData(const Json& data) { takeReply(data); }

    const Deck& getMyDefendDeck() const { return defendDeck_; }
    // The defence without the banned heroes.
    const Deck& getMyAttackDeck() const { return attackDeck_; }
    void setAttackDeck(Deck deck) { attackDeck_ = std::move(deck); }

    void setStartInfo(const Json& start);
    Json getOppLeaderInfo() const { return {{"leader_id", startInfo_["leader_id"]}, {"lv", startInfo_["lv"]}}; }
    const BattleTeam& getOppDeckInfo() const { return oppDeck_; }

private:
    void takeDecks(const Json& record) override { defendDeck_ = Deck::of(record["defend_pos_deck"]); }

    Deck defendDeck_, attackDeck_;
    BattleTeam oppDeck_;
};
