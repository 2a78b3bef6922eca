#pragma once

#include "app/MyApp.h"
#include "app/Session.h"
#include "stage/Stage.h"

// The stage with the game on it: the real application object, the shipped content and a session with both load
// lists, on an empty scene. `the<MyApp>().run()` goes on to the start scene.
class TestStage : public Stage {
public:
    struct Options {
        Stage::Options stage;
        AppSettings settings;
        std::function<void()> beforeApp;  // the engine is there: sets up the device as the application will find it
    };

    TestStage() : TestStage(Options{}) {}
    explicit TestStage(const Options&);

private:
    Services game_;
};
