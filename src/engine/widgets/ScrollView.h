#pragma once

#include "engine/base/Lock.h"
#include "engine/scene/Node.h"
#include "engine/widgets/ScrollAxis.h"

enum class Direction : uint8_t { vertical, horizontal, both };

// A window onto a larger content that the finger drags and flings. The content starts at the window's upper left
// corner, and the offset counts how far it is scrolled from there: x to the right, y downwards.
//
// The list follows every touch on what it holds, swallowed or not. Once it begins to scroll the touch is its alone:
// presses on its rows, on outer lists and on the screen beneath are cancelled.
class ScrollView : public Node {
public:
    explicit ScrollView(Size view = {}, Direction = Direction::vertical);

    Direction direction;
    bool bounces = true;
    Lock touchLock;       // while held the finger can't move the list; the buttons on it still work
    Callback<> onScroll;  // after every change of the offset, by finger or by code

    Node& content() { return *content_; }
    // Keeps the offset as far as the new size allows. Call it again after changing the view's own `size`.
    void setContentSize(Size);

    Point offset() const { return {x_.offset, y_.offset}; }
    Point maxOffset() const;
    // Clamped to the content; ends a glide.
    void scrollTo(Point offset, double seconds = 0);
    bool scrolling() const { return finger_ == Finger::dragging || gliding() || slide_.running(); }

protected:
    void init() override;
    void onEnter() override { setContentSize(content_->size); }
    void animate(double dt) override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override { letGo({}); }
    bool letsTouchBelow(const Touch&) override { return !rushing(); }

    virtual void contentMoved() {}  // before `onScroll`
    virtual void tapped(Point /*inContent*/) {}

private:
    enum class Finger : uint8_t { away, tapping, resting, dragging };
    struct Sample {
        double time;
        Point point;
    };

    bool gliding() const { return x_.moving() || y_.moving(); }
    bool rushing() const;
    Point offsetStep(Point worldFrom, Point worldTo) const;
    void beginDrag();
    void halt();
    void jumpTo(Point offset);
    void placeContent();
    void remember(Point finger);
    void letGo(Point speed);  // that of the offset, with which the content glides on

    Node* content_ = nullptr;
    ScrollAxis x_, y_;
    Handle slide_;
    Finger finger_ = Finger::away;
    bool caughtGlide_ = false;
    std::vector<Sample> trail_;  // the finger's last moments, oldest first
    Point reported_;             // the offset that `onScroll` last told of
};
