/*
 * Turns touches into clicks. `touchBegan` refuses while asleep or disabled, `touchMoved` notes a
 * finger that strays, and `touchEnded` calls `triggerTouch` if the tap still counts. `animate`
 * counts `asleepFor_` down and then switches itself off.
 */
#include "app/Common/Buttons/TapControl.h"

#include <cmath>

#include "engine/scene/Input.h"

TapControl::TapControl(Feel feel) : asleepFor_(feel.wakeSeconds), travel_(feel.travel) {
    touch = feel.touch;
    // Not a timer: an owner's `stopAllActions` would leave the control deaf for ever.
    setAnimating(true);
}

void TapControl::setTouchBox(Rect area) {
    if (!touchBox_) touchBox_ = add<Node>();
    touchBox_->pos = area.origin;
    touchBox_->size = area.size;
}

void TapControl::sleep(double seconds) {
    forgoClick();
    // Never shortens a sleep: with 1 s left, `sleep(0.1)` keeps 1 s.
    asleepFor_ = std::max(asleepFor_, seconds);
    setAnimating(true);
}

void TapControl::animate(double dt) {
    constexpr double rounding = 1e-6;
    asleepFor_ -= dt;
    if (asleepFor_ > rounding) return;
    asleepFor_ = 0;
    setAnimating(false);
}

bool TapControl::touchBegan(const Touch&) {
    if (asleepFor_ > 0 || isDisable_) return false;
    travelled_ = false;
    setPressed(true);
    return true;
}

void TapControl::touchMoved(const Touch& finger) {
    const Point way = travelOf(finger);
    // Stays set for this touch, even if the finger comes back.
    if (std::abs(way.x) > travel_ || std::abs(way.y) > travel_) travelled_ = true;
}

void TapControl::touchEnded(const Touch& finger) {
    // Settled before the release, whose `pressChanged` may run an owner's callback; that could
    // remove the control, hence `alive()`.
    const bool clicked = !travelled_ && !isOpenGuide && hits(finger.point);
    setPressed(false);
    if (!clicked || !alive()) return;
    if (onClick) the<Input>().claimTouch(*this);  // which it may have shared: a tap is for what lies on top
    if (isSwitch && the<Input>().repeatsDeed()) return;
    if (isSwitch) the<Input>().noteDeed();
    triggerTouch();
}

void TapControl::setPressed(bool pressed) {
    if (std::exchange(pressed_, pressed) != pressed) pressChanged();
}
