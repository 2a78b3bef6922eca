#pragma once

#include <deque>
#include <mutex>

#include "engine/base/Services.h"
#include "engine/scene/Scene.h"

// Keeps the stack of scenes and plays their time, frame by frame. Scene changes asked for during a frame are applied
// in order at its end; a covered scene keeps its nodes, and their time stands still.
class Director {
public:
    Director();
    ~Director();

    // Made now, shown at the frame's end.
    template <class T, class... A>
    T& push(A&&... args) {
        return push(make<T>(std::forward<A>(args)...));
    }
    template <class T, class... A>
    T& replace(A&&... args) {
        return replace(make<T>(std::forward<A>(args)...));
    }
    template <class T>
    T& push(Owned<T> scene) {
        return static_cast<T&>(queue(SceneChange::push, std::move(scene)));
    }
    template <class T>
    T& replace(Owned<T> scene) {
        return static_cast<T&>(queue(SceneChange::replace, std::move(scene)));
    }
    void pop(Scene&);  // does nothing when that scene is not on top by then, or is the only one
    void popToRoot();
    // All scenes exit and are destroyed, the background is emptied and other queued changes are dropped; only then
    // `first` runs and makes the new root scene.
    void startOver(std::function<Owned<Scene>()> first);

    Scene& running() { return stack_.empty() ? *noScene_ : *stack_.back(); }  // an empty one before the first
    size_t sceneCount() const { return stack_.size(); }
    Node& background() { return *background_; }  // always runs, never drawn: for timers that belong to no screen

    // The design width by the height that the window's shape gives.
    Size visibleSize() const { return visibleSize_; }
    void setVisibleSize(Size);

    // Runs a task at the start of the next frame. The one call that other threads may make.
    void post(std::function<void()>);
    void destroyAtFrameEnd(std::shared_ptr<void> thing) { graveyard_.push_back(std::move(thing)); }

    // Opens the coming frame before its events are heard: what they start isn't played for the time that lies behind
    // them. Without it a tap that follows a long frame would count as a long press.
    void beginFrame();
    // Posted tasks, timers and actions, animation, scene changes, destruction. Counts 0.25 s at most.
    void frame(double dt);
    uint64_t frameCount() const { return frameCount_; }
    double time() const { return time_; }  // seconds of all frames so far, at any time scale
    double timeScale = 1;

    // Hears what any callback threw: the message, and the trace on the lines after it. Unset: the log does.
    Callback<const std::string&> onError;

    // Ends all scenes and timers now, while what their exit handlers use still exists. Never from a callback.
    void clear();

private:
    friend class Node;

    struct SceneChange {
        enum Kind { push, replace, pop, popToRoot } kind;
        Owned<Scene> incoming;
        Weak<Scene> outgoing;
    };

    Scene& queue(SceneChange::Kind, Owned<Scene>);
    void runPosted();
    void playTime(double dt);
    void changeScenes();
    void apply(SceneChange);
    void showTop();
    void destroyBuried();

    std::vector<Node*> scheduled_;  // nodes that need time, in the order in which they first did
    std::vector<std::shared_ptr<void>> graveyard_;
    Size visibleSize_ = designSize;
    uint64_t frameCount_ = 0;
    double time_ = 0;
    bool hasBegun_ = false;
    std::mutex postedMutex_;
    std::vector<std::function<void()>> posted_;
    std::deque<SceneChange> changes_;
    std::function<Owned<Scene>()> startOver_;
    std::vector<Owned<Scene>> stack_;
    Owned<Scene> noScene_;
    Owned<Node> background_;
};
