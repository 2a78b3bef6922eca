#pragma once

#include "app/scenes/Fight/Soldier/Enemy.h"
#include "app/scenes/Fight/Soldier/LeaderPilot.h"

// A hero of another player's team, in a battle that the player steers: the generals' pass and the night strike. He
// begins with the anger that the battle's layer gives him.
class KGEnemy : public Enemy {
public:
    KGEnemy(std::string unitId, int statisticsTag, double baseAnger = 0)
        : Enemy(std::move(unitId), statisticsTag), baseAnger_(baseAnger) {}

    void initCardInfo(const CardInfo&) override;

private:
    double baseAnger_;
};

// That team's leader.
class KGEnemyLeader final : public KGEnemy {
public:
    using KGEnemy::KGEnemy;

    void startFight(Start = Start::fresh) override;
    void addAnger(double points, EvenDead = EvenDead::no) override;

private:
    void init() override;

    LeaderPilot pilot_{*this, {.shen = 2400, .hu = 2800}};  // as soon as he may
};
