#pragma once

#include <string>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// The guild's tripod, the player's last prayer there, and the ranking of prayers. The session owns it.
class TripodData : public virtual Mortal {
public:
    struct Tripod {
        void update(const Json& record);

        int lv = 0;
        int64_t current_exp = 0, next_exp = 0, pray_times = 0;  // prayers left today
        double extra_food_rate = 0;
        Json week_best_pray;  // "name", "pray_name", "pray_list", "box"
    };

    TripodData();

    void setMyDingInfo(const Json& guild);  // from "tripod_system", when it is there
    const Tripod& getMyDingInfo() const { return tripod_; }
    bool getMyDingRed() const { return tripod_.pray_times > 0; }

    void setMyPrayInfo(const Json& result, const Json& award_show);
    const Json& getMyPrayInfo() const { return lastPray_; }  // "pray_name", "pray_list"; nothing before the first
    const std::string& lastAward() const { return lastAward_; }

    void setMyUnOrderInfo(const Json& ranking) { ranking_ = ranking; }
    const Json& getMyUnOrderInfo() const { return ranking_; }

private:
    Tripod tripod_;
    Json lastPray_, ranking_;
    std::string lastAward_;
};
