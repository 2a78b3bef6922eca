#pragma once

#include "app/scenes/Fight/FightCommon/FightData.h"

// One rule for a whole battle: in some dungeons the enemies shrug off one kind of damage, half of it, or whatever would
// hold them.
class BaseBFBuff {
public:
    enum CfgBFBuff { none, magicImmunity, physicalImmunity, magicHalved, physicalHalved, controlImmunity };

    explicit BaseBFBuff(int buffId = none) : buffId_(buffId) {}
    int getBuffId() const { return buffId_; }

    // The last step of a direct hit on a unit of that side.
    double getHurt(double hurt, AtkType type, SoldierGroupType targetSide) const {
        const bool immune = (buffId_ == magicImmunity && type == AtkType::Magic) ||
                            (buffId_ == physicalImmunity && type == AtkType::Physics);
        const bool halved = (buffId_ == magicHalved && type == AtkType::Magic) ||
                            (buffId_ == physicalHalved && type == AtkType::Physics);
        if (targetSide != SoldierGroupType::Enemy) return hurt;
        return immune ? 1 : halved ? hurt / 2 : hurt;
    }
    bool freesFromControl(SoldierGroupType side) const {
        return buffId_ == controlImmunity && side == SoldierGroupType::Enemy;
    }

private:
    int buffId_;
};
