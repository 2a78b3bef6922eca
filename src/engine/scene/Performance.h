#pragma once

#include <cstdint>

#include "engine/scene/Action.h"

// One action running on one node. The scene graph's own business: others hold a Handle.
struct Performance {
    enum class Pace { everyStep, oncePerFrame };

    Node& node;
    std::optional<Action> action;  // released when it stops, and with it all that its callbacks hold
    Pace pace;
    uint64_t startFrame;  // it first plays in the frame after this one
    bool stopped = false;
    bool playing = false;

    void play(double dt);
    void stop();
    // False once a callback has stopped it, or has paused or taken away its node.
    bool goesOn() const;
};
