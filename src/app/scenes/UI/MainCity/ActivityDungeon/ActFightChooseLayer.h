#pragma once

#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Team setup for a daily trial: up to five heroes without their leader. Two trials admit only men or only women, in the
// two others enemies shrug off spells or blades, so the heroes who fare best are marked.
class ActFightChooseLayer final : public FightChooseLayer {
public:
    ActFightChooseLayer(int trialIndex, int difficulty);
};
