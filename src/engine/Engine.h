#pragma once

#include <optional>

#include "engine/base/Files.h"
#include "engine/base/Geometry.h"
#include "engine/base/Services.h"
#include "engine/draw/Image.h"
#include "engine/text/Fonts.h"

// The platform layer as a whole. While it lives, `the<Director>()`, `the<Files>()` and its other services exist.
class Engine {
public:
    struct Options {
        Path writable;
        std::string title;
        std::string icon;          // of the window: a picture's name
        Size window = designSize;  // in pixels
        bool headless = false;     // draws off the screen and plays no sound
        std::optional<uint64_t> seed;
        Fonts::Options fonts;
        // Runs first: a test adds its own clock, sound and host bridge here, and the engine then makes none.
        std::function<void(Services&)> standIns;
    };

    explicit Engine(const Options&);
    ~Engine();

    // Opens the window and plays 60 frames a second until `the<Window>().quit(code)`; answers that code. Fails when
    // there is no display.
    Result<int> run();

    // One frame without its input and its drawing: network events, the director's part, changed settings.
    void step(double dt);
    // Draws the running scene without showing it yet. The first call opens the window and makes `the<Renderer>()`.
    Status draw();
    Result<Image> shot();  // draws, and answers the picture

    // After an update: pictures, layouts, figures, particles and sounds are read anew. Nodes keep what they show.
    static void forgetLoadedFiles();

private:
    template <class T, class Kind = T, class... A>
    void addUnlessStoodIn(A&&... args) {
        if (!theIfAny<T>()) services_.add<T, Kind>(std::forward<A>(args)...);
    }

    void saveNowAndThen(double dt);

    Services services_;
    double sinceSave_ = 0;
};
