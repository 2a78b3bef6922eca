#pragma once

#include "app/scenes/Fight/FightCommon/FightData.h"

// One rule for a whole battle: in some dungeons the enemies shrug off one kind of damage.
class BaseBFBuff {
public:
    enum CfgBFBuff { none, magicImmunity, physicalImmunity };  // other ids have no effect

    explicit BaseBFBuff(int buffId = none) : buffId_(buffId) {}
    int getBuffId() const { return buffId_; }

    // The last step of a direct hit on a unit of that side.
    double getHurt(double hurt, AtkType type, SoldierGroupType targetSide) const {
        const bool immune = (buffId_ == magicImmunity && type == AtkType::Magic) ||
                            (buffId_ == physicalImmunity && type == AtkType::Physics);
        return immune && targetSide == SoldierGroupType::Enemy ? 1 : hurt;
    }

private:
    int buffId_;
};
