#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// What a daily trial or its sweep has yielded: up to two things, whose counts run up by the VIP level's bonus.
class ActivityDungeonResult final : public AwardWindow {
public:
    explicit ActivityDungeonResult(Of of) : AwardWindow(of) {}

private:
    void initUI() override;
    void showCounts(double shareOfBonus);
    void growBonus();

    std::vector<int64_t> counts_;
    int percent_ = 0;
    int ticks_ = 0;
};
