#pragma once

#include "engine/scene/Node.h"

// An unseen layer that takes every touch while it is `visible`. The tutorial raises one over the scene's screens; a
// screen adds its own over what may only be watched.
class NewbieTouchLayer final : public Layer {
public:
    NewbieTouchLayer() { touch = TouchMode::swallows; }

    bool hits(Point) const override { return true; }  // as far as screens do: also beside the content
};
