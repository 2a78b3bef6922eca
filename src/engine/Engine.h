#pragma once

#include <optional>

#include "engine/base/Files.h"
#include "engine/base/Geometry.h"
#include "engine/base/Services.h"

// The platform layer as a whole. While it lives, `the<Director>()`, `the<Files>()` and its other services exist.
class Engine {
public:
    struct Options {
        Path writable;
        std::string title;
        Size window = designSize;  // in pixels
        bool headless = false;     // draws off the screen and plays no sound
        std::optional<uint64_t> seed;
        // Runs first: a test adds its own clock, sound and host bridge here, and the engine then makes none.
        std::function<void(Services&)> standIns;
    };

    explicit Engine(const Options&);
    ~Engine();

    // One frame without its input and its drawing: network events, then the director's part.
    void step(double dt);

private:
    template <class T, class Kind = T, class... A>
    void addUnlessStoodIn(A&&... args) {
        if (!theIfAny<T>()) services_.add<T, Kind>(std::forward<A>(args)...);
    }

    Services services_;
};
