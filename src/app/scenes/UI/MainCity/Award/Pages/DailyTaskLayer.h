#pragma once

#include "app/Common/Hub/ClaimList.h"

// The day's tasks, under the bar of the activity points that they bring, with its four chests.
class DailyTaskLayer final : public ClaimListPage {
public:
    explicit DailyTaskLayer(ActivityHost& host)
        : ClaimListPage(host, "CSB/MainCity/Award/DailyTask.csb", "CSB/MainCity/Award/PlayerUpLv.csb") {}

private:
    void showEntry() override;
    void showRow(const Ui& cell, const ClaimRow&) override;
    int firstRowShown() const override { return 0; }
    void showChest(int position);
    void jump(const std::string& ui);
    void share(const ClaimRow&);
};
