#pragma once

#include "app/scenes/Fight/PVP/PvpSoldier.h"

// A hero or the leader of another player. While it lives, a ring on the ground tells it from the player's own.
class PvpEnemy final : public PvpSoldier {
public:
    PvpEnemy(std::string unitId, int statisticsTag)
        : PvpSoldier(std::move(unitId), SoldierGroupType::Enemy, statisticsTag) {}

    Figure* bottomPar = nullptr;

    void addAnger(double points, EvenDead = EvenDead::no) override { PvpSoldier::addAnger(points); }

private:
    void init() override;
    void deadEv() override;
    void reviveEv() override;
};
