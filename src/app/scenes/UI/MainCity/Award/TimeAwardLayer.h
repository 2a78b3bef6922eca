#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Activities/ActivityEntry.h"

// The panel of the awards for time spent in the game: it pages through the chain, and claims the first.
class TimeAwardCellNode final : public CLayerBase {
public:
    explicit TimeAwardCellNode(ActivityEntry chain) : CLayerBase{{.bDark = true}}, chain_(std::move(chain)) {}

    void feed(int64_t secondsLeft);

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void cbRefused(Request) override;
    void addIndx(int pages);
    void showWait();
    void claim();

    ActivityEntry chain_;
    int page_ = 0;
    int64_t secondsLeft_ = 0;
};

// Its button in the city, with the time to the next award. It is hidden until a chain has come, and removes itself for
// good when the last award has been claimed.
class TimeAwardLayer final : public UiNode {
public:
    TimeAwardLayer() : UiNode("CSB/MainCity/Activity/TimeAwardButton.csb") {}

    Callback<> onClaimed;

private:
    void initUI() override;
    void infoUpdate();
    void showWardNode();

    int64_t secondsLeft_ = 0;
    Weak<TimeAwardCellNode> panel_;
    Handle leaving_;
};
