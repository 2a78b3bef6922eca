/*
 * Keeps three containers side by side on a strip and moves the strip under a clipping window. A
 * drag shifts the strip directly; its release, or an arrow, starts a slide that ends in a turn or
 * a spring back. A turn passes the containers round, so that only the page that comes up next
 * needs a fill. While a slide runs, `canTouch` is false, and new touches and arrow turns are
 * refused.
 */
#include "app/Common/Lists/ComPageView.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Language/Language.h"

namespace {
constexpr double buildDelay = 0.1, slideSeconds = 0.2;
constexpr float turnShare = 0.1f;  // of the page's width
constexpr float tapTravel = 10;
}  // namespace

// The limits are declared before `params_` and so are read before `params` is moved from. That
// order has to stay.
ComPageView::ComPageView(Params params)
    : limitMin(params.limitMin), limitMax(params.limitMax.value_or(params.maxCnt - 1)), params_(std::move(params)) {
    // `wrapped` divides by the page count, so this test comes before its first use.
    if (maxCnt() < 1) throw std::invalid_argument("a page view needs a page");
    curIndex_ = wrapped(params_.curIndex);
}

void ComPageView::init() {
    setTouchSwallow(params_.bSwallow);
    auto& window = add<Node>();
    window.pos = params_.rect.origin;
    window.size = params_.rect.size;
    window.clips = true;
    strip_ = &window.add<Node>();
    for (Node*& container : containers_) {
        container = &strip_->add<Node>();
        container->size = window.size;
    }
    arrange();
    fill(0, Cause::refresh);
    strip_->after(buildDelay, [this] {
        fill(-1, Cause::neighbour);
        fill(1, Cause::neighbour);
        built_ = true;
    });
}

void ComPageView::fill(int way, Cause cause) {
    if (!alive()) return;
    params_.fncb({.node = *containers_[1 + way],
                  .index = wrapped(curIndex_ + way),
                  .curIndex = curIndex_,
                  .isChanged = cause == Cause::turn,
                  .isRefresh = cause == Cause::refresh});
}

void ComPageView::arrange() {
    for (const int way : {-1, 0, 1}) {
        containers_[1 + way]->pos = {way * width(), 0};
        containers_[1 + way]->visible = true;
    }
}

// With containers A, B, C, a turn by 1 makes them B, C, A: C, already filled, is in the middle,
// and A moves to the right end for the page after it. A turn by -1 makes them C, A, B, and C is
// refilled on the left.
void ComPageView::rotate(int way, Cause cause) {
    curIndex_ = wrapped(curIndex_ + way);
    std::ranges::rotate(containers_, containers_.begin() + (way > 0 ? 1 : 2));
    arrange();
    fill(way, cause);
}

bool ComPageView::atLimit(int way) const {
    return !params_.bLoop && curIndex_ == (way < 0 ? limitMin : limitMax);
}

// Besides the limits, the row's own ends stop a turn. With 3 pages and a `limitMax` of 10, page 2
// is not at the limit, but 3 wraps to 0 and is refused.
bool ComPageView::barred(int way) const {
    return atLimit(way) || (!params_.bLoop && wrapped(curIndex_ + way) != curIndex_ + way);
}

// Says why the player can't go on, unless the row simply ends there.
void ComPageView::tellLimit(int way) const {
    if (!atLimit(way)) return;
    if (way < 0 && limitMin > 0) QuickAlert::showDlg(Language::getLanText("ComPageVPleaseOne"));
    if (way > 0 && limitMax < maxCnt() - 1) QuickAlert::showDlg(Language::getLanText("ComPageVPlease"));
}

void ComPageView::slideTo(float x, std::function<void()> then) {
    gesture_ = Gesture::none;
    sliding_ = true;
    strip_->run(seq(moveTo(slideSeconds, {x, 0}), call([this, then = std::move(then)] {
                        sliding_ = false;
                        // The strip returns to 0 in the same call in which `then` places the
                        // containers. A page at `width()` on a strip at `-width()` stands where
                        // the middle one stands afterwards, so nothing jumps.
                        strip_->pos = {};
                        then();
                    })));
    params_.touchcb(true);
}

void ComPageView::turn(int way) {
    slideTo(-way * width(), [this, way] { rotate(way, Cause::turn); });
}

void ComPageView::springBack(std::optional<int> refusedWay) {
    slideTo(0, [this, refusedWay] {
        arrange();
        if (refusedWay) tellLimit(*refusedWay);
        params_.touchcb(false);
    });
}

void ComPageView::setPosRightOrLeft(bool right) {
    if (!canTouch()) return;
    const int way = right ? -1 : 1;
    barred(way) ? tellLimit(way) : turn(way);
}

void ComPageView::leftOrRightNoAction(bool right) {
    if (built_) rotate(right ? -1 : 1, Cause::refresh);
}

void ComPageView::setIndexAndRefresh(int index) {
    if (!built_) return;
    // This also drops the end of a running slide, which would have cleared `sliding_`. Hence the
    // flag is reset here by hand, and the owner, who has heard true for that slide, gets its false
    // at the end.
    strip_->stopAllActions();
    strip_->pos = {};
    gesture_ = Gesture::none;
    const bool cutShort = std::exchange(sliding_, false);
    curIndex_ = wrapped(index);
    arrange();
    for (Node* container : containers_) container->removeChildren();
    fill(0, Cause::refresh);
    fill(-1, Cause::neighbour);
    fill(1, Cause::neighbour);
    if (cutShort) params_.touchcb(false);
}

bool ComPageView::touchBegan(const Touch& finger) {
    if (!canTouch()) return false;
    gesture_ = params_.verticalTouch ? Gesture::undecided : Gesture::horizontal;
    applied_ = fromWorld(finger.point);
    return true;
}

void ComPageView::touchMoved(const Touch& finger) {
    const Point point = fromWorld(finger.point), step = point - applied_;
    // The first step that moves on both axes decides for the rest of the touch: (6, 4) is vertical
    // as 4 > 3, (10, 4) horizontal as 4 < 5. Until then the strip already follows sideways steps.
    if (gesture_ == Gesture::undecided && step.x != 0 && step.y != 0)
        gesture_ = std::abs(step.y) > std::abs(step.x) / 2 ? Gesture::vertical : Gesture::horizontal;
    if (gesture_ == Gesture::none || gesture_ == Gesture::vertical) return;
    // `applied_` stays behind while the finger is outside, so the strip catches up in one step
    // when it comes back.
    if (point.x < params_.rect.left() || point.x > params_.rect.right()) return;

    // Beyond a limit the drag uncovers an empty place instead of the neighbour. `arrange` shows
    // the containers again.
    leftNode().visible = !atLimit(-1);
    rightNode().visible = !atLimit(1);
    strip_->pos.x += step.x;
    applied_ = point;
    // What lies on a page travels with the finger, and would take the swipe for a tap.
    if (std::abs(strip_->pos.x) > tapTravel) cancelTouchesBelow();
}

// On a page 620 wide, up to about 62 points spring back and more turns the page. Where the turn is
// barred, the reason is told only below about 558 points; a longer pull springs back silently.
void ComPageView::touchEnded(const Touch& finger) {
    const float travel = std::abs(strip_->pos.x), threshold = width() * turnShare;
    if (gesture_ == Gesture::none || travel <= threshold) return touchCancelled(finger);
    const int way = strip_->pos.x > 0 ? -1 : 1;
    if (!barred(way)) return turn(way);
    springBack(travel < width() - threshold ? std::optional(way) : std::nullopt);
}

void ComPageView::touchCancelled(const Touch&) {
    if (std::exchange(gesture_, Gesture::none) == Gesture::none) return;
    // A strip that hasn't moved needs no slide, and the owner hears nothing; only the hidden
    // neighbours are shown again.
    strip_->pos.x == 0 ? arrange() : springBack();
}
