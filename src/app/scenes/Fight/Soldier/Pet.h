#pragma once

#include "app/Common/Figures/PetFigure.h"
#include "app/scenes/Fight/Skill/Leader/BasePetSkill.h"

// The pet of a leader in battle, and his child. It casts its skill at a fixed period, counted in whole seconds.
class Pet final : public PetFigure {
public:
    explicit Pet(BaseSoldier& leader);  // whose stat sheet has one

    void setUpdateLock(bool locked) { updateLock_ = locked; }  // its count stands while he is dead or on his way

private:
    void init() override;

    BasePetSkill petSkill_;
    int time_ = 0;
    bool updateLock_ = false;
};
