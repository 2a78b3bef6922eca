/*
 * Launches a normal attack and steers it each tick at where its target now stands.
 */
#include "app/scenes/Fight/Effects/Bullet.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

void Bullet::init() {
    launch("attack", atker_->armature->scaleX, 1500);
}

void Bullet::tick(BaseSoldier& atker) {
    BaseSoldier* target = underAtker_.get();
    if (!target || target->getBDead() || !the<FightDirector>().getIsFightState()) return remove();
    if (!flyAt(*target, target->pos.x)) return;
    // Gone before the blow, so that it lands once.
    remove();
    target->doNormalBeaten(atker);
}
