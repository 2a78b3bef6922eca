#pragma once

#include "app/scenes/Fight/Soldier/BaseSoldier.h"

// In a namespace only for the linker: the local server, which is part of the same program, has an `Army` too.
inline namespace battle {

// A hero or the leader of the player's side. In the star-sign challenge, only heroes of the day's colour release skills
// by themselves.
class Army : public BaseSoldier {
public:
    Army(std::string unitId, int statisticsTag)
        : BaseSoldier(std::move(unitId), SoldierGroupType::Army, statisticsTag) {}

    bool checkKongSkRelease(KongSkillType, double param) override;

protected:
    bool judgeAttackBySkill() override;

private:
    bool passesCrystalGate() const;
};

}  // namespace battle
