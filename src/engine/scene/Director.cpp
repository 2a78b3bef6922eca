/*
 * Runs a frame in a fixed order: posted tasks, the time of scheduled nodes, queued scene changes,
 * then the destruction of what was buried. Changes that callbacks ask for are queued until their
 * turn, so the scene stack isn't taken apart while nodes play their time. A callback that throws
 * inside `guarded` ends in `reportCaught`, and the frame goes on.
 */
#include "engine/scene/Director.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Trace.h"
#include "engine/scene/Guard.h"

namespace {

constexpr double longestFrame = 0.25;
constexpr double longestStep = 1.0 / 30;

std::string messageOfCaught() {
    try {
        throw;
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "an exception of an unknown kind";
    }
}

}  // namespace

void reportCaught() {
    static bool reporting = false;  // a hook that fails must not be told so
    const std::string report = messageOfCaught() + "\n" + traceOfLastThrow();
    const Director* director = theIfAny<Director>();
    if (reporting || !director || !director->onError) return logError(report);
    reporting = true;
    // A throw from the hook comes back into `reportCaught`, finds `reporting` set and goes to the
    // log, so it can't recurse.
    guarded([&] { director->onError(report); });
    reporting = false;
}

Director::Director() : noScene_(make<Scene>()), background_(make<Node>()) {
    background_->enter();
}

Director::~Director() {
    clear();
    posted_.clear();
    background_.reset();
    noScene_.reset();
    destroyBuried();
}

Scene& Director::queue(SceneChange::Kind kind, Owned<Scene> scene) {
    return *changes_.emplace_back(SceneChange{kind, std::move(scene)}).incoming;
}

void Director::pop(Scene& scene) {
    changes_.push_back({.kind = SceneChange::pop, .outgoing = scene});
}

void Director::popToRoot() {
    changes_.push_back({SceneChange::popToRoot});
}

void Director::startOver(std::function<Owned<Scene>()> first) {
    startOver_ = std::move(first);
}

void Director::setVisibleSize(Size size) {
    if (std::exchange(visibleSize_, size) != size) guarded([&] { running().fit(size); });
}

void Director::post(std::function<void()> task) {
    const std::scoped_lock lock(postedMutex_);
    posted_.push_back(std::move(task));
}

void Director::beginFrame() {
    if (!std::exchange(hasBegun_, true)) ++frameCount_;
}

void Director::frame(double dt) {
    beginFrame();
    hasBegun_ = false;
    runPosted();
    const double counted = std::clamp(dt, 0.0, longestFrame);
    time_ += counted;
    playTime(counted * std::max(0.0, timeScale));
    changeScenes();
    destroyBuried();
}

void Director::runPosted() {
    std::vector<std::function<void()>> tasks;
    {
        // Tasks run after the lock is released: one that posts again would otherwise wait for a
        // lock its own thread holds. Its new task runs next frame.
        const std::scoped_lock lock(postedMutex_);
        tasks.swap(posted_);
    }
    for (const auto& task : tasks) guarded(task);
}

// Nodes that join the list meanwhile wait for the next frame, and none is destroyed before this one's end.
void Director::playTime(double dt) {
    const size_t count = scheduled_.size();
    // 0.1 s gives 3 steps, 0.25 s gives 8 of 0.03125 s, and 0 still gives one. Without the 1e-6, a
    // rounding error just above 3 would make a fourth.
    const int steps = std::max(1, int(std::ceil(dt / longestStep - 1e-6)));
    for (int step = 1; step <= steps; ++step) {
        for (size_t i = 0; i < count; ++i) scheduled_[i]->playActions(dt / steps, frameCount_, false);
        if (step == steps)
            for (size_t i = 0; i < count; ++i) scheduled_[i]->playActions(dt, frameCount_, true);
        for (size_t i = 0; i < count; ++i)
            if (Node& node = *scheduled_[i]; node.animating_ && node.running_ && !node.paused_)
                guarded([&] { node.animate(dt / steps); });
    }
}

void Director::changeScenes() {
    // The top scene enters between two changes, and what its entering queues is applied in this
    // same loop.
    for (showTop(); startOver_ || !changes_.empty(); showTop()) {
        if (const auto first = std::exchange(startOver_, nullptr)) {
            clear();
            guarded([&] {
                if (Owned<Scene> scene = first()) stack_.push_back(std::move(scene));
            });
            continue;
        }
        SceneChange change = std::move(changes_.front());
        changes_.pop_front();
        apply(std::move(change));
    }
}

// `kept` counts the scenes that stay, from the bottom. Of 3, a push keeps 3, a replace or a pop of
// the top scene 2, a pop to the root 1. An incoming scene removed before its turn drops the whole
// change.
void Director::apply(SceneChange change) {
    if (change.incoming && !change.incoming->alive()) return;
    size_t kept = stack_.size();
    switch (change.kind) {
    case SceneChange::push: break;
    case SceneChange::replace: kept -= kept > 0; break;
    case SceneChange::pop: kept -= kept > 1 && change.outgoing.get() == &running(); break;
    case SceneChange::popToRoot: kept = std::min<size_t>(kept, 1); break;
    }
    if (kept == stack_.size() && !change.incoming) return;
    // A scene about to be covered leaves too, and enters again when `showTop` finds it on top.
    running().leave();
    stack_.resize(kept);
    if (change.incoming) stack_.push_back(std::move(change.incoming));
}

// Also takes out the scenes that were removed like any other node, even while they entered.
void Director::showTop() {
    std::erase_if(stack_, [](const Owned<Scene>& scene) { return !scene->alive(); });
    if (stack_.empty() || running().running()) return;
    guarded([&] { running().fit(visibleSize_); });
    running().enter();
    if (!running().alive()) showTop();
}

void Director::clear() {
    running().leave();
    stack_.clear();
    std::exchange(background_, make<Node>()).reset();
    noScene_ = make<Scene>();
    changes_.clear();
    startOver_ = nullptr;
    destroyBuried();
    background_->enter();
}

// Destructors may bury more.
void Director::destroyBuried() {
    do {
        // The list holds bare pointers, so nodes that no longer need time leave it before the
        // graveyard is emptied.
        std::erase_if(scheduled_, [](Node* node) { return !(node->scheduled_ = node->needsTime()); });
        // Swapped out first, so a destructor that buries something adds to a fresh list, which the
        // loop then takes.
        std::exchange(graveyard_, {}).clear();
    } while (!graveyard_.empty());
}
