#pragma once

#include <optional>

#include "engine/base/Callback.h"
#include "engine/scene/Node.h"

// Tells once when the device is shaken, and again after it has been armed anew.
class AccelerometerLayer final : public Node {
public:
    explicit AccelerometerLayer(Callback<> onShake) : onShake_(std::move(onShake)) {}

    void setCanSake(bool armed);

private:
    void onEnter() override { setCanSake(true); }
    void onExit() override { setCanSake(false); }

    Callback<> onShake_;
    bool armed_ = false;
    std::optional<double> lastZ_;
};
