/*
 * Computes easing curves from a few basic ones, which take a share of time between 0 and 1 and one
 * parameter. `mirrored` and `bothEnds` wrap a basic curve at compile time, so an `Ease` stays a
 * plain function pointer with a number.
 */
#include "engine/scene/Ease.h"

#include <cmath>
#include <numbers>

namespace {

using Curve = double (*)(double, double);
constexpr double pi = std::numbers::pi;
constexpr double overshoot = 1.70158;

double sine(double t, double) {
    return 1 - std::cos(t * pi / 2);
}
double back(double t, double amount) {
    return t * t * ((amount + 1) * t - amount);
}
double power(double t, double rate) {
    return std::pow(t, rate);
}
double elastic(double t, double period) {
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
}

template <Curve in>
double mirrored(double t, double parameter) {
    return 1 - in(1 - t, parameter);
}

template <Curve in>
double bothEnds(double t, double parameter) {
    // Each half plays the curve at double speed and half height: squared, 0.25 gives 0.125 and
    // 0.75 gives 0.875.
    return t < 0.5 ? in(2 * t, parameter) / 2 : 1 - in(2 - 2 * t, parameter) / 2;
}

}  // namespace

namespace ease {
constinit const Ease sineIn{sine}, sineOut{mirrored<sine>}, sineInOut{bothEnds<sine>};
constinit const Ease backIn{back, overshoot}, backOut{mirrored<back>, overshoot},
    backInOut{bothEnds<back>, overshoot * 1.525};
Ease elasticIn(double period) {
    return {elastic, period};
}
Ease elasticOut(double period) {
    return {mirrored<elastic>, period};
}
Ease in(double rate) {
    return {power, rate};
}
Ease out(double rate) {
    return {power, 1 / rate};
}
Ease inOut(double rate) {
    return {bothEnds<power>, rate};
}
}  // namespace ease
