#pragma once

#include "engine/Engine.h"
#include "engine/scene/Director.h"

// A headless engine with an empty scene running. It saves nothing.
struct BenchEngine : Engine {
    static constexpr double frameTime = 1.0 / 60;

    BenchEngine() : Engine({.writable = programFolder() / "unused", .headless = true, .seed = 1}) {
        the<Director>().push<Scene>();
        step(0);
    }

    Node& root() { return the<Director>().running().content(); }
};
