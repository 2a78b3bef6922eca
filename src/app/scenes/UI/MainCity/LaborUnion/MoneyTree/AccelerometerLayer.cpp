/*
 * Compares the z of successive acceleration samples and reports a shake when it jumps by more than
 * 1, disarming itself first so that the callback can arm it again.
 */
#include "app/scenes/UI/MainCity/LaborUnion/MoneyTree/AccelerometerLayer.h"

#include <cmath>

#include "engine/base/Services.h"
#include "engine/scene/Input.h"

void AccelerometerLayer::setCanSake(bool armed) {
    if (std::exchange(armed_, armed) == armed) return;
    if (!armed) return the<Input>().stopListeningToAcceleration(*this);
    the<Input>().listenToAcceleration(*this, [this](const Acceleration& sample) {
        const std::optional<double> before = std::exchange(lastZ_, sample.z);
        // From 0.2 to -0.9 is a change of 1.1 and counts. The very first sample has nothing to be
        // compared with.
        if (!before || std::abs(*before - sample.z) <= 1) return;
        setCanSake(false);
        onShake_();
    });
}
