#include "engine/widgets/ScrollAxis.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double friction = 2.6;  // a glide goes as far as its first speed divided by this
constexpr double restingSpeed = 15;
constexpr double stiffness = 14;
constexpr double give = 0.55;  // the share of the finger's way that the list makes just beyond an end
}  // namespace

double ScrollAxis::nearestRest() const {
    return std::clamp(offset, 0.0, limit);
}

void ScrollAxis::drag(double step) {
    const double shown = offset - nearestRest();
    const double slack = std::max(1.0, view - std::abs(shown));
    offset = nearestRest() + shown * view / (give * slack) + step;
    const double pulled = offset - nearestRest();
    offset = nearestRest();
    if (bounces && pulled != 0) offset += give * pulled * view / (view + give * std::abs(pulled));
}

void ScrollAxis::play(double dt) {
    if (offset == nearestRest()) dt = glide(dt);
    if (dt <= 0) return;
    if (bounces) return spring(dt);
    offset = nearestRest();
    speed = 0;
}

// Answers the time that is left when it runs into an end.
double ScrollAxis::glide(double dt) {
    if (std::abs(speed) <= restingSpeed) return speed = 0;
    const double end = speed > 0 ? limit : 0;
    const double shareAtEnd = 1 - (end - offset) * friction / speed;
    const double shareAtRest = restingSpeed / std::abs(speed);
    const double share = std::max({std::exp(-friction * dt), shareAtRest, shareAtEnd});
    offset = share == shareAtEnd ? end : offset + speed * (1 - share) / friction;
    speed = share == shareAtRest ? 0 : speed * share;
    return share == shareAtEnd ? dt + std::log(share) / friction : 0;
}

// Critically damped: back to the end as fast as can be without swinging.
void ScrollAxis::spring(double dt) {
    const double end = nearestRest(), beyond = offset - end;
    const double push = speed + stiffness * beyond, fade = std::exp(-stiffness * dt);
    offset = end + (beyond + push * dt) * fade;
    speed = (speed - stiffness * push * dt) * fade;
    if (std::abs(offset - end) > 0.3 || std::abs(speed) > restingSpeed) return;
    offset = end;
    speed = 0;
}
