#include "engine/widgets/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Services.h"
#include "engine/device/Clock.h"
#include "engine/draw/Clips.h"
#include "engine/scene/Input.h"

namespace {
constexpr float tapTravel = 10;  // a finger that goes further is not tapping
constexpr double trailSeconds = 0.1;
constexpr double topSpeed = 6000;
constexpr double readableSpeed = 80;  // rows that move slower than this can be aimed at
}  // namespace

ScrollView::ScrollView(Size view, Direction way) : direction(way) {
    size = view;
    clips = passesOpacity = true;
    touch = TouchMode::follows;
}

void ScrollView::init() {
    content_ = &add<ScrolledContent>();
    setContentSize(size);
}

Point ScrollView::maxOffset() const {
    return {std::max(0.f, content_->size.width - size.width), std::max(0.f, content_->size.height - size.height)};
}

void ScrollView::setContentSize(Size whole) {
    content_->size = whole;
    const auto fit = [](ScrollAxis& axis, double limit, double view) {
        axis.view = view;
        if (std::exchange(axis.limit, limit) != limit) axis.offset = std::min(axis.offset, limit);
    };
    fit(x_, maxOffset().x, size.width);
    fit(y_, maxOffset().y, size.height);
    placeContent();
}

void ScrollView::scrollTo(Point target, double seconds) {
    halt();
    if (seconds <= 0) return jumpTo(target);
    const Point from = offset(), most = maxOffset();
    const Point to{std::clamp(target.x, 0.f, most.x), std::clamp(target.y, 0.f, most.y)};
    const auto step = [this, from, to](double share) {
        x_.offset = std::lerp(from.x, std::min<double>(to.x, x_.limit), share);
        y_.offset = std::lerp(from.y, std::min<double>(to.y, y_.limit), share);
        placeContent();
    };
    slide_ = content_->run(tween(seconds, step, ease::sineOut));
}

void ScrollView::jumpTo(Point target) {
    x_.offset = std::clamp(target.x, 0.f, maxOffset().x);
    y_.offset = std::clamp(target.y, 0.f, maxOffset().y);
    setContentSize(content_->size);
}

void ScrollView::halt() {
    slide_.stop();
    x_.speed = y_.speed = 0;
    setAnimating(false);
}

void ScrollView::placeContent() {
    content_->pos = {-x_.offset, size.height - content_->size.height + y_.offset};
    static_cast<ScrolledContent*>(content_)->window = {-content_->pos, size};
    contentMoved();
    if (std::exchange(reported_, offset()) != offset() && alive()) onScroll();
}

void ScrollView::animate(double dt) {
    x_.play(dt);
    y_.play(dt);
    setAnimating(gliding());
    placeContent();
}

bool ScrollView::rushing() const {
    return std::hypot(x_.speed, y_.speed) > readableSpeed;
}

bool ScrollView::touchBegan(const Touch& finger) {
    if (touchLock.held()) return false;
    caughtGlide_ = rushing();
    finger_ = caughtGlide_ || finger.swallowed ? Finger::resting : Finger::tapping;
    if (!slide_.running()) halt();
    trail_.clear();
    remember(finger.point);
    return true;
}

// What the offset changes by when the content follows a finger.
Point ScrollView::offsetStep(Point worldFrom, Point worldTo) const {
    const Point step = fromWorld(worldTo) - fromWorld(worldFrom);
    return {direction == Direction::vertical ? 0 : -step.x, direction == Direction::horizontal ? 0 : step.y};
}

void ScrollView::touchMoved(const Touch& finger) {
    if (touchLock.held()) letGo({});
    if (finger_ == Finger::away) return;
    remember(finger.point);

    if (finger_ != Finger::dragging) {
        if (finger.travel().length() <= tapTravel) return;
        finger_ = Finger::resting;
        // A finger that goes mostly across is left to a list of the other direction.
        const float along = offsetStep(finger.start, finger.point).length();
        const float whole = distance(fromWorld(finger.start), fromWorld(finger.point));
        if (2 * along * along < whole * whole) return;
        beginDrag();
    }
    const Point step = offsetStep(finger.previous, finger.point);
    x_.bounces = y_.bounces = bounces;
    x_.drag(step.x);
    y_.drag(step.y);
    placeContent();
}

void ScrollView::beginDrag() {
    finger_ = Finger::dragging;
    content_->stopAllActions();
    the<Input>().claimTouch(*this);
}

void ScrollView::remember(Point finger) {
    const double now = the<Clock>().steady();
    std::erase_if(trail_, [now](const Sample& sample) { return now - sample.time > trailSeconds; });
    trail_.push_back({now, finger});
}

void ScrollView::touchEnded(const Touch& finger) {
    if (touchLock.held()) return letGo({});
    if (caughtGlide_) the<Input>().claimTouch(*this);  // no tap for what lies beneath either
    remember(finger.point);
    const double seconds = trail_.back().time - trail_.front().time;
    const bool flung = finger_ == Finger::dragging && seconds > 0.005;
    const bool tap = finger_ == Finger::tapping;
    letGo(flung ? offsetStep(trail_.front().point, finger.point) / seconds : Point{});
    if (tap) tapped(content_->fromWorld(finger.point));
}

void ScrollView::letGo(Point speed) {
    if (std::exchange(finger_, Finger::away) == Finger::away || slide_.running()) return;
    x_.speed = std::clamp<double>(speed.x, -topSpeed, topSpeed);
    y_.speed = std::clamp<double>(speed.y, -topSpeed, topSpeed);
    setAnimating(gliding());
}
