/*
 * Resolves the first pet skill in the leader's fight data once, at construction, and hands that
 * record to BaseSkill each time the pet strikes.
 */
#include "app/scenes/Fight/Skill/Leader/BasePetSkill.h"

#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/CfgSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/figure/Figures.h"

BasePetSkill::BasePetSkill(BaseSoldier& leader) : owner_(leader) {
    const auto& pets = leader.getFightFactor().petSkillData();
    if (pets.empty()) return;
    const auto& [petId, values] = *pets.begin();
    // "12_3" leads to the skill "12_pet". Without an underscore, or without such a skill, the time
    // stays 0; substr accepts npos, so the test can wait.
    const size_t underscore = petId.find('_');
    const auto skill = CfgSkill::getSkCfgById(SkillId(petId.substr(0, underscore) + "_pet"));
    if (underscore == petId.npos || !skill) return;
    skData_ = *skill;
    skData_.valueRate = values.valueRate;
    if (skData_.buff) skData_.buff->buffTime = values.duration;
    time_ = int(values.cooldown);
    the<Figures>().get(SpecialSkEffect::fileOf(leader, skData_));  // now, and not in the midst of the fight
}

void BasePetSkill::doPetSkill(std::string_view events) const {
    owner_.getBaseSkill().triggerSkill(skData_, events);
}
