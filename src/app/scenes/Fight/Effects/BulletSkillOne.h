#pragma once

#include "app/scenes/Fight/Effects/Projectile.h"
#include "app/scenes/Fight/Skill/SkillRecord.h"

// A skill on its way. It sets off the skill's effects when it reaches its target or, without one, the first opponents
// in its path. Its caster places it and gives it its first `update`.
class BulletSkillOne final : public Projectile {
public:
    BulletSkillOne(BaseSoldier& atker, SkillRecord skill, BaseSoldier* underAtker)
        : Projectile(atker, underAtker), cfgSkill(std::move(skill)), hasTarget_(underAtker) {}

private:
    void init() override;
    void tick(BaseSoldier& atker) override;
    void flyAhead(BaseSoldier& atker);
    void burst(BaseSoldier& atker, BaseSoldier* target);

    SkillRecord cfgSkill;
    bool hasTarget_;
    std::optional<Point> deept;  // where it ends; none: wherever its target is
};
