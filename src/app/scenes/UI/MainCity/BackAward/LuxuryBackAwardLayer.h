#pragma once

#include "app/Common/Hub/ActivityPage.h"

// Two packs for a player who has come back: the first is a present, and then the second is for sale.
class LuxuryBackAwardLayer final : public ActivityPage {
public:
    explicit LuxuryBackAwardLayer(ActivityHost& host)
        : ActivityPage(host, "CSB/MainCity/Activity/LuxuryBackAwardLayer.csb") {}

private:
    void showEntry() override;
};
