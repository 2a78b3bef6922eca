#pragma once

#include "app/Common/Screens/CLayerBase.h"

// After a defeat in the modes that allow it: the army rises again for diamonds, with one of five bonuses, and dearer
// each time. Who declines is given the advice that ends the battle.
class SettleFailLayer final : public CLayerBase {
public:
    SettleFailLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    bool letsTouchBelow(const Touch&) override { return !closing() && !isSending(Req::MainRevive); }
    void initAddProp(int bonus);
    void checkRevive();

    int addIndex = 0;  // the chosen bonus, from 1
};
