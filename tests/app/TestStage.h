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

    // The game's own tables are bound from the start. This puts another in the place of one:
    // `stage.setTable("vipconfig", R"({"0": {...}})")`.
    void setTable(std::string_view name, std::string_view json);

private:
    Services game_;
};
