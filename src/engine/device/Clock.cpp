/*
 * Reads the standard library's system and steady clocks as seconds in a `double`, fractions
 * included.
 */
#include "engine/device/Clock.h"

#include <chrono>

namespace {
template <class Source>
double secondsOf() {
    return std::chrono::duration<double>(Source::now().time_since_epoch()).count();
}
}  // namespace

double Clock::now() const {
    return secondsOf<std::chrono::system_clock>();
}

double Clock::steady() const {
    return secondsOf<std::chrono::steady_clock>();
}
