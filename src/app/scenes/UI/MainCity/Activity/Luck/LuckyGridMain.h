#pragma once

#include "app/scenes/UI/MainCity/Activity/Luck/LivelyPage.h"

class ComStuffHead;
class RunningLight;

// The lucky grid: nine prizes, each to be won once, and a light that hops over those that are left.
class LuckyGridMain final : public LivelyPage {
public:
    explicit LuckyGridMain(ActivityHost& host) : LivelyPage(host, "CSB/MainCity/Activity/LuckyGridMain.csb") {}

private:
    void initUI() override;
    void showEntry() override;
    bool isSpent() const;
    void roll();
    void renew();
    void runRollAction(Callback<> done) override;

    std::vector<ComStuffHead*> prizes_;
    RunningLight* light_ = nullptr;
};
