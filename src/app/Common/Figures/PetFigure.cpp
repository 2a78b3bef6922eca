/*
 * Keeps a pet's figure behind its owner and matches its animation. The owner's animations come in
 * through followOwner() and, apart from attacks, go on to playArmatureAnim(). Each animation begun
 * there also sends the pet to its place, worked out from where the owner looks at that moment. An
 * attack of the pet is not interrupted and turns to idle at its end.
 */
#include "app/Common/Figures/PetFigure.h"

#include <cmath>

#include "app/Common/Figures/ArmatureFile.h"

namespace {
constexpr Point behindOwner{115, 120};
constexpr double stepSpeed = 500;  // points a second
}  // namespace

PetFigure::PetFigure(std::string_view petId, OwnerArmature owner) : initId_(petId), ownerArmature_(std::move(owner)) {
    constexpr std::string_view prefix = "beauty_";
    // Turns "1_beauty_pet" into "1_pet", the form that the file's path is built from.
    if (const size_t at = initId_.find(prefix); at != initId_.npos) initId_.erase(at, prefix.size());
}

void PetFigure::init() {
    passesOpacity = passesTint = true;
    armature_ = &add<Figure>(ArmatureFile::pet(initId_));
    armature_->pos = {-behindOwner.x, behindOwner.y};
    armature_->onComplete = [this](const std::string& name) {
        if (name == "attack") playArmatureAnim("idle");
    };
    playArmatureAnim("idle");
}

void PetFigure::followOwner(std::string_view animation) {
    if (animation != "attack") playArmatureAnim(animation);
}

void PetFigure::playArmatureAnim(std::string_view name) {
    const std::string& now = armature_->animation();
    if (name == now || (now == "attack" && armature_->playing())) return;
    armature_->play(name == "attack" || name == "move" || name == "dead" ? name : "idle");
    stepBehindOwner();
}

void PetFigure::stepBehindOwner() {
    const Node* owner = ownerArmature_();
    if (!owner) return;
    const float facing = owner->scaleX > 0 ? 1 : -1;
    // The place lies on the side the owner looks away from. An owner with scaleX -1 looks right,
    // so the pet belongs at x -115; coming from 115, its way is -230 and takes 0.46 seconds.
    const float way = facing * behindOwner.x - armature_->pos.x;
    moveAction_.stop();
    // It looks where it walks, and takes on the owner's direction only on arrival.
    armature_->scaleX = way >= 0 ? -1 : 1;
    moveAction_ = armature_->run(
        seq(moveBy(std::abs(way) / stepSpeed, {way, 0}), call([this, facing] { armature_->scaleX = facing; })));
}
