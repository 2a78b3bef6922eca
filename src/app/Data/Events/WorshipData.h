#pragma once

#include <array>
#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"

// The worship of the area's strongest lord: who he is, what it costs and brings, and his week's plan of boxes. The
// session owns it.
class WorshipData : public virtual Mortal {
public:
    static constexpr std::array<std::string_view, 3> myType{"copper", "silver", "gold"};  // the box levels

    // By box level.
    struct Costs {
        std::array<int64_t, 3> coins{99999, 99999, 99999};
        std::array<std::string, 3> items{"99999", "99999", "99999"};  // the box that stands for the level
    };
    struct Day {
        std::vector<StuffInfo> box;
        int day = 0;  // Monday is 1
    };

    WorshipData();

    void setInfo(const Json& record);  // nothing keeps the last one
    const Json& getInfo() const { return info_; }
    const std::vector<Json>& getOrderInfo() const { return top_; }  // player records, the first in rank first
    Json getSevenData() const { return info_["week_message"]; }

    Costs getCost() const;
    std::vector<StuffInfo> geOtherGet(std::string_view level) const;   // for each worshipper
    std::vector<StuffInfo> geWorshipId(std::string_view level) const;  // the box itself
    Day getWorshipDayData() const;
    int getWorshipSetDay() const;  // the first later day whose box may still be chosen; 0: none
    bool redTip() const;

private:
    Json info_ = Json::object();
    std::vector<Json> top_;
    std::string firstUid_;
};
