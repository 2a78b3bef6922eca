#pragma once

#include "app/Common/Hub/ClaimList.h"

// How many days the award for the whole run takes, or that the event ends before.
std::string wholeRunText(const ActivityEntry&, int64_t days);

// Top-ups on several days in a row: a row for each day, and the award for the whole run. The two kinds count a day as
// finished, and word it, in ways of their own.
class SpreeCharge : public ClaimListPage {
protected:
    explicit SpreeCharge(ActivityHost& host)
        : ClaimListPage(host, "CSB/MainCity/Activity/SpreeChargeLayer.csb", "CSB/MainCity/Activity/dayByDayNode.csb") {}

    void showEntry() override;
    void showRow(const Ui& cell, const ClaimRow&) override;

    virtual bool isFinished(const ClaimRow& day) const = 0;
    virtual bool finalLooksLive() const = 0;
    virtual void describe(const Ui& cell, const ClaimRow& day, int number) const = 0;

    int dayCount() const { return int(entry_.myData.size()); }
    int finishedDays() const;

    ClaimRow final_;  // the last row of the entry, which the list leaves out

private:
    void initUI() override;
    void claimFinal();
};

class SpreeChargeLayer final : public SpreeCharge {
public:
    explicit SpreeChargeLayer(ActivityHost& host) : SpreeCharge(host) {}

private:
    bool isFinished(const ClaimRow& day) const override { return day["charged"].toInt() > 0; }
    bool finalLooksLive() const override { return finishedDays() == dayCount() && !final_.has_got; }
    void describe(const Ui& cell, const ClaimRow& day, int number) const override;
};

class SpreeChargeExLayer final : public SpreeCharge {
public:
    explicit SpreeChargeExLayer(ActivityHost& host) : SpreeCharge(host) {}

private:
    void showEntry() override;
    bool isFinished(const ClaimRow& day) const override { return day["need_charge"].toInt() <= 0; }
    bool finalLooksLive() const override { return final_.claimable(); }
    void describe(const Ui& cell, const ClaimRow& day, int number) const override;
    std::string dayTip(int number) const;
};
