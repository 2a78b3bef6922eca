#pragma once

#include "app/Data/Arena/ArenaData.h"
#include "app/Data/Rules/StuffInfo.h"

// The single arena. A friendly fight borrows its start.
class PvpData final : public ArenaData {
public:
    // Bands 1 to 10 are single ranks, 11 is ranks 11 to 50, and 12 is ranks 51 to 200.
    struct WeekBand {
        int64_t week_award = 0;
        std::vector<StuffInfo> awardData;  // heroes first, then by quality
    };

    PvpData();

    bool isOpen() const override;
    void setPvpData(const Json& data) { takeReply(data); }

    const Deck& getMyDefendDeck() const { return defendDeck_; }
    const Deck& getMyAttackDeck() const { return attackDeck_; }
    void initMyAttackDeck(Deck deck) { attackDeck_ = std::move(deck); }

    void setStartInfo(const Json& start);
    const Json& getOppLeaderInfo() const { return oppLeader_; }  // his battle record
    const BattleTeam& getOppDeckInfo() const { return oppDeck_; }

    void setFriendUid(std::string uid) { friendUid_ = std::move(uid); }
    const std::string& getFriendUid() const { return friendUid_; }

    const StuffInfo& getWeekAwardShowInfo() const { return weekShow_; }
    const std::vector<WeekBand>& getWeekAwardInfo() const { return weekBands_; }  // the best first

private:
    void takeResult(const Json& result) override;
    void takeDecks(const Json& record) override;

    Deck defendDeck_, attackDeck_;
    Json oppLeader_;
    BattleTeam oppDeck_;
    std::string friendUid_;
    StuffInfo weekShow_;
    std::vector<WeekBand> weekBands_;
};
