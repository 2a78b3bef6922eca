/*
 * Flies a skill's projectile and sets the skill off where it arrives. init picks the flight by
 * caster and skill, and fixes the end point `deept` unless the projectile follows its target. Each
 * tick then flies at the target or, without one, straight ahead.
 */
#include "app/scenes/Fight/Effects/BulletSkillOne.h"

#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr float defaultDistance = 900;

struct Flight {
    std::string animation;
    bool homes = false;                // else it ends where its target stood at the launch
    float distance = defaultDistance;  // without a target
};

// The first match wins. Any other skill is named by its index, so index 2 gives "skill2", and
// doesn't follow its target.
Flight flightOf(std::string_view casterId, const SkillRecord& skill) {
    if (casterId == "11" && skill.skId == "11_a") return {"skill1", true};
    if (casterId == "11" && skill.skId == "11_b") return {"skill2", true, 2000};
    if (casterId == "10" && skill.skId == "21") return {"10skill3"};
    if (casterId == "a01") return {"skill7", true};
    if (casterId == "a02") return {"skill42", true};
    return {"skill" + std::to_string(skill.skIdx)};
}

}  // namespace

void BulletSkillOne::init() {
    const Flight flight = flightOf(HFunc::getDefaultLeaderIdByAnimId(atker_->id), cfgSkill);
    const float facing = atker_->armature->scaleX;
    if (cfgSkill.skId == "10_c" || cfgSkill.skId == "10_d")
        launch(flight.animation, atker_->isArmy() ? -1 : 1, 1000);
    else
        launch(flight.animation, facing, 1500);
    // A facing of 1 flies towards smaller x: from 1000 over 900 it ends at 100. For a homing
    // flight `deept` stays empty, and tick uses the target's present place.
    if (!hasTarget_)
        deept = Point{atker_->pos.x - flight.distance * facing, 0};
    else if (!flight.homes)
        deept = underAtker_->pos;
}

void BulletSkillOne::tick(BaseSoldier& atker) {
    if (!hasTarget_) return flyAhead(atker);
    BaseSoldier* target = underAtker_.get();
    if (!target) return remove();
    if (flyAt(*target, deept.value_or(target->pos).x)) burst(atker, target);
}

void BulletSkillOne::flyAhead(BaseSoldier& atker) {
    const Point way = *deept - pos;
    // At least 1, so that no division by zero happens at the end point.
    if (stepBy({stepLength() * way.x / std::max(1.f, way.length()), 0}, deept->x)) burst(atker, nullptr);

    // Read once, before a skill can change who is alive. Opponents standing over the caster are
    // struck as well as those at the projectile.
    const Soldiers opponents = atker.getSkRangeFunc().getAllOPPLiveArr(SkillRangeFunc::Obstacles::always);
    for (BaseSoldier* opponent : opponents) {
        if (!opponent->getMyRect().contains(atker.pos)) continue;
        remove();
        atker.getBaseSkill().triggerAttackSkill(cfgSkill, opponent);
    }
    for (BaseSoldier* opponent : opponents)
        if (opponent->getMyRect().contains(pos)) burst(atker, opponent);
}

void BulletSkillOne::burst(BaseSoldier& atker, BaseSoldier* target) {
    remove();
    atker.getBaseSkill().triggerSkill(cfgSkill, "ATTACK~BUFF", target);
}
