#pragma once

#include "app/Common/Hub/ClaimList.h"

// Awards for so many days on which the player has come: of his first week, and the base of the others.
class SevenLogonLayer : public ClaimListPage {
public:
    explicit SevenLogonLayer(ActivityHost& host) : SevenLogonLayer(host, "SevenLogonTip1") {}

protected:
    SevenLogonLayer(ActivityHost& host, std::string_view titleKey,
                    std::string_view layout = "CSB/MainCity/Award/ListPage.csb")
        : ClaimListPage(host, layout, "CSB/MainCity/Activity/dayByDayNode.csb"), titleKey_(titleKey) {}

private:
    void showRow(const Ui& cell, const ClaimRow&) override;

    std::string_view titleKey_;
};

class AddUpLayer final : public SevenLogonLayer {
public:
    explicit AddUpLayer(ActivityHost& host) : SevenLogonLayer(host, "allLogon") {}
};

class WeaponLayer : public SevenLogonLayer {
public:
    explicit WeaponLayer(ActivityHost& host) : SevenLogonLayer(host, "logonOrder") {}

protected:
    WeaponLayer(ActivityHost& host, std::string_view layout) : SevenLogonLayer(host, "logonOrder", layout) {}
};

// The same for an event that ends, with its countdown.
class WeaponLayerInTime final : public WeaponLayer {
public:
    explicit WeaponLayerInTime(ActivityHost& host) : WeaponLayer(host, "CSB/MainCity/Activity/TimedListPage.csb") {}

private:
    void showEntry() override;
};

// A hero for each of some days of the first week.
class SevenGachaLayer final : public ClaimListPage {
public:
    explicit SevenGachaLayer(ActivityHost& host)
        : ClaimListPage(host, "CSB/MainCity/Award/ListPage.csb", "CSB/MainCity/Activity/sevenGachaCellNode.csb") {}

private:
    void showRow(const Ui& cell, const ClaimRow&) override;
};
