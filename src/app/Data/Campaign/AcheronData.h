#pragma once

#include <map>
#include <optional>
#include <set>

#include "app/Data/Campaign/Deck.h"
#include "app/Data/Campaign/NightStrike.h"
#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"

// The player's course in a special dungeon: the expedition's "who" and "mon", the timed trial "time", and the daily
// trials "fly", "sky", "party" and "food".
struct SpecialDungeon {
    void update(const Json& record);

    int64_t today_times = 0;
    int64_t last_win_times = 0;  // server time of the last win
    int64_t max_cross_step = 0;  // of "who": the most groups of reinforcements that were beaten
    Json has_play;               // by room: its stars or, for "mon", true; a room that was never won isn't there
    Json record;                 // whole, for what only one dungeon's own screen reads
};

// What heroes and player gained for the stamina that a battle or sweep has cost.
struct StaminaBonus {
    void update(const Json&);

    std::optional<int64_t> leader_exp, card_exp, gold;
};

// The special dungeons with their saved teams, the spoils of the last battle or sweep there, and the night strike. The
// session owns it.
class AcheronData final : public virtual Mortal {
public:
    AcheronData();

    // The reply's "special_dungeon". Without one the records stay, but the saved teams are gone.
    void setAllInfo(const Json& block);
    const SpecialDungeon& getInfoById(std::string_view world) const;  // an untouched one where there is none
    bool canJoinById(std::string_view world) const { return canJoin_.contains(world); }  // it is open today

    // A world's saved team.
    Deck getMyDeck(std::string_view world) const;
    void setMyDeck(std::string_view world, const Deck& deck) { decks_.insert_or_assign(std::string(world), deck); }
    void setWarcraftDeck(const std::string& unit, int slot) { warcraftDeck_[slot] = unit; }
    void clearWarcraftDeck() { warcraftDeck_ = {}; }
    const Deck& getWarcraftDeck() const { return warcraftDeck_; }

    // The last battle or sweep, also of the guild's dragon pulse.
    void setAwardInfo(const Json& end);
    const std::vector<StuffInfo>& getAwardInfo() const { return awardList_; }  // the best first
    double getVipExtra() const { return vipExtra_; }                           // the factor of the VIP level's bonus
    int getTimeStar() const { return timeStar_; }
    const std::optional<StaminaBonus>& getStaminaBonus() const { return staminaBonus_; }

    // The heroes of the sent team whom the timed trial's rule weakens, by card id.
    void setTimeComeLimitDic(std::set<std::string, std::less<>> weakened) { weakened_ = std::move(weakened); }
    const std::set<std::string, std::less<>>& getTimeComeLimitDic() const { return weakened_; }

    bool getActivityRedTip() const;  // a daily trial has a try left and is rested
    bool getHTRedTip() const;        // of "who"
    bool getWarcraftRed() const;     // of "mon"

    // The night strike. What was never told is empty.
    const NightRoad& getNightInfo() const { return nightInfo_; }
    const EscortChest& getNightRefreshInfo() const { return escortChest_; }
    void setEscortHelp(const StrikePlayer& guard) { escortChest_.guard = guard; }
    const std::vector<StrikePlayer>& getEscortCandidatesInfo() const { return candidates_; }
    const EscortDetails& getEscortInfo() const { return escortInfo_; }
    void setEscortGrab(const StrikePlayer& accomplice) { escortInfo_.accomplice_info = accomplice; }
    const std::vector<GrabRecord>& getFindInfo() const { return records_; }  // the newest first
    const std::vector<StuffInfo>& getGrabResultInfo() const { return grabbed_; }
    bool getCanSend() const { return nightInfo_.left_escort_cnt > 0; }
    bool getCanGrab() const { return nightInfo_.left_strike_cnt > 0; }
    bool getIsSendIng() const;  // the player's own caravan is on the road
    bool getCrowMsgRedTip() const { return redMessages_; }
    bool getCrowCntRedTip() const { return redCount_; }
    bool getCrowRedTip() const { return redMessages_ || redCount_; }

    // The teams of the robbery that begins, nine records each by position, or none.
    const StrikeTeam& nightOppInfo() const { return owner_; }
    const StrikeTeam& nightOppGuardInfo() const { return guard_; }
    const StrikeTeam& nightAccompliceInfo() const { return accomplice_; }

private:
    void takeNightReplies();
    void setNightStartInfo(const Json& start);

    std::map<std::string, SpecialDungeon, std::less<>> worlds_;
    std::set<std::string, std::less<>> canJoin_;
    std::map<std::string, Deck, std::less<>> decks_;
    Deck warcraftDeck_;

    std::vector<StuffInfo> awardList_;
    double vipExtra_ = 1;
    int timeStar_ = 0;
    std::optional<StaminaBonus> staminaBonus_;
    std::set<std::string, std::less<>> weakened_;
    bool redWho_ = false, redMessages_ = false, redCount_ = false;

    NightRoad nightInfo_;
    EscortChest escortChest_;
    std::vector<StrikePlayer> candidates_;
    EscortDetails escortInfo_;
    std::vector<GrabRecord> records_;
    std::vector<StuffInfo> grabbed_;
    StrikeTeam owner_, guard_, accomplice_;
};
