/*
 * Works out whom a touch would reach by walking the running scene from front to back, without
 * calling any touch handler. `collect` gathers the nodes and reports whether one swallows the
 * touch; the other functions read their answers from that list.
 */
#include "engine/scene/TouchOrder.h"

#include <algorithm>
#include <ranges>

#include "engine/scene/Director.h"
#include "engine/scene/Input.h"

namespace {

bool isLocked(const Node& node) {
    const auto* scene = dynamic_cast<const Scene*>(node.parent());
    return scene && &scene->content() == &node && scene->inputLock.held();
}

// True: the touch would be swallowed.
bool collect(Node& node, Point world, std::vector<Node*>& found) {
    if (!node.visible || !node.running() || isLocked(node)) return false;
    if (node.clips && !node.insideClip(node.fromWorld(world))) return false;
    const bool isAsked =
        node.touch != TouchMode::off && node.touch != TouchMode::watches && !node.paused() && node.hits(world);
    const auto& children = node.drawOrder();
    // Children with negative `z` lie behind the node's own picture, so they are tried after the
    // node itself.
    const auto under = std::ranges::find_if(children, [](const auto& child) { return child->z >= 0; });
    const auto holdsTaker = [&](auto from, auto to) {
        // Goes backwards through the drawing order and stops at the first child that swallows, so
        // siblings behind it are not collected.
        return std::any_of(std::reverse_iterator(to), std::reverse_iterator(from),
                           [&](const auto& child) { return collect(*child, world, found); });
    };
    const bool swallowed = holdsTaker(under, children.end());
    if (isAsked && (!swallowed || node.touch == TouchMode::follows)) found.push_back(&node);
    // The order of the tests matters: the children behind are visited, and collected, only if
    // nothing before them swallows.
    return swallowed || (isAsked && node.touch == TouchMode::swallows) || holdsTaker(children.begin(), under);
}

}  // namespace

std::vector<Node*> touchOrder(Point world) {
    std::vector<Node*> found;
    collect(the<Director>().running(), world, found);
    return found;
}

Node* touchTaker(Point world) {
    const std::vector<Node*> order = touchOrder(world);
    const auto taker = std::ranges::find(order, TouchMode::swallows, &Node::touch);
    return taker == order.end() ? nullptr : *taker;
}

void tapIfReachable(const Node& node, Point world) {
    Input& input = the<Input>();
    const Node* taker = touchTaker(world);
    // The taker must be the node or lie below it; with no taker, or a finger already down, nothing
    // is tapped.
    if (!input.fingerIsDown() && taker && node.holds(*taker)) input.tap(world);
}
