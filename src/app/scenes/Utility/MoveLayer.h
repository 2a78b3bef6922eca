#pragma once

#include "engine/scene/Node.h"

// Two endless bands of one background that pass from right to left, the smaller one in front and slower.
class MoveLayer final : public Layer {
private:
    void init() override;
    void addStrip(Size region, int stripZ, double secondsPerWidth);
};
