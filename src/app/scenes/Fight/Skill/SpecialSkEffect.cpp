/*
 * Plays a skill's animation once as a separate node and feeds its frame events back into the
 * caster's skill handling. The events go to the stored target or, without one, to the opponents in
 * the node's cell.
 */
#include "app/scenes/Fight/Skill/SpecialSkEffect.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

bool isOfPet(const SkillRecord& skill) {
    return skill.skId.view().ends_with("_pet");
}

}  // namespace

SpecialSkEffect::SpecialSkEffect(Params params) : params_(std::move(params)) {}
SpecialSkEffect::~SpecialSkEffect() = default;

std::string SpecialSkEffect::fileOf(const BaseSoldier& caster, const SkillRecord& skill) {
    return ArmatureFile::skill(isOfPet(skill) ? skill.skId.view() : caster.id);
}

void SpecialSkEffect::init() {
    const BaseSoldier* caster = params_.atker.get();
    Figure& figure = add<Figure>(caster ? fileOf(*caster, params_.cfgSk) : "");
    // Mirrors the animation with the caster.
    if (caster) figure.scaleX = caster->armature->scaleX;
    figure.onFrameEvent = [this](const std::string& events) { onFrameEvent(events); };
    figure.onComplete = [this](const std::string&) {
        // Called before the node is removed, because the callback belongs to it.
        params_.onEnd();
        remove();
    };
    figure.play(isOfPet(params_.cfgSk) ? "attack" : "skill" + std::to_string(params_.cfgSk.skIdx), Figure::Loop::once);
}

void SpecialSkEffect::onFrameEvent(const std::string& events) {
    const FightDirector& director = the<FightDirector>();
    BaseSoldier* caster = params_.atker.get();
    // The caster is held weakly, so its object may be gone while the animation runs on; later
    // events are then ignored.
    if (!caster || !director.getIsFightState()) return;
    const auto dispatch = [&](BaseSoldier* target) {
        caster->getBaseSkill().triggerSkill(params_.cfgSk, events, target, FromEffect::yes);
    };
    if (!params_.bNotarget) return dispatch(params_.unAtker.get());
    // A node off the grid dispatches nothing.
    if (const std::optional<Cell> cell = FightData::getFTPos(pos))
        for (BaseSoldier* opponent : director.getOneRectAllOpp(*cell, *caster)) dispatch(opponent);
}
