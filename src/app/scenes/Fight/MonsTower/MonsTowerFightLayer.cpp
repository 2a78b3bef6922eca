/*
 * Sets the stored wounds on a boss, measures what this attempt adds to them and reports the
 * difference. initNorEnemy() notes the health at the start, and both settleRequest() and the
 * closing dialog compare it with guardsHp().
 */
#include "app/scenes/Fight/MonsTower/MonsTowerFightLayer.h"

#include <cmath>

#include "app/Data/Guild/MonsTowerData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerFight.h"

Owned<FightLayer> makeMonsTowerFightLayer() {
    return make<MonsTowerFightLayer>();
}

void MonsTowerFightLayer::initArmy() {
    // The units must be placed before the room's bonus can be given to those of its category.
    NorFightLayer::initArmy();
    const MonsTowerData::Room& room = the<MonsTowerData>().getCurMonsData();
    for (BaseSoldier* unit : the<FightDirector>().getArmyArr())
        if (int(unit->getFightFactor().getCountryType()) == room.category)
            unit->getFightFactor().addAtkHurt(room.category_up);
}

void MonsTowerFightLayer::initNorEnemy() {
    NorFightLayer::initNorEnemy();
    // Without a boss both totals stay 0, and the harm reported is 0 too.
    if (!bossEnemy) return;
    initHp_ = the<MonsTowerData>().getCurTowerBossHp();
    // The full health is read from hp, which the wounds below don't change.
    totalHp_ = std::llround(bossEnemy->hp);
    bossEnemy->setCurrentHp(double(initHp_));
    bossEnemy->refreshCurrentHp();
}

int64_t MonsTowerFightLayer::guardsHp() const {
    return bossEnemy && !bossEnemy->getBDead() ? std::llround(bossEnemy->getCurrentHp()) : 0;
}

void MonsTowerFightLayer::settleRequest() {
    // From 9000 down to 6500 is a harm of 2500; healed up to 9500 it would be -500, and 0 is sent.
    const int64_t harm = std::max<int64_t>(initHp_ - guardsHp(), 0);  // he may have healed
    send(Req::GuildMonsEnd, {{"wow", the<MonsTowerData>().getCurWOWID()}, {"dmg", harm}});
}

void MonsTowerFightLayer::showSettleLayer(const Json&) {
    stopMieScale();
    open<MonsTowerBattleWin>(*this, MonsTowerBattleWin::Wounds{guardsHp(), totalHp_, initHp_});
}
