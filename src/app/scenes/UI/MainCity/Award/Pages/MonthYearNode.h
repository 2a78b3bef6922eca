#pragma once

#include "app/Common/Hub/ActivityPage.h"

// The month card and the year card: how long each still runs, and today's allowance or the way to buy it. The year
// card is offered only for a time.
class MonthYearNode final : public ActivityPage {
public:
    explicit MonthYearNode(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Award/MonthYearNode.csb") {}

private:
    struct Card;

    void showEntry() override;
    void showCard(const Card&, const ClaimRow&);
    void showOffer(const ClaimRow& year);
    void showYearPanel(bool);
};
