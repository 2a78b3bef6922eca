#pragma once

#include "app/Common/Hub/ActivityPage.h"

// A page that is a list of its entry's rows, in the node "list" of its layout. After each redraw the list stands at
// the row that is next to be done, or stays where it is while the row that was last claimed can be claimed again.
class ClaimListPage : public ActivityPage {
public:
    static constexpr float rowHeight = 190;

    ClaimListPage(ActivityHost& host, std::string_view layout, std::string_view rowLayout)
        : ActivityPage(host, layout), rowLayout_(rowLayout) {}

protected:
    void initUI() override;
    void showEntry() override;

    virtual void showRow(const Ui& cell, const ClaimRow&) = 0;
    virtual int firstRowShown() const { return firstRowThat(&ClaimRow::claimable); }
    // The first such row, else the first that is still ahead, else the top.
    int firstRowThat(const std::function<bool(const ClaimRow&)>&) const;
    Node* firstClaimButton() const;  // of the rows in view, for a guide to point at

    GridView* list_ = nullptr;

private:
    bool lastIsClaimable() const;

    std::string rowLayout_;
};

// The parts that rows of awards share.
namespace ClaimRows {

ButtonLook claimLook(bool live);  // a grey one still sounds, and answers

// The stamp "isHave" on a claimed row; else a button in "btnNode", which claims or says that it is too early.
void showClaim(const Ui& cell, const ClaimRow&, Callback<> claim);
void showAwards(const Ui& cell, const ClaimRow&);  // as a strip, in "awards"
// "now" and what follows it, centred in "progress"; green once it has reached `need`.
void showProgress(const Ui& cell, std::string_view before, int64_t now, int64_t need, std::string_view unit = {});

}  // namespace ClaimRows
