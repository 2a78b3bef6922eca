#pragma once

#include <atomic>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/device/Clock.h"
#include "engine/scene/Director.h"
#include "engine/scene/Input.h"
#include "stage/RecordingAudio.h"
#include "stage/RecordingHost.h"
#include "stage/TempFolder.h"

// A clock that moves only when the stage plays, or when a test sets it. A server's thread may read it.
struct HandClock final : Clock {
    std::atomic<double> start = 1'767'240'000;  // Thursday 1 January 2026, noon in UTC+8
    std::atomic<double> played = 0;

    double now() const override { return start + played; }
    double steady() const override { return played; }
};

// The whole engine, headless, with an empty scene running: a hand-driven clock, a seeded generator, made-up touches
// and a writable folder of its own. Whatever a callback throws fails the test, unless the test takes the errors.
class Stage {
public:
    struct Options {
        Size window = designSize;
        uint64_t seed = 1;
        Path writable;  // to start again on an earlier stage's files; empty: a fresh folder
    };
    // What a test looks for is not on the scene.
    struct NotThere : std::runtime_error {
        using runtime_error::runtime_error;
    };
    static constexpr double frameTime = 1.0 / 60;

    Stage() : Stage(Options{}) {}
    explicit Stage(const Options&);
    virtual ~Stage();

    Scene& scene() { return the<Director>().running(); }
    template <class T, class... A>
    T& add(A&&... args) {
        return scene().content().add<T>(std::forward<A>(args)...);
    }
    // Puts a resource on the search path.
    void addFile(std::string_view name, std::string_view bytes);

    RecordingAudio& audio() { return static_cast<RecordingAudio&>(the<Audio>()); }
    RecordingHost& host() { return static_cast<RecordingHost&>(the<HostBridge>()); }

    // Time.
    Stage& frame(double dt = frameTime);
    Stage& frames(int count);
    Stage& wait(double seconds);
    // Plays frames, and gives other threads real time, until `done`; fails the test after `realSeconds`.
    Stage& waitUntil(const std::function<bool()>& done, double realSeconds = 30);
    // Plays until all has come to rest: entry animations are over, and in the game no request is under way.
    Stage& settle();
    HandClock& clock() { return static_cast<HandClock&>(the<Clock>()); }

    // Nodes of the running scene by name; "a/b" is b inside a. Of several, the front-most that is shown counts.
    Node* find(std::string_view path);
    template <class T = Node>
    T& get(std::string_view path) {
        if (T* node = dynamic_cast<T*>(find(path))) return *node;
        throw NotThere("the scene has no node \"" + std::string(path) + "\" of that kind");
    }
    bool shows(std::string_view path);
    // Of a label, digit label, rich text or field; of any other node: that of the first such that is visible in it.
    std::string text(std::string_view path);

    // Touches go the way a finger's do: what covers a node gets them instead. Each call plays a frame.
    Stage& press(Point);
    Stage& moveTo(Point);
    Stage& release();
    Stage& tap(Point point) { return press(point).release(); }
    Stage& tap(const Node&);
    Stage& tap(std::string_view path) { return tap(get(path)); }
    Stage& drag(Point from, Point to, double seconds = 0.2);
    Stage& type(std::string_view text);
    Stage& key(Key);
    static Point middleOf(const Node&);  // in world space; of what it holds when it has no size of its own
    Weak<const Node> lastTapped;

    // Draws the running scene. Given a name, it also saves NAME.png into the folder $SHOTS_DIR, when that is set.
    Image shot(std::string_view name = {});
    Engine& engine() { return *engine_; }

    // What callbacks have thrown since the last call.
    std::vector<std::string> takeErrors() { return std::exchange(errors_, {}); }
    std::string log() const;  // all lines so far

private:
    virtual void passTime(double dt) { clock().played += dt; }
    virtual bool busy() { return false; }

    TempFolder folder_;
    std::vector<std::string> errors_;
    mutable std::mutex logMutex_;
    std::string log_;
    LogSink outerLog_;
    std::optional<Engine> engine_;
};
