/*
 * Adds starting anger to the enemy heroes and passes the leader's start and anger gains on to his
 * pilot, after the base class has dealt with them.
 */
#include "app/scenes/Fight/KillGeneral/KGEnemy.h"

void KGEnemy::initCardInfo(const CardInfo& info) {
    Enemy::initCardInfo(info);
    // Capped, so a large bonus can't begin above the full bar.
    resetAnger(std::min(baseAnger_, maxAnger));
}

void KGEnemyLeader::init() {
    KGEnemy::init();
    pilot_.readColours();
}

// A death has dropped his timers.
void KGEnemyLeader::startFight(Start start) {
    KGEnemy::startFight(start);
    if (!getBDead()) pilot_.startSkCD();
}

void KGEnemyLeader::addAnger(double points, EvenDead evenDead) {
    KGEnemy::addAnger(points, evenDead);
    pilot_.checkLeaderKongSkill();
}
