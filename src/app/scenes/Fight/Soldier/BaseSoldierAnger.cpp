/*
 * Stores a soldier's anger, shows the army leader's on the layer, and spends a hero's full bar on
 * the Mie skill as soon as a gain allows it.
 */
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/AngerGet.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

void BaseSoldier::addAnger(double points, EvenDead evenDead) {
    if (bDead_ && evenDead == EvenDead::no) return;
    resetAnger(std::min(anger + points, maxAnger));
    checkReleaseAngerSkill();
}

void BaseSoldier::resetAnger(double to) {
    anger = to;
    if (getBArmyLeader()) layer().setAngerProgress(maxAnger > 0 ? anger / maxAnger : 0);
}

void BaseSoldier::addAngerByHarm(double harm, BaseSoldier* atker) {
    // Harm 50 on hp 200 is 25 percent; harm at or above hp counts as 100.
    const double percent = harm < hp ? harm / hp * 100 : 100;
    addAnger(percent * AngerGet::getHurtAnger());
    if (HFunc::isSoldierValid(atker)) atker->addAnger(percent * AngerGet::getDamageAnger());
}

void BaseSoldier::checkReleaseAngerSkill() {
    // Anger held back here stays at the cap, so a later addAnger tries again.
    if (anger < maxAnger || isArmy() || soldierType_ != SoldierType::Hero || !baseSkill_->getMieSkill()) return;
    if (getBSilence() || getMoveEventBlock() || help_ || !the<FightDirector>().getIsFightState()) return;
    resetAnger();
    checkReleaseMie();
}
