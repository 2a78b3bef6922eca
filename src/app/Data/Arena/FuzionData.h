#pragma once

#include <optional>

#include "app/Data/Arena/ArenaData.h"
#include "app/Data/Rules/ArenaUnlocks.h"

// The three-team arena, which the server calls "chaos". Its teams are counted from 1, hold no leader, and serve for
// defence and attack alike.
class FuzionData final : public ArenaData {
public:
    static constexpr int teams = 3;

    FuzionData();

    bool isOpen() const override { return fuzionGate.isOpen(); }
    bool getRedTip() const override;
    void setChaosData(const Json& data) { takeReply(data); }

    const Deck& getMyDefendDeckByIndex(int team) const { return myDeck_.at(team - 1); }
    std::optional<int> getTeamId(std::string_view ucid) const;
    Json defenceWith(int team, const Deck&) const;  // all three as they are sent, one of them replaced

    void setStartInfo(const Json& start);  // only the first team's figures join the preload list
    const std::array<BattleTeam, teams>& getOppDeckInfoArr() const { return enemyDeckArr_; }

private:
    void takeDecks(const Json& record) override;

    std::array<Deck, teams> myDeck_;
    std::array<BattleTeam, teams> enemyDeckArr_;
};
