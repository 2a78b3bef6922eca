#pragma once

#include "app/scenes/UI/MainCity/LaborUnion/ColorRanking.h"

// The guilds by this week's prayers, and the own guild's members by their best of today. It opens once
// `GuildAllPrayTop` is answered.
class MyUnTripodOrderLayer final : public ColorRanking {
public:
    MyUnTripodOrderLayer()
        : ColorRanking("CSB/MainCity/LaborUnion/Tripod/MyUnTripodOrderLayer.csb",
                       "CSB/MainCity/LaborUnion/Tripod/PrayerRow.csb", {}) {}

private:
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void fillMore(const Ui& row, int index) override;

    void orderBtnCb(bool today);
    void showOwnGuild(const Json& ranking);
    void showOwnBest(const Json& prayer);

    bool today_ = false;  // the members, not the guilds
    std::vector<Json> rows_;
};
