/*
 * Plays the leader's attack figure once and turns its frame events into damage, at a rate looked
 * up by his id and a running segment number.
 */
#include "app/scenes/Fight/Skill/LeaderShot.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/Stats/Damage.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

LeaderShot::LeaderShot(BaseSoldier& owner, BaseSoldier& underAtker) : owner_(owner), underAtker_(underAtker) {}

void LeaderShot::init() {
    Figure& figure = add<Figure>(ArmatureFile::skill(owner_->id));
    figure.scaleX = owner_->armature->scaleX;
    figure.onFrameEvent = [this](const std::string&) { strike(); };
    figure.onComplete = [this](const std::string&) { remove(); };
    figure.play("attack", Figure::Loop::once);
}

// The first hit asks for segment 0, which no table has: it is a whole one.
void LeaderShot::strike() {
    BaseSoldier *owner = owner_.get(), *target = underAtker_.get();
    // Visibility serves as a latch: once the owner is gone or the target is no longer valid, later
    // events deal nothing, though the node stays until its animation completes.
    visible = visible && owner && HFunc::isSoldierValid(target);
    if (!visible) return;
    const double rate = AtkSegmentCfg::getRate(owner->id, segment_++);
    owner->getBaseGift().checkAttack(*target);
    target->doNormalBeaten(*owner, rate);
}
