#pragma once

#include <unordered_map>

#include "engine/base/Random.h"
#include "engine/scene/Scene.h"

// Something that a finger can get at just now.
struct Target {
    Node* node;
    Rect box;  // the part of it that is in view, in world space

    bool isCalled(std::string_view name) const;  // it, or the node that holds it
};

// From the front to the back, and no further than the first that takes all touches, such as a screen.
std::vector<Target> targetsOn(Scene&);

// Chooses among targets: rather what it has seldom chosen, or what has led to such a thing before.
class Curiosity {
public:
    const Target& choose(const std::vector<Target>&, Random&);  // of a list that is not empty

private:
    struct Memory {
        int tries = 0;
        size_t ledTo = 0;  // a view: the sum of its targets' keys
    };

    double charmOf(const Memory&, size_t view);

    std::unordered_map<size_t, Memory> targets_;
    std::unordered_map<size_t, double> views_;  // the charm of the best target that each had left
    Memory* chosen_ = nullptr;
};
