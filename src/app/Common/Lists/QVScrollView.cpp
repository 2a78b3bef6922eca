/*
 * Moves the content under a clipping window and brings it back when an edge shows a gap. A drag
 * applies the finger's steps; its release glides on if the last step was fast enough and otherwise
 * settles at once, and a glide settles when it ends. The geometry is worked out per axis as an
 * `Overhang`, from which both the limits of a step and the way back follow.
 */
#include "app/Common/Lists/QVScrollView.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

constexpr float shakeTolerance = 5;
constexpr float slowestGlide = 10;  // points in the drag's last step
constexpr int glideSteps = 6;
constexpr double moveSeconds = 0.3;
constexpr int glideTicks = 15;

bool within(Point way, float limit) {
    return std::abs(way.x) < limit && std::abs(way.y) < limit;
}

// Along one axis: how far the content sticks out of the window at either end. Negative: a gap shows there.
struct Overhang {
    float low, high;

    bool showsGap() const { return low < 0 || high < 0; }
    // The sum is the content's length less the window's, so it is negative just when the content
    // is the shorter.
    bool fitsInside() const { return low + high < 0; }
    // With 30 sticking out at the low end and 50 at the high end, a step is held between -50 and
    // 30. An end that already shows a gap allows no step that would widen it.
    float limit(float step) const { return std::clamp(step, -std::max(high, 0.f), std::max(low, 0.f)); }
    // The step that closes the gap: a low of -20 moves the content by -20, a high of -20 moves it
    // by 20.
    float closeGap() const { return low < 0 ? low : high < 0 ? -high : 0; }
};

Overhang acrossOf(const Rect& content, const Rect& view) {
    return {view.left() - content.left(), content.right() - view.right()};
}

Overhang upwardsOf(const Rect& content, const Rect& view) {
    return {view.bottom() - content.bottom(), content.top() - view.top()};
}

}  // namespace

void QVScrollView::init() {
    touch = TouchMode::shares;
    window_ = &add<Node>();
    window_->clips = true;
    holder_ = &window_->add<Node>();
    setViewRect(viewRect_);
}

void QVScrollView::setViewRect(Rect view) {
    viewRect_ = view;
    window_->pos = view.origin;
    window_->size = view.size;
    // Cancels the window's own place, so the content counts in the view's space and stays put when
    // the window moves.
    holder_->pos = -view.origin;
}

void QVScrollView::adopt(Node& content) {
    content_ = content;
    if (viewRect_.empty()) setViewRect(content.wholeBox());
}

Node& QVScrollView::getScrollNode() const {
    if (!content_) throw std::logic_error("the scroll view has no content");
    return *content_;
}

// Needs content, so callers check first. A set width replaces the measured one from the same left
// edge, so it shifts only the right limit.
Rect QVScrollView::getScrollNodeRect() const {
    Rect content = content_->wholeBox();
    content.size.width = hWidth_.value_or(cascadeWidth_.value_or(content.size.width));
    return content;
}

bool QVScrollView::hits(Point world) const {
    const Point point = fromWorld(world);
    return content_ && viewRect_.contains(point) && content_->wholeBox().contains(point);
}

bool QVScrollView::touchBegan(const Touch& finger) {
    dragged_ = false;
    // `hits` refuses a touch while there is no content. The stop catches a glide together with the
    // settling that would follow it.
    content_->stopAllActions();
    onScroll(Event::began, finger.point);
    return true;
}

void QVScrollView::touchMoved(const Touch& finger) {
    // The content is held weakly and may go away in the middle of a drag.
    if (!content_ || within(finger.travel(), shakeTolerance)) return;
    dragged_ = true;
    speed_ = fromWorld(finger.point) - fromWorld(finger.previous);
    if (direction_ == Direction::vertical) speed_.x = 0;
    if (direction_ == Direction::horizontal) speed_.y = 0;
    content_->pos += limited(speed_);
    onScroll(Event::moved, finger.point);
}

void QVScrollView::touchEnded(const Touch& finger) {
    // A touch that stayed within the tolerance is reported as a click and moves nothing.
    if (!dragged_) return onScroll(Event::clicked, finger.point);
    if (content_ && !glide()) settle();
    onScroll(Event::ended, finger.point);
}

// A building has taken the tap. The finger may have drawn the map a little way, perhaps past its edge.
void QVScrollView::touchCancelled(const Touch& finger) {
    if (!dragged_) return;
    if (content_) settle();
    onScroll(Event::ended, finger.point);
}

Point QVScrollView::limited(Point step) const {
    // Dragging past the edge is allowed here, and `settle` takes it back on release.
    if (bounces_) return step;
    const Rect content = getScrollNodeRect();
    return {acrossOf(content, viewRect_).limit(step.x), upwardsOf(content, viewRect_).limit(step.y)};
}

bool QVScrollView::isSideShow() const {
    const Rect content = content_->wholeBox();
    return (direction_ != Direction::vertical && acrossOf(content, viewRect_).showsGap()) ||
           (direction_ != Direction::horizontal && upwardsOf(content, viewRect_).showsGap());
}

bool QVScrollView::glide() {
    // A gap is closed at once rather than carried on by a glide.
    if (isSideShow() || within(speed_, slowestGlide)) return false;
    // A last step of (12, 0) carries the content 72 points further, unless bouncing is off and the
    // edge comes sooner.
    const Point way = limited(speed_ * glideSteps);
    content_->run(seq(moveBy(moveSeconds, way, ease::sineOut), call([this] { settle(); })));
    // The ticks of an earlier glide end here, or two sets would report at once. The new ones come
    // every 0.3 / 15 = 0.02 s.
    glideTicks_.stop();
    glideTicks_ =
        run(repeat(glideTicks, seq(delay(moveSeconds / glideTicks), call([this] { onScroll(Event::scroll, {}); }))));
    return true;
}

void QVScrollView::settle() {
    const Rect content = getScrollNodeRect();
    const Overhang across = acrossOf(content, viewRect_), upwards = upwardsOf(content, viewRect_);
    // Content smaller than the window keeps to its upper left corner.
    const Point way{across.fitsInside() ? across.low : across.closeGap(),
                    upwards.fitsInside() ? -upwards.high : upwards.closeGap()};
    constexpr float rounding = 0.01f;
    // Content that already lies right does not move, and then no `scrollEnd` is sent either.
    if (within(way, rounding)) return;
    content_->run(seq(moveBy(moveSeconds, way, ease::backOut), call([this] { onScroll(Event::scrollEnd, {}); })));
}
