#pragma once

#include "app/scenes/Fight/PVP/PvpSoldier.h"

// A hero or the leader of another player.
class PvpEnemy final : public PvpSoldier {
public:
    PvpEnemy(std::string unitId, int statisticsTag)
        : PvpSoldier(std::move(unitId), SoldierGroupType::Enemy, statisticsTag) {}

    void addAnger(double points, EvenDead = EvenDead::no) override { PvpSoldier::addAnger(points); }
};
