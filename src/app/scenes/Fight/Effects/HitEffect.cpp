/*
 * Picks the animation for a hit by its damage type and its source: a skill has one for each type,
 * an attack draws one of two. The base class then plays it.
 */
#include "app/scenes/Fight/Effects/HitEffect.h"

#include "app/Data/Rules/HFunc.h"

namespace {

std::string_view animationOf(AtkType type, HitEffect::By by) {
    const bool magic = type == AtkType::Magic;
    if (by == HitEffect::By::skill) return magic ? "SkillHitM" : "SkillHitP";
    if (HFunc::random(1, 2) == 1) return magic ? "MagicHit1" : "PhysicHit1";
    return magic ? "MagicHit2" : "PhysicHit2";
}

}  // namespace

// The empty function does nothing, but without one the spark would stay after its animation.
HitEffect::HitEffect(AtkType type, By by)
    : DoOneEffect("Img/Fight/armature/Common/bHit/bHit.ExportJson", animationOf(type, by), [] {}) {}
