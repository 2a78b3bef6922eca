#pragma once

#include "app/Common/Hub/ClaimList.h"

// The achievements, from the top. One of them is reached by sharing a link through the phone's host.
class AchievementLayer final : public ClaimListPage {
public:
    explicit AchievementLayer(ActivityHost& host)
        : ClaimListPage(host, "CSB/MainCity/Award/ListPage.csb", "CSB/MainCity/Award/achievement.csb") {}

private:
    void showEntry() override;
    void showRow(const Ui& cell, const ClaimRow&) override;
    int firstRowShown() const override { return 0; }
    void share(const ClaimRow&);
};
