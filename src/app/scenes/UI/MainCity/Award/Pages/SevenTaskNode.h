#pragma once

#include "app/Common/Hub/ActivityPage.h"

// The tasks of the first week: a tab for each day, with three tasks. Those of a later day can only be looked at.
class SevenTaskNode final : public ActivityPage {
public:
    explicit SevenTaskNode(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Activity/SevenTaskNode.csb") {}

private:
    void initUI() override;
    void showEntry() override;
    void showTask(int place, const ClaimRow&);

    int day_ = 1;
};
