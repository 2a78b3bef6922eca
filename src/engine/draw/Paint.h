#pragma once

#include "engine/scene/Node.h"

enum class Blend : uint8_t { normal, additive };

// How a node is to be drawn: what it and the nodes above it add up to.
struct Paint {
    Affine toWorld;
    Color color;  // the tint, with the opacity as its alpha
    Grey grey = Grey::none;
    Blend blend = Blend::normal;

    // The same paint for a part with a place, colour or blend of its own.
    Paint placed(const Affine& local) const { return {toWorld * local, color, grey, blend}; }
    Paint tinted(Color by) const { return {toWorld, color * by, grey, blend}; }
    Paint blended(Blend how) const { return {toWorld, color, grey, how}; }
};
