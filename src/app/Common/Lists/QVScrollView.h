#pragma once

#include "engine/widgets/ScrollView.h"

// The window onto a large map that the player drags and flings. Unlike a list it leaves the presses on its content
// alone: the map's buttons share their touches and tell a tap from a drag themselves. The content's `pos` counts in the
// view's own space, and owners may move it with actions of their own, which a touch stops.
class QVScrollView : public Node {
public:
    struct Params {
        Rect viewRect;  // none: the box of the content when that is added
        Direction direction = Direction::both;
    };
    enum class Event {
        began,
        moved,
        ended,      // a drag was released
        clicked,    // a touch that never dragged was released
        scroll,     // 15 times in the course of a glide
        scrollEnd,  // the content has settled back into the window
    };

    explicit QVScrollView(Params params) : viewRect_(params.viewRect), direction_(params.direction) {}

    Callback<Event, Point> onScroll;  // with the finger's place in world space, for the first four events

    template <class T>
    T& addScrollNode(Owned<T> content) {
        T& added = holder_->add(std::move(content));
        adopt(added);
        return added;
    }
    Node& getScrollNode() const;  // throws when there is none

    void setViewRect(Rect);
    Rect getViewRect() const { return viewRect_; }
    void setDirection(Direction direction) { direction_ = direction; }
    Direction getDirection() const { return direction_; }
    void setBounceable(bool bounces) { bounces_ = bounces; }  // on at first: the content may be dragged past its edges
    void setTouchSwallowEnabled(bool swallows) { touch = swallows ? TouchMode::swallows : TouchMode::shares; }

    // The content's width for its limits, whatever it holds. The first wins over the second.
    void setHWidth(float width) { hWidth_ = width; }
    void setCascadeScrollWidth(float width) { cascadeWidth_ = width; }

    void scrollTo(Point place) { getScrollNode().pos = place; }  // at once, without limits and without an event

    bool hits(Point world) const override;

private:
    void init() override;
    bool letsTouchBelow(const Touch& finger) override { return viewRect_.contains(fromWorld(finger.point)); }
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override;

    void adopt(Node& content);
    Rect getScrollNodeRect() const;
    Point limited(Point step) const;
    bool isSideShow() const;
    bool glide();
    void settle();

    Rect viewRect_;
    Direction direction_;
    bool bounces_ = true;
    std::optional<float> hWidth_, cascadeWidth_;
    Node* window_ = nullptr;  // clips
    Node* holder_ = nullptr;  // inside the window, with the view's own space
    Weak<Node> content_;
    bool dragged_ = false;
    Point speed_;  // the last step of the drag
    Handle glideTicks_;
};
