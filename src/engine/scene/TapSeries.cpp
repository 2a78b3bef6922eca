#include "engine/scene/TapSeries.h"

#include <algorithm>

namespace {

constexpr double longestPause = 0.5, longest = 1;  // seconds

// The nearest node above it that keeps touches from what lies beneath, or else the scene.
const Node* screenOf(const Node& node) {
    const Node* above = node.parent();
    while (above && above->touch != TouchMode::swallows && above->parent()) above = above->parent();
    return above;
}

}  // namespace

void TapSeries::tap(Point point, double time) {
    const bool goesOn =
        !hasEnded_ && time - latest_ <= longestPause && time - begun_ < longest && distance(point, place_) <= reach;
    if (!goesOn) {
        hasEnded_ = false;
        begun_ = time;
        tap_ = 0;
        deed_.reset();
        found_.clear();
    }
    ++tap_;
    latest_ = time;
    place_ = point;
}

void TapSeries::meet(const Node& node) {
    if (tap_ == 1) include(node);
}

void TapSeries::include(const Node& node) {
    found_.push_back(describe(node));
}

void TapSeries::forget(const Node& node) {
    std::erase_if(found_, [&](const Found& found) { return found.node.get() == &node; });
}

TapSeries::Found TapSeries::describe(const Node& node) {
    const Node* holder = node.parent();
    return {node, typeid(node), node.name, holder ? holder->name : "", screenOf(node)};
}

// A node that takes the place of one that lay there counts as that one: else quick taps on a list would end whenever it
// is built anew.
bool TapSeries::isFor(const Node& node) const {
    if (tap_ == 1) return true;
    const Found wanted = describe(node);
    return std::ranges::any_of(found_, [&](const Found& found) {
        return found.node.get() == &node ||
               (found.kind == wanted.kind && found.name == wanted.name && found.holder == wanted.holder &&
                found.screen && found.screen.get() == wanted.screen.get());
    });
}
