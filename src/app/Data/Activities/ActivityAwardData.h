#pragma once

#include "app/Data/Activities/ActivityEntry.h"
#include "engine/base/Weak.h"

// The standing awards of the award hub. Their order is worked out when the hub opens, and then kept, so that no row
// moves under the player's finger. The session owns it.
class ActivityAwardData final : public EntryStore, public virtual Mortal {
public:
    enum class Order { remembered, anew };

    ActivityAwardData();

    void setAllActivityInfo(const Json& data, Order);
    const std::vector<ClaimRow>& getDailyTaskBox() const { return dailyTaskBox_; }

    // Whether something waits on that page; for the meals and the tickets the client knows it by itself.
    bool isRed(std::string_view kind) const;
    bool isAnyRed() const { return getRedTip() || isRed("stamina_award"); }

private:
    ActivityEntry entryOf(const Json& element);
    int urgencyOf(const std::string& kind) const;

    std::vector<ClaimRow> dailyTaskBox_;
    std::vector<std::string> orderlist_;
};

// The awards for a player who has come back after a long absence. The session owns it.
class BackAwardData final : public EntryStore, public virtual Mortal {
public:
    BackAwardData();

    void setAllActivityInfo(const Json& data);  // each entry's `value` has the "end_time" of all
};
