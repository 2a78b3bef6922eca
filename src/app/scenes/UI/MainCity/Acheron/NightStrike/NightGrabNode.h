#pragma once

#include "app/Common/Screens/CLayerBase.h"

// A caravan that the player thinks of robbing, as `AcheronData` has it: its chest, and who travels with it. He may take
// an accomplice along. Tells its opener when there has been a battle.
class NightGrabNode final : public CLayerBase {
public:
    explicit NightGrabNode(int64_t arrival)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, arrival_(arrival) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;

    void askForAccomplice();
    void attack();

    int64_t arrival_;
};
