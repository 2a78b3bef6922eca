#pragma once

#include "app/Common/Hub/ActivityPage.h"

// A notice with its dates, a hero, and a button that leads to what it speaks of.
class GoToWhereLayer final : public ActivityPage {
public:
    explicit GoToWhereLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Activity/GoToWhereLayer.csb") {}

private:
    void showEntry() override;
    void goToWhere();
};

// A picture, and a button to the top-up screen.
class BackChargeLayer final : public ActivityPage {
public:
    explicit BackChargeLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Activity/BackChargeLayer.csb") {}

private:
    void initUI() override;
};

// A picture, and what followers are given in two places.
class ConcernGiftLayer final : public ActivityPage {
public:
    explicit ConcernGiftLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Activity/ConcernGiftLayer.csb") {}

private:
    void showEntry() override;
    void showGifts(std::string_view path, const Json& award);
};
