#pragma once

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// The fortune jackpot: its record, what the last roll won, and its red dot. The session owns it.
class ZhaoCaiData : public virtual Mortal {
public:
    ZhaoCaiData();

    // "show_max" (-1: nothing is left to roll), "cost_coin", "left_cnt" and "tips". Nothing keeps the last record.
    void setInfo(const Json& record) { info_ = record.orElse(info_); }
    const Json& getInfo() const { return info_; }
    void setResultInfo(int64_t coins) { won_ = coins; }
    int64_t getResultInfo() const { return won_; }
    void setRed(bool on = false) { red_ = on; }
    bool getRed() const { return red_; }

private:
    Json info_ = Json::object();
    int64_t won_ = 0;
    bool red_ = false;
};
