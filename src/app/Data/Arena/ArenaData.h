#pragma once

#include "app/Data/Campaign/Deck.h"
#include "engine/base/Weak.h"
#include "rules/battles/ArenaTraits.h"

// The player's standing in one arena.
struct ArenaRecord {
    bool known = false;  // the server has sent it
    int64_t user_rank = 0, fight_cnt = 0, free_cnt = 0, next_fight_time = 0;
    std::string unfought;  // the uid of an opponent whose challenge is paid for, and whose battle never began
    int64_t strength = 0;  // of the defence
    Json award;            // of that rank
    Json defend_deck;      // the heroes to show: a list, by position, or a list for each team
    Json pos_strength;     // by position, in the nine-position arena
};

// What the stores of the three arenas share: the player's record, the opponents on offer, the start of the current
// battle and the red tip. The session owns them. Only replies change a defence.
class ArenaData : public virtual Mortal {
public:
    static ArenaData& of(Arena);

    const ArenaTraits& traits() const { return traits_; }
    virtual bool isOpen() const = 0;

    const ArenaRecord& getBaseInfo() const { return record_; }
    const Json& getAward() const { return record_.award; }
    int64_t challengesLeft() const;

    const Json& getOpponentFirst() const { return opponentFirst_; }  // only to be looked at
    const Json& getOpponentList() const { return opponentList_; }

    // The result of the last start that wasn't busy: "fight_uuid", "name", "lv", "leader_id".
    const Json& getStartInfo() const { return startInfo_; }

    void setRedTip(bool on) { redTip_ = on; }
    virtual bool getRedTip() const { return redTip_ && isOpen(); }

protected:
    explicit ArenaData(Arena);

    void takeReply(const Json& data);
    virtual void takeResult(const Json&) {}
    virtual void takeDecks(const Json& record) = 0;
    // Clears what the last battle has left in `DungeonData`. False for an opponent who is busy.
    bool beginStart(const Json& start);
    static void preloadHeroes(const BattleTeam&);

    Json startInfo_;

private:
    const ArenaTraits& traits_;
    ArenaRecord record_;
    Json opponentFirst_, opponentList_;
    bool redTip_ = false;
};
