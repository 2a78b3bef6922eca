#pragma once

#include "app/Common/Hub/ClaimList.h"

// The awards for the player's levels.
class PlayerUpAwardLayer : public ClaimListPage {
public:
    explicit PlayerUpAwardLayer(ActivityHost& host, std::string_view layout = "CSB/MainCity/Award/ListPage.csb")
        : ClaimListPage(host, layout, "CSB/MainCity/Award/PlayerUpLv.csb") {}

protected:
    void showRow(const Ui& cell, const ClaimRow&) override;
};

// The same for those who have bought the fund, under its banner and, until then, its buy button.
class GrowthFundLayer final : public PlayerUpAwardLayer {
public:
    explicit GrowthFundLayer(ActivityHost& host) : PlayerUpAwardLayer(host, "CSB/MainCity/Award/GrowthFund.csb") {}

private:
    void showEntry() override;
    void showRow(const Ui& cell, const ClaimRow&) override;
    int firstRowShown() const override { return firstRowThat(&ClaimRow::can_get); }
    void buy();
};
