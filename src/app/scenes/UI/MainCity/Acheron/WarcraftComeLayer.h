#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The monster lair. Its monsters have the player's level; a difficulty that he has won at that level opens the next,
// and is swept from then on. The device remembers which one he has chosen.
class WarcraftComeLayer final : public CLayerBase {
public:
    WarcraftComeLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void updateUI() override;
    void onEnter() override { updateUI(); }  // a battle is over
    void cbRequest(Request, const Json&) override;
    void choose(int difficulty);
    void goOut();

    int difficulty_ = 1;
};
