/*
 * Wraps a figure that ends by itself: the animation's completion or a given time leads to
 * endAfter(), which later calls the callback or removes the node.
 */
#include "app/Common/Figures/ComArmature.h"

namespace {
constexpr double outDelay = 0.01;
}  // namespace

void ComArmature::init() {
    passesOpacity = passesTint = true;
    armature_ = &add<Figure>(source_);
    armature_->onComplete = [this](const std::string&) {
        // In a play with a time, the animation's own end is ignored and only the time counts.
        if (!timed_) endAfter(outDelay);
    };
}

void ComArmature::playAnim(std::string_view animName, std::optional<double> time) {
    timed_ = time.has_value();
    armature_->play(animName);
    if (time) endAfter(*time);
}

void ComArmature::endAfter(double seconds) {
    // For one that stays nothing is scheduled, so its callback does not come either.
    if (life_ == Goes) after(seconds, [this] { callback_ ? callback_() : remove(); });
}
