/*
 * Records what happens to nodes and scenes as a line of text that a test can compare in one go. A
 * probe writes each event it notes into a diary it doesn't own, so the diary must outlive it.
 */
#pragma once

#include <ostream>

#include "engine/scene/Scene.h"

// What happened, in order: "a+ b- a:began".
class Diary {
public:
    void note(const std::string& event) { text_ += (text_.empty() ? "" : " ") + event; }
    std::string take() { return std::exchange(text_, {}); }

private:
    std::string text_;
};

// A node or scene that notes its entering (+), its leaving (-) and its touches, and then runs a test's handler.
template <class Base>
class ProbeOf final : public Base {
public:
    ProbeOf(Diary& diary, std::string name) : diary_(diary) { this->name = std::move(name); }

    Callback<> entered, exited, began, ended;
    // Answers for the touch and back key hooks; a handler run by touchBegan can still change
    // takes, as it is read afterwards.
    bool takes = true, vetoes = false, takesBackKey = false;

private:
    void onEnter() override { note("+", entered); }
    void onExit() override { note("-", exited); }
    bool touchBegan(const Touch&) override { return note(":began", began), takes; }
    void touchMoved(const Touch&) override { note(":moved"); }
    void touchEnded(const Touch&) override { note(":ended", ended); }
    void touchCancelled(const Touch&) override { note(":cancelled"); }
    bool letsTouchBelow(const Touch&) override { return !vetoes; }
    bool backKeyPressed() override { return note(":back"), takesBackKey; }

    // The event is written before the handler runs, so whatever the handler causes stands after it
    // in the diary. An unset handler is called too and has to do nothing.
    void note(const char* event, const Callback<>& then = {}) {
        diary_.note(this->name + event);
        then();
    }

    Diary& diary_;
};

using Probe = ProbeOf<Node>;
using SceneProbe = ProbeOf<Scene>;

inline bool near(Point a, Point b) {
    return distance(a, b) < 0.01f;
}
// Lets gtest print the points of a failed comparison.
inline std::ostream& operator<<(std::ostream& out, Point p) {
    return out << p.x << "," << p.y;
}
