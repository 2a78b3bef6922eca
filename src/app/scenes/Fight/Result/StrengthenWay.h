#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Ends a lost battle: it reports the loss, once, where the mode wants to hear of it, and then leaves, or leads straight
// to a screen where the army grows stronger.
class StrengthenWay final : public CLayerBase {
public:
    StrengthenWay() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    struct Advice;

    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    bool letsTouchBelow(const Touch&) override { return report_ != Report::underWay && !leaving_; }
    void sendFailRequest(const Advice*);
    void proceed();

    enum class Report { due, underWay, made } report_ = Report::due;
    const Advice* advice_ = nullptr;  // none: the player just leaves
    bool leaving_ = false;
};
