#pragma once

#include "app/scenes/Fight/PVP/PvpSoldier.h"

// A hero or the leader of the player's side, in a battle that nobody steers.
class PvpArmy final : public PvpSoldier {
public:
    PvpArmy(std::string unitId, int statisticsTag)
        : PvpSoldier(std::move(unitId), SoldierGroupType::Army, statisticsTag) {}
};
