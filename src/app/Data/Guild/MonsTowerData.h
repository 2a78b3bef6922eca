#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Data/Campaign/Deck.h"
#include "app/Data/Rules/StuffInfo.h"
#include "app/Data/Rules/Timers.h"
#include "engine/base/Json.h"
#include "engine/base/Weak.h"
#include "rules/guild/TowerRules.h"

// What a chest of the tower is, by the table of chests.
struct TowerBoxInfo {
    std::string wowBoxId_, img_, name_;
    int64_t unlockHour_ = 1;
    int floor_ = 1, quality_ = 1, num_ = 1;
    int64_t awardNum_ = 0;

    StuffInfo stuff() const;  // among other awards
};

// As the chest buttons show a slot.
enum class TowerBoxState {
    empty,
    locked,  // while another one unlocks
    ready,   // to be unlocked
    recharging,
    unlocking,
    openable,
};

// The guild's monster tower: its rooms and the player's chests there, the running battle and what the last one brought,
// the spoils and the rankings. The session owns it.
class MonsTowerData : public virtual Mortal {
public:
    static constexpr int slots = TowerRules::boxSlots;  // beside the free chest, which is slot 0

    struct Room {
        void update(const Json& record);

        std::string wow, title;
        std::string limit;         // who may fight there; of the first room only
        std::string effect, desc;  // the condition that holds there
        double progress = 0;       // up to 1
        int category = 0;          // the `CountryType` whose heroes hit harder there
        double category_up = 0;    // by so much
        Deck deck;                 // the player's last
    };
    struct Tower : ComFunc::TowerChallenges {
        void update(const Json& info);

        int64_t start_time = 0, end_time = 0;  // of today's opening
        int floor = 0, max_floor = 0, tomorrow_floor = 0;
        double total_progress = 0;  // up to 1
        std::vector<Room> monster_info;
        Json record;
    };
    struct Box {
        void update(const Json& record);

        std::string box_id;
        std::optional<int64_t> open_time;  // none: the slot is empty; 0: it waits to be unlocked
    };

    MonsTowerData();

    void setTowerInfo(const Json& mons_tower_info);  // nothing changes nothing
    bool isKnown() const { return tower_.has_value(); }
    Tower& getTowerInfo();  // its challenges grow by `updateChallengeTime`
    const Tower& getTowerMons() const { return tower_ ? *tower_ : none_; }
    const Room* getTowerMonsDataById(int number) const;  // from 1

    const Box& getTowerBox(int slot) const;
    TowerBoxState getTowerBoxState(int slot) const;
    bool isTowerBoxUnlocking() const;
    std::optional<int64_t> getTowerBoxOpenTime(int slot) const { return getTowerBox(slot).open_time; }
    bool checkTowerBoxFull() const;
    bool isTowerOpen() const;          // it closes at night
    static bool mayEnter(int number);  // the first room is the officers'
    bool hasRoomLeft() const;          // for him on this floor
    bool checkTowerRedTip() const;
    static int64_t getCostByTime(int64_t seconds) { return TowerRules::priceOf(seconds); }
    static TowerBoxInfo getTowerBoxInfo(std::string_view boxId);

    // The battle.
    void setTowerStartInfo(const Json& start);
    int64_t getFightCountTime() const { return fightTime_; }
    int64_t getCurTowerBossHp() const { return bossHp_; }
    void setCurMonsData(const Room& room) { current_ = room; }
    const Room& getCurMonsData() const { return current_; }
    const std::string& getCurWOWID() const { return current_.wow; }
    const std::string& getTowerAwardBox() const { return newChest_; }  // empty when none was won
    Json getTowerAwardOther() const { return awards_[0].orElse(Json::object()); }

    const Json& getSpoilData() const { return spoils_; }
    const Json& getTowerTopData() const { return top_; }
    const Json& getTowerGuildTop() const { return guildTop_; }

private:
    std::optional<Tower> tower_;
    Tower none_;
    Box free_;
    std::vector<Box> boxes_;

    int64_t fightTime_ = 120, bossHp_ = 0;
    Room current_;
    std::string newChest_;
    Json awards_, spoils_, top_, guildTop_;
};
