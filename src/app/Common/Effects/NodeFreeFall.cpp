/*
 * Moves a target node along a decaying bounce. init() takes the first step at once and every frame
 * takes another; the step after the third landing calls func and removes this node.
 */
#include "app/Common/Effects/NodeFreeFall.h"

namespace {
constexpr double gravity = 2000;
constexpr int lastBounce = 3;
}  // namespace

void NodeFreeFall::init() {
    step();
    everyFrame([this](double) { step(); });
}

void NodeFreeFall::step() {
    if (bounces_ == lastBounce) {
        stopAllActions();
        fall_.func();
        return remove();
    }
    const double dt = fall_.duration * 0.01;
    sinceBounce_ += dt;
    if (fall_.target) place_ = fall_.target->pos;
    place_ += Point{fall_.vx * dt, (fall_.vy - gravity * sinceBounce_) * dt};
    if (place_.y < fall_.ground_y) {
        place_.y = fall_.ground_y;
        // vy stays the launch speed of an arc, since gravity is taken off through sinceBounce_.
        // The next arc thus starts with 0.8 of it: 1000, then 800.
        fall_.vy *= 0.8;
        sinceBounce_ = 0;
        ++bounces_;
    }
    if (fall_.target) fall_.target->pos = place_;
    fall_.vx *= 0.98;
}
