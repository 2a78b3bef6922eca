#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Campaign/NightStrike.h"

// Prepares a caravan: the chest that it will carry, and who guards it. Tells its opener when one has been sent.
class NightSelectAwardNode final : public CLayerBase {
public:
    NightSelectAwardNode() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;

    void showRedCase(int grade);
    void refreshChest();
    void buyBest();
    void askForGuard();
    void gotoStartEscort();
    void startEscort();

    int shownGrade_ = 0;
    StrikePlayer guard_;  // as last shown: replies with another chest name none
};
