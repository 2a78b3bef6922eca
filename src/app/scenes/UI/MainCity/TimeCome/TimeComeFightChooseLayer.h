#pragma once

#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Team setup for the timed trial: up to five heroes without their leader. Those whom the cycle doesn't favour fight at
// half strength, and bear a badge.
class TimeComeFightChooseLayer final : public FightChooseLayer {
public:
    TimeComeFightChooseLayer(const Json& room, const Json& cycle);

private:
    void saveAndStartFight() override;

    const Json cycle_;
};
