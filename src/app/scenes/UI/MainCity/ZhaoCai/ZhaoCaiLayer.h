#pragma once

#include "app/Common/Screens/CLayerBase.h"

class Figure;
class Particles;
class ZhaoCaiRoll;

// The fortune jackpot: a roll for diamonds wins a number of them, which is revealed digit by digit, from the units on.
// It can't be left in between.
class ZhaoCaiLayer final : public CLayerBase {
public:
    ZhaoCaiLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void showDownTime();
    void roll();
    void doRollNum();
    void reveal(int place, int64_t digits);
    void doParticle();
    void cbRequest(Request, const Json&) override { doRollNum(); }
    void cbRefused(Request) override { rolling_ = false; }
    void tellOpener() override;
    bool letsTouchBelow(const Touch&) override { return !closing() && !rolling_; }

    Figure* horse_ = nullptr;
    ZhaoCaiRoll* roller_ = nullptr;
    Particles* burst_ = nullptr;
    bool rolling_ = false;  // from the request to the last digit
};
