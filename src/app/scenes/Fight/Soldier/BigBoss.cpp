/*
 * Sets up the proxies of a big boss and keeps them in step with him. His deadEv, reviveEv and
 * leaveField handle the proxies first and then run the Enemy version. The references are weak, so
 * each is tested before use.
 */
#include "app/scenes/Fight/Soldier/BigBoss.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"

// The boss must already stand on the grid, as his cell is read unchecked. In an edge row he gets
// two proxies, because the cell outside is skipped.
Soldiers BigBoss::setFakeBigBoss() {
    Soldiers placed;
    const Cell own = *cell();
    for (const int row : {own.y - 1, own.y, own.y + 1}) {
        const Cell before{own.x - 1, row};
        if (!before.onGrid()) continue;
        auto& proxy = parent()->add<FakeBigBoss>(*this);
        proxy.pos = FightData::getRealPos(before);
        proxies_.emplace_back(proxy);
        placed.push_back(&proxy);
    }
    return placed;
}

void BigBoss::deadEv() {
    for (const auto& proxy : proxies_)
        if (proxy) proxy->setBDead(true);
    Enemy::deadEv();
}

void BigBoss::reviveEv() {
    for (const auto& proxy : proxies_) {
        if (!proxy) continue;
        proxy->setBDead(false);
        the<FightDirector>().setSoldierInTeam(*proxy);
    }
    Enemy::reviveEv();
}

void BigBoss::leaveField() {
    for (const auto& proxy : proxies_)
        if (proxy) proxy->remove();
    Enemy::leaveField();
}

FakeBigBoss::FakeBigBoss(BigBoss& boss) : BaseSoldier(boss.initId, SoldierGroupType::Enemy) {
    parentBoss_ = &boss;
}

void FakeBigBoss::init() {
    BaseSoldier::init();
    equip({});
    // A nominal value: the overridden damage methods pass hits to the boss.
    hp = curHp = 100;
}

// Without its splash and its skill's id; and a skill that adds up what it has dealt counts nothing here.
double FakeBigBoss::underSkAtk(BaseSoldier& atker, const SkillHit& hit) {
    parentBoss_->underSkAtk(atker, {hit.attack, hit.atkType, hit.segRate});
    return 0;
}
