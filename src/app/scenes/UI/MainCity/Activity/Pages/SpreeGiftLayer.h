#pragma once

#include "app/Common/Hub/ActivityPage.h"

class GodBoxBtn;

// Top-ups on several days in a row, as a track of chests with the award for the whole run at its end. One button claims
// whatever can be claimed first.
class SpreeGiftLayer final : public ActivityPage {
public:
    explicit SpreeGiftLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Activity/SpreeGiftLayer.csb") {}

private:
    void showEntry() override;
    void requestRefused(Request) override;

    void initGoldBox();
    void cbgodBoxBtn(size_t day);
    void showChargeLine();
    void showGitfHead();
    void showBar();
    void updateReceiveBtn();
    void claimFocus(size_t row);

    // Rows count from 1; the last is the award for the whole run.
    size_t days() const { return rows_.empty() ? 0 : rows_.size() - 1; }
    size_t getCanGetIndex() const;  // 0: nothing
    size_t focus() const;
    const ClaimRow* row(size_t number) const;

    std::vector<ClaimRow> rows_;
    std::vector<GodBoxBtn*> chests_;
    std::vector<Node*> badges_;  // by day; none for one that couldn't be claimed
};
