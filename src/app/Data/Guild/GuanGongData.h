#pragma once

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// Today's donations to the guild, and their ranking. The session owns it.
class GuanGongData : public virtual Mortal {
public:
    struct Donations {
        void update(const Json& record);
        int64_t left() const { return day_max_donate_times - today_donate_times; }

        int64_t day_max_donate_times = 0, today_donate_times = 0;
    };

    GuanGongData();

    void setGuanGongInfo(const Json& guild);  // from "donate_system", when it is there
    const Donations& getGuanGongInfo() const { return donations_; }
    bool getGuanGongRed() const { return donations_.left() > 0; }

    void setDonateOrderInfo(const Json& ranking) { ranking_ = ranking; }
    const Json& getDonateOrderInfo() const { return ranking_; }  // "total"

private:
    Donations donations_;
    Json ranking_;
};
