/*
 * Plays the effect of the god weapon's skill and calls doShenSkill at the moment it should land.
 * The constructor fixes position, shape and animation name; playStart and stop handle the aura of
 * a dash, and playShot the other effects. The strike comes once per shot, however many targets
 * show the effect.
 */
#include "app/scenes/Fight/Skill/Leader/ShenSkillAnim.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr int effectZ = 1000, auraZ = 1111;
constexpr double hitDelay = 0.2;

// The leader may be gone, or the fight over, by the time the delay ends.
void land(BaseSoldier* leader) {
    if (leader && the<FightDirector>().getIsFightState()) leader->getBaseSkill().doShenSkill("ATTACK~BUFF");
}

}  // namespace

ShenSkillAnim::ShenSkillAnim(BaseSoldier& leader) : owner_(leader), file_(ArmatureFile::skill(leader.id)) {
    const SkillRecord* skill = leader.getBaseSkill().getShenSkill();
    const LeaderInfo* info = leader.getFightFactor().getLeaderInfo();
    // The position stays 0, which matches no case, so nothing will play.
    if (!skill || !info) return;
    animPos_ = skill->animPos;
    shaper_ = ComFunc::getIsShaper(info->shaper);
    // Position 2 with effect level 3 gives "skill423".
    animation_ = "skill4" + std::to_string(animPos_) + std::to_string(skill->effectLv);
}

void ShenSkillAnim::playStart() {
    if (animPos_ != dash || shaper_) return;
    auto& aura = owner_.armature->add<Figure>(file_);
    aura.z = auraZ;
    aura.play(animation_, Figure::Loop::forever);
    aura_ = aura;
}

void ShenSkillAnim::playShot(const std::optional<Soldiers>& oppArr) {
    if (animPos_ == onTargets && oppArr) playOnTargets(*oppArr);
    if (animPos_ == alongRow) playAlongRow();
    // A missing list becomes an empty one, because playOnTargets sets off the strike even with
    // nobody to show it on.
    if (animPos_ == dash && shaper_) playOnTargets(oppArr.value_or(Soldiers()));
}

void ShenSkillAnim::stop() {
    if (aura_) aura_->remove();
}

void ShenSkillAnim::playOnTargets(const Soldiers& targets) {
    for (BaseSoldier* target : targets) {
        auto& effect = target->realBody().armNode->add<Figure>(file_);
        effect.z = effectZ;
        effect.scaleX = owner_.armature->scaleX;
        effect.onComplete = [&effect](const std::string&) { effect.remove(); };
        effect.play(animation_, Figure::Loop::once);
    }
    owner_.after(hitDelay, [this] { land(&owner_); });
}

void ShenSkillAnim::playAlongRow() {
    // Distances are mirrored for a leader who faces the other way. The effect hangs on his parent
    // and may outlive him, hence the weak pointer in the call.
    const auto ahead = [way = float(owner_.forward())](float distance) { return Point{way * distance, 0}; };
    auto& effect = owner_.parent()->add<Figure>(file_);
    effect.pos = owner_.pos + ahead(100) + Point{0, 50};
    effect.z = effectZ;
    effect.scaleX = owner_.armature->scaleX;
    effect.play(animation_);
    effect.run(seq(moveBy(hitDelay, ahead(800)), call([leader = Weak<BaseSoldier>(owner_)] { land(leader.get()); }),
                   moveBy(0.3, ahead(400)), removeSelf()));
}
