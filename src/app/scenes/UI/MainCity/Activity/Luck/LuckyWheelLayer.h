#pragma once

#include "app/scenes/UI/MainCity/Activity/Luck/LivelyPage.h"
#include "app/scenes/UI/MainCity/Activity/Luck/RunningLight.h"

class ComStuffHead;

// The lucky wheel: twelve prizes in a ring, round which a light runs to the one that a spin has won.
class LuckyWheelLayer final : public LivelyPage {
public:
    explicit LuckyWheelLayer(ActivityHost& host) : LivelyPage(host, "CSB/MainCity/Activity/LuckyWheelLayer.csb") {}

private:
    void initUI() override;
    void showEntry() override;
    void cbRequest(Request, const Json&) override;
    void spinOnce();
    void spinMany();
    void rotateAnim(Callback<> done) override;
    void blink(int times, Callback<> then);

    std::vector<ComStuffHead*> prizes_;
    std::vector<RunningLight*> lights_;  // one on each prize
    RunningLight* light_ = nullptr;      // the one that runs
};

// How many spins to make at once, for how many diamonds and points.
class BuyWheelLayer final : public CLayerBase {
public:
    BuyWheelLayer(Json entry, WeakCallback<int64_t, Shown> onChosen)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          entry_(std::move(entry)),
          onChosen_(std::move(onChosen)) {}

private:
    void initUI() override;
    void updateUI() override;
    void choose(int64_t proposed);

    Json entry_;
    WeakCallback<int64_t, Shown> onChosen_;
    int64_t count_ = 0;
};
