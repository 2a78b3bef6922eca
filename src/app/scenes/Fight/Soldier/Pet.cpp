#include "app/scenes/Fight/Soldier/Pet.h"

#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

const auto& petOf(const BaseSoldier& leader) {
    return *leader.getFightFactor().petSkillData().begin();
}

}  // namespace

Pet::Pet(BaseSoldier& leader) : PetFigure(petOf(leader).first, [&leader] { return leader.armature; }), owner_(leader) {}

void Pet::init() {
    PetFigure::init();
    const auto period = int(petOf(owner_).second.cooldown);
    every(1, [this, period] {
        if (!updateLock_ && period > 0 && ++time_ % period == 0) playArmatureAnim("attack");
    });
}
