#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "app/Common/Hub/ActivityPage.h"
#include "app/Common/Screens/CLayerBase.h"

class ComStuffHead;
class Figure;

// A golden egg, around the foot that it stands on.
class SmashEggBtn final : public TapControl {
public:
    SmashEggBtn();

    void setHasGot(bool broken);
    void setBoxOpen(Callback<> done);  // it breaks, and stays so until it is told otherwise

private:
    void init() override;
    Rect touchArea() const override { return {{-35, 6}, {70, 90}}; }
    void pressChanged() override { setScale(pressed() ? 0.9f : 1); }

    Figure* egg_ = nullptr;
    Callback<> done_;
};

// What the points of the eggs buy.
class SmashEggExchangeLayer final : public CLayerBase {
public:
    SmashEggExchangeLayer(ActivityHost& host, ActivityEntry entry)
        : CLayerBase{{.bDark = true}}, host_(host), entry_(std::move(entry)) {}

    void show(const ActivityEntry&);

private:
    void initUI() override;
    void updateUI() override;

    ActivityHost& host_;  // which owns the page that opened it
    ActivityEntry entry_;
    Json lastClaimed_;  // the row's "award_id"
    GridView* list_ = nullptr;
};

// The golden eggs: six of them, and the six prizes that they hold in an order that nobody knows.
class SmashEggLayer final : public ActivityPage {
public:
    explicit SmashEggLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Activity/SmashEggLayer.csb") {}

private:
    void initUI() override;
    void showEntry() override;
    void requestRefused(Request) override {
        renews_ = false;
        enableBtn(true);
    }
    void smashEggAnim(Callback<> done) override;
    void enableBtn(bool);
    void smash(int egg);
    void smashAll();
    void buyHammers();
    void renew();
    int64_t diamondsIn(std::string_view cost) const { return entry_.value[cost]["coin"].toInt(); }

    std::vector<SmashEggBtn*> eggs_;
    std::vector<ComStuffHead*> prizes_;
    std::vector<TapControl*> buttons_;
    TapControl* renewal_ = nullptr;  // rests until the player has seen the new eggs
    bool renews_ = false;            // they have been asked for
    int smashId_ = 1;                // the egg that was last tapped, from 1
    Weak<SmashEggExchangeLayer> exchange_;
};
