// What the pets cast in their leader's name. Value and buff time come from the companion's level.

#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"

namespace skills {

namespace {

// The absolute value makes a negative rate heal as well, and without a target nothing happens.
void mend(Cast& cast) {
    if (cast.target) cast.target->recoverHp(std::abs(cast.skill.valueRate));
}

// The centre is the current target's cell at that moment. Without a target or a cell the result is
// empty, rather than a block around no place.
Soldiers aroundCurrent(Cast& cast) {
    const std::optional<Cell> centre = cast.target ? cast.target->cell() : std::nullopt;
    return centre ? cast.range.getNear3p3Arr(centre) : Soldiers();
}

// Used for the buffs of 3_pet, which follow its attack: if the blow kills the target, its
// neighbours are still hit but none of them burns.
Soldiers aroundSurvivor(Cast& cast) {
    return cast.target && !cast.target->getBDead() ? aroundCurrent(cast) : Soldiers();
}

}  // namespace

SkillRows pets() {
    const Step atAnyOpponent = effectOn(area(&SkillRangeFunc::getRandomNumSoldier, 1));
    return {
        {.id = "1_pet", .shot = effectOn(area(&SkillRangeFunc::getSelfMinHpSolder)), .recover = mend},
        {.id = "2_pet",
         .buff = SkillBuff{BuffType::Mabi, 1},
         .values = {.buffRate = 0.7},
         .shot = atAnyOpponent,
         .attack = hit(current()),
         .buffs = current()},
        {.id = "3_pet",
         .buff = SkillBuff{BuffType::Burn, 3},
         .values = {.buffRate = 0.7},
         .shot = atAnyOpponent,
         .attack = hit(aroundCurrent),
         .buffs = aroundSurvivor},
    };
}

}  // namespace skills
