#pragma once

#include <optional>
#include <vector>

#include "app/Data/Campaign/Deck.h"
#include "engine/base/Weak.h"

// The guild's dragon pulse: the monsters in the field, and what the player's last fight there brought. The session
// owns it.
class LoongData : public virtual Mortal {
public:
    struct Monster {
        void update(const Json& record);

        int pos = 0;  // from 1 to 27
        std::string loong_monster;
        int loong_monster_type = 1;  // to 7
        int state = 1;               // 1: free to attack; else somebody fights it
    };
    struct Pulse {
        void update(const Json& loong_system);

        int64_t left_jiangjun_times = 0;
        std::vector<Monster> current_monster;
        std::optional<int64_t> box_coin;  // what the found box costs to open; none: it is empty

        // Of seeing through the enemy's hidden ranks.
        int64_t today_break_times = 0, break_coin = 0;
        Json break_award;
    };

    LoongData();

    void setLoongInfo(const Json& guild);
    const Pulse& getLoongInfo() const { return pulse_; }
    int64_t getLoongFightTime() const { return foughtToday_; }
    void setLaborDeck(const Deck& deck) { deck_ = deck; }
    const Deck& getLaborDeck() const { return deck_; }

    // What a fight or clear has found. The screen that shows the box takes its mark away.
    void setHasLoongBox(bool found) { hasBox_ = found; }
    bool getHasLoongBox() const { return hasBox_; }
    int64_t getLoongJiFen() const { return jifen_; }
    const Json& getLoongBoxAwardData() const { return boxAward_; }

    const Json& getLoongScoreData() const { return score_; }              // "next_cal_time", "now", "last", "history"
    const Json& getLoongScoreDetailData() const { return scoreDetail_; }  // of one guild: "total"

    struct Gate {
        bool open = false;
        std::string message;  // why not
    };
    static Gate isLoongOpen();
    static bool isRaidHour();
    int64_t fightsLeft() const;
    bool hasEnemiesLeft() const;  // whom nobody fights yet, here or on their way
    bool getLoongRed() const;

private:
    void takeFight(const Json& data);

    Pulse pulse_;
    int64_t foughtToday_ = 0, jifen_ = 0;
    Deck deck_;
    bool hasBox_ = false;
    Json boxAward_, score_, scoreDetail_;
};
