/*
 * Sets pages side by side in a scroll view, and on release scrolls to the current page or a
 * neighbour, with `page_` as the page it rests on or heads for.
 */
#include "engine/widgets/PageView.h"

#include <algorithm>

Node& PageView::addPage() {
    Node& holder = content().add<Node>();
    holder.pos = {pageCount_++ * size.width, 0};
    holder.size = size;
    setContentSize({pageCount_ * size.width, size.height});
    return holder;
}

void PageView::turnTo(int page, double seconds) {
    // Keeps to the pages there are; with none, the inner result of -1 becomes 0.
    const int before = std::exchange(page_, std::max(0, std::min(page, pageCount_ - 1)));
    scrollTo({page_ * size.width, 0}, seconds);
    if (page_ != before) onTurn(page_);
}

void PageView::released(Point speed) {
    constexpr double lookAhead = 0.3;  // seconds: a short, quick swipe turns the page too
    // With pages 300 wide, a drag of 100 at speed 200 counts as 100 + 60 = 160, more than half a
    // page, and turns.
    const double away = offset().x + speed.x * lookAhead - page_ * size.width;
    turnTo(page_ + (away > size.width / 2) - (away < -size.width / 2));
}
