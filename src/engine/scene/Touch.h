#pragma once

#include <cstdint>

#include "engine/base/Geometry.h"

// The one finger that counts, in world space.
struct Touch {
    Point point;
    Point previous;
    Point start;
    bool swallowed = false;  // by the time the node is asked, or meant for others; only one that `follows` hears of it

    Point delta() const { return point - previous; }
    Point travel() const { return point - start; }
};

enum class TouchMode : uint8_t {
    off,
    shares,    // nodes beneath may take the same touch
    swallows,  // nothing beneath hears of a touch that it takes
    follows,   // shares, and is also offered what the nodes that it holds swallow
    watches,   // hears `touchBegan` even where an ancestor vetoes or is locked, and never takes the touch
};
