#pragma once

#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// The player's team for a robbery. It is the campaign's, and what he changes here holds there too.
class NightGrabChooseLayer final : public FightChooseLayer {
public:
    NightGrabChooseLayer() : FightChooseLayer({.dungeonType = DungeonType::NightStrike}) {}

private:
    void saveAndStartFight() override;
};
