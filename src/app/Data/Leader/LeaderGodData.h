#pragma once

#include <optional>

#include "app/Data/Leader/LeaderGodModule.h"
#include "engine/base/Weak.h"

// The leader's god weapons, and the red dot that a new one raises. The session owns it.
class LeaderGodData : public virtual Mortal {
public:
    // What the player holds of all that god weapons are improved with.
    struct Materials {
        int64_t coin = 0, iron = 0, stone = 0, girlstone = 0;
    };

    LeaderGodData();

    const LeaderGodModule& getLeaderGInfo() const { return leaderInfo; }
    void setLeaderGInfo(const Json& block);

    void setRedTip(bool on) { redTip = on; }
    bool getRedTip() const;

    static Materials getUseItemNum();
    int64_t getNumByLgid(std::string_view lgId) const;

private:
    LeaderGodModule leaderInfo;
    bool redTip = false;
    std::optional<size_t> leadEqNum;  // how many there were after the last block
};
