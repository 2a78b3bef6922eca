#pragma once

#include "app/Common/Hub/ActivityPage.h"

// The month's calendar of sign-in awards, and the three chests for the days signed.
class DailywardLayer final : public ActivityPage {
public:
    explicit DailywardLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Award/Dailyaward.csb") {}

private:
    void showEntry() override;
    void showTitle();
    void showDay(Node& slot, const ClaimRow&);
    void dayTapped(const ClaimRow&);
    void showChest(Node& holder, const ClaimRow&, int64_t threshold);
    void chestTapped(const ClaimRow&, int64_t threshold);
    int64_t signedCnt() const { return entry_.value["signed_cnt"].toInt(); }

    Weak<Node> preview_;  // of the chest that is held down
};
