/*
 * Plays one of two animations of the same figure, with number pictures put on its bones, then
 * removes itself and calls back. Both public methods go through play() and changeBone().
 */
#include "app/scenes/Fight/Fuzion/RoundAnim.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "engine/base/Format.h"
#include "engine/figure/Figure.h"

void RoundAnim::init() {
    armature_ = &add<Figure>(ArmatureFile::common("Round"));
}

void RoundAnim::playRoundAnim(int round, Callback<> done) {
    play("RoundA", std::move(done));
    changeBone("Z3", round);
}

void RoundAnim::showVSNum(int won, int lost, Callback<> done) {
    play("RoundAA", std::move(done));
    changeBone("Z1", won);
    changeBone("Z2", lost);
}

void RoundAnim::play(std::string_view animation, Callback<> done) {
    armature_->onComplete = [this, done](const std::string&) {
        // The banner is taken away before the callback, which may clear the fight or begin it.
        remove();
        done();
    };
    armature_->play(animation, Figure::Loop::once);
}

void RoundAnim::changeBone(std::string_view boneName, int number) {
    Bone* bone = armature_->bone(boneName);
    // A missing bone costs only its number; the animation and the callback go on.
    if (!bone) return;
    bone->setDisplay(1, formatText("Img/Fight/roundNum/Round%d.png", number));
    bone->force(1);
}
