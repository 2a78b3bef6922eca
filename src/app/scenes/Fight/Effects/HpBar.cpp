/*
 * Draws a progress bar that is shown in full at each change and then fades out by itself. `setHp`
 * and `init` both go through `setHpOpacity`, which restarts the countdown and turns on `animate`;
 * that turns itself off once the bar is hidden.
 */
#include "app/scenes/Fight/Effects/HpBar.h"

#include <algorithm>

#include "app/Common/Labels/ComProgress.h"

namespace {

constexpr float barScale = 0.8f;

}  // namespace

void HpBar::init() {
    passesOpacity = true;
    bar_ = &add<ComProgress>("Img/Fight/bloodBg.png",
                             type_ == BarTypeRed ? "Img/Fight/blood2.png" : "Img/Fight/blood.png");
    bar_->passesOpacity = true;
    bar_->setScale(barScale);
    bar_->z = 10;
    setHpOpacity(4);
}

// The share is kept within 0 to 1, so healing past the maximum or a blow beyond death can't
// overdraw the bar.
void HpBar::setHp(double share) {
    share_ = std::clamp(share, 0.0, 1.0);
    bar_->setProgress(share_ * 100);
    setHpOpacity();
}

void HpBar::setHpOpacity(double fadeSeconds) {
    // Both are set, as `animate` takes the part gone from their ratio.
    fadeTime_ = timeLeft_ = fadeSeconds;
    visible = true;
    opacity = 255;
    setAnimating(true);
}

void HpBar::animate(double dt) {
    timeLeft_ -= dt;
    if (timeLeft_ <= 0) {
        visible = false;
        return setAnimating(false);
    }
    // Slowly at first, so that it can be read for most of its time.
    const double gone = 1 - timeLeft_ / fadeTime_;
    // Halfway through, `gone` is 0.5 and the opacity 255 * (1 - 0.125), cut to 223.
    opacity = uint8_t(255 * (1 - gone * gone * gone));
}

// A negative `a` means that something above mirrors this node; a negative scale on the bar cancels
// it.
void HpBar::catchUp() {
    bar_->scaleX = toWorld().a < 0 ? -barScale : barScale;
}
