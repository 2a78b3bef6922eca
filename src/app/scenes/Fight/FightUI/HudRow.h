#pragma once

#include <algorithm>

#include "CommDef.h"
#include "engine/scene/Node.h"

// Holds what lies along the top or the bottom of the design space, and moves inwards by as much as a flat window cuts
// off there.
class HudRow final : public Node {
public:
    enum Edge { top = -1, bottom = 1 };

    explicit HudRow(Edge edge) : edge_(edge) {}

private:
    void init() override { catchUp(); }
    void catchUp() override { pos.y = float(edge_) * std::max(0.f, -SCALEOFFSET()); }

    Edge edge_;
};
