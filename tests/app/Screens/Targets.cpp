/*
 * Finds the nodes that a finger can reach in a scene and picks one by weighted chance. targetsOn()
 * collects them from front to back; choose() looks up what it remembers of each by a key made to
 * survive reopening the screen. Each call also records where the previous choice led, so charm
 * spreads back from a fresh target to the taps that lead there.
 */
#include "app/Screens/Targets.h"

#include "app/Common/Screens/CLayerBase.h"
#include "app/scenes/Newbie/TouchTint.h"
#include "engine/widgets/ScrollView.h"

namespace {

// Without an overlap the size comes out negative: 0 to 10 against 20 to 30 gives a width of -10.
// note() drops such boxes.
Rect overlapOf(Rect a, Rect b) {
    const Point corner{std::max(a.left(), b.left()), std::max(a.bottom(), b.bottom())};
    return {corner, {std::min(a.right(), b.right()) - corner.x, std::min(a.top(), b.top()) - corner.y}};
}

struct Search {
    Rect window;
    std::vector<Target> found;

    // Both answer whether all that lies behind is covered.
    bool below(Node& node, Rect view) {
        if (node.clips) view = overlapOf(view, node.worldBox());
        const auto& children = node.drawOrder();
        // What is drawn last lies in front, so the children are walked backwards, and the node
        // itself comes after them.
        for (size_t index = children.size(); index-- > 0;)
            if (Node& child = *children[index]; child.visible && below(child, view)) return true;
        return node.touch != TouchMode::off && node.touch != TouchMode::watches && !node.paused() && note(node, view);
    }

    bool note(Node& node, Rect view) {
        if (dynamic_cast<TouchTint*>(&node)) return false;  // it may let touches pass
        const bool covers = node.touch == TouchMode::swallows && node.hits(window.origin + Point{1, 1}) &&
                            node.hits({window.right() - 1, window.top() - 1});
        const Rect own = node.box().empty() ? node.parent()->toWorld()(node.wholeBox()) : node.worldBox();
        const Rect box = covers ? window : overlapOf(view, own);
        if (box.size.width > 0 && box.size.height > 0) found.push_back({&node, box});
        return covers;
    }
};

size_t hashOf(std::string_view text) {
    return std::hash<std::string_view>()(text);
}

size_t rankAmongItsKind(const Node& node) {
    size_t rank = 0;
    for (const auto& sibling : node.parent()->drawOrder()) {
        if (sibling.get() == &node) break;
        const Node& other = *sibling;
        rank += typeid(other) == typeid(node) && other.name == node.name;
    }
    return rank;
}

// The same whenever its screen is opened again, and in any run: made of the way down from that screen.
size_t keyOf(const Node& node) {
    if (!node.parent() || dynamic_cast<const CLayerBase*>(&node)) return hashOf(typeid(node).name());
    return (keyOf(*node.parent()) * 31 + hashOf(node.name)) * 1'000'003 + rankAmongItsKind(node);
}

// A list of fifty heroes is not fifty times as interesting as one button.
double shareOf(const Target& target, const std::vector<Target>& targets) {
    const Node* list = target.node->parent();
    while (list && !dynamic_cast<const ScrollView*>(list)) list = list->parent();
    if (!list) return 1;
    // Up to 5 targets in a list count in full; with 50, each gets 0.1.
    const auto rows = std::ranges::count_if(targets, [&](const Target& one) { return list->holds(*one.node); });
    return std::min(1.0, 5.0 / double(rows));
}

}  // namespace

bool Target::isCalled(std::string_view name) const {
    return node->name == name || node->parent()->name == name;
}

std::vector<Target> targetsOn(Scene& scene) {
    Search search{.window = {{}, scene.size}};
    search.below(scene, search.window);
    return std::move(search.found);
}

double Curiosity::charmOf(const Memory& target, size_t view) {
    constexpr double patience = 0.8;  // what is left of a charm that lies one tap further
    // A target tried three times has 0.25 of its own, but 0.8 if it led to a view whose best was
    // 1. One that led back to this same view gains nothing here.
    const double beyond = target.ledTo == view ? 0 : patience * views_[target.ledTo];
    return std::max(1.0 / (1 + target.tries), beyond);
}

const Target& Curiosity::choose(const std::vector<Target>& targets, Random& dice) {
    std::vector<Memory*> memories;
    size_t view = 0;
    for (const Target& target : targets) {
        const size_t key = keyOf(*target.node);
        // Pointers to an unordered_map's elements stay valid when it grows, so memories and
        // chosen_ can hold them.
        memories.push_back(&targets_[key]);
        view += key;
    }
    // Must precede the charms, so that a previous tap which changed nothing already has ledTo
    // equal to view.
    if (chosen_) chosen_->ledTo = view;

    size_t choice = 0;
    double weights = 0, best = 0;
    for (size_t index = 0; index < targets.size(); ++index) {
        const double charm = charmOf(*memories[index], view);
        const double weight = std::pow(charm, 3) * shareOf(targets[index], targets);
        // Each target takes over with the chance weight / sum so far, which makes the final odds
        // proportional to the weights: after a 1, a weight of 0.125 wins one time in nine.
        if (dice.real(0, weights += weight) <= weight) choice = index;
        best = std::max(best, charm);
    }
    views_[view] = best;
    ++(chosen_ = memories[choice])->tries;
    return targets[choice];
}
