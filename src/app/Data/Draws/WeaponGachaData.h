#pragma once

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// The weapon draw: its record, what the last draw brought, and its red dot. The session owns it.
class WeaponGachaData : public virtual Mortal {
public:
    WeaponGachaData();

    void setGachaInfo(const Json& record) { info_ = record; }  // "is_free", "single_cost", "ten_cost", "can_get"
    const Json& getGachaInfo() const { return info_; }
    void setAwardShow(const Json& awardList) { awards_ = awardList; }
    const Json& getAwardShow() const { return awards_; }
    void setRed(bool on = false) { red_ = on; }
    bool getRed() const { return red_; }

private:
    Json info_, awards_;
    bool red_ = false;
};
