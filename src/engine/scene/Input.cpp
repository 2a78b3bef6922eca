/*
 * Turns finger and key events into calls on the nodes of the running scene. A finger coming down
 * walks the tree from front to back, and nodes that take the touch become holders; its moves, end
 * or cancelling then go to those holders without another walk. Handlers may change the tree or the
 * holders at any moment, so loops run over copies and check again before they call.
 */
#include "engine/scene/Input.h"

#include <algorithm>

#include "engine/scene/Director.h"
#include "engine/scene/TouchOrder.h"

namespace {

// Walks a node and its children against the drawing order until one of the two functions answers true.
template <class Self, class Child>
bool frontToBack(Node& node, Self self, Child child) {
    // A copy, since handlers may change the list; `stillThere` skips a child that has gone.
    // Children listed with z -1, 0 and 2 are asked as 2, 0, the node itself, -1.
    const std::vector<Node*> children = node.children();
    const auto stillThere = [&](Node* one) { return one->parent() == &node && child(*one); };
    const auto under = std::find_if(children.rbegin(), children.rend(), [](Node* one) { return one->z < 0; });
    return std::any_of(children.rbegin(), under, stillThere) || self() ||
           std::any_of(under, children.rend(), stillThere);
}

}  // namespace

// Runs a node's touch handler.
template <class F>
void Input::handle(F&& handler) {
    const bool outer = std::exchange(handling_, true);
    guarded(std::forward<F>(handler));
    handling_ = outer;
}

void Input::fingerDown(Point point) {
    fingerCancelled();
    down_ = true;
    touch_ = {point, point, point};
    newest_ = Node::arrivals_;
    series_.tap(point, the<Director>().time());
    touchedDown(touch_);
    offer(the<Director>().running(), false);
}

// True: the touch was swallowed.
bool Input::offer(Node& node, bool vetoed) {
    if (!node.visible || !node.running()) return false;
    if (node.clips && !node.insideClip(node.fromWorld(touch_.point))) return false;
    if (node.children_.empty()) return ask(node, vetoed);
    bool vetoedBelow = vetoed;
    if (!vetoed) guarded([&] { vetoedBelow = !node.letsTouchBelow(touch_); });
    bool asked = false;
    // Asks at most once: a front child may swallow the touch before the node's turn, and a node
    // that `follows` is then asked after the walk, with `swallowed` already set.
    const auto self = [&] { return !std::exchange(asked, true) && ask(node, vetoed); };
    touch_.swallowed = frontToBack(node, self, [&](Node& child) { return offer(child, vetoedBelow); });
    if (node.touch == TouchMode::follows) self();
    return touch_.swallowed;
}

bool Input::ask(Node& node, bool vetoed) {
    const TouchMode mode = node.touch;
    if (!node.running() || !node.hits(touch_.point)) return false;
    series_.meet(node);
    if (mode == TouchMode::off || node.paused() || (vetoed && mode != TouchMode::watches)) return false;
    if (holdsTouch(node)) return false;  // a handler has moved it to where the walk had not been yet
    Touch heard = touch_;
    // The series of taps isn't for this node: one that swallows still blocks what lies behind
    // without being told, and one that follows hears the touch as already swallowed.
    if (mode != TouchMode::watches && !series_.isFor(node)) {
        if (mode != TouchMode::follows) return mode == TouchMode::swallows;
        heard.swallowed = true;
    }
    bool takes = false;
    handle([&] { takes = node.touchBegan(heard); });
    if (!takes || mode == TouchMode::watches) return false;
    holders_.push_back(&node);
    // `touchBegan` may have taken the node out of the running scene before it was listed as a
    // holder, so its touch is cancelled here.
    if (!node.running()) cancelTouchOf(node);
    return mode == TouchMode::swallows;
}

void Input::fingerMoved(Point point) {
    if (!down_) return;
    touch_.previous = std::exchange(touch_.point, point);
    if (touch_.travel().length() > TapSeries::reach) series_.end();
    for (Node* node : std::vector(holders_))
        if (mayKeepTouch(*node)) handle([&] { node->touchMoved(touch_); });
}

void Input::fingerUp(Point point) {
    if (!down_) return;
    if (point != touch_.point) fingerMoved(point);
    if (series_.isRepeated() && isOvertaken()) return fingerCancelled();
    down_ = false;
    // Let go before the handler runs, so a new touch or a claim from inside it can't cancel one
    // that has ended.
    for (Node* node : std::vector(holders_))
        if (mayKeepTouch(*node) && letGo(*node)) handle([&] { node->touchEnded(touch_); });
}

void Input::fingerCancelled() {
    down_ = false;
    for (Node* node : std::vector(holders_)) cancelTouchOf(*node);
}

void Input::tap(Point point) {
    // Ended on both sides, so taps before and after don't join with this one.
    series_.end();
    fingerDown(point);
    fingerUp(point);
    series_.end();
}

void Input::noteDeed() {
    if (handling_) series_.noteDeed();
}

// Cancels the touch of a holder that was hidden, paused, switched off or vetoed meanwhile.
bool Input::mayKeepTouch(Node& node) {
    if (!holdsTouch(node)) return false;
    bool keeps = node.shown() && !node.paused() && node.touch != TouchMode::off;
    // Ancestors are asked again at each move and at the end; one that throws counts as allowing
    // the touch.
    for (Node* above = node.parent(); keeps && above; above = above->parent())
        guarded([&] { keeps = above->letsTouchBelow(touch_); });
    if (!keeps) cancelTouchOf(node);
    return holdsTouch(node);
}

// Whether something has come over what the finger came down on, such as the window that the tap before has asked for.
bool Input::isOvertaken() const {
    const Node* taker = touchTaker(touch_.point);
    // With `newest_` at 40, a taker whose arrival is 41 came later and overtakes the tap, unless
    // it holds the touch.
    return taker && taker->arrival_ > newest_ && !holdsTouch(*taker);
}

bool Input::holdsTouch(const Node& node) const {
    return std::ranges::find(holders_, &node) != holders_.end();
}

bool Input::letGo(const Node& node) {
    return std::erase(holders_, &node) > 0;
}

void Input::cancelTouchOf(Node& node) {
    // Out of the list first, so a handler that cancels again finds nothing to cancel.
    if (letGo(node)) guarded([&] { node.touchCancelled(touch_); });
}

void Input::cancelTouchesBelow(const Node& ancestor) {
    for (Node* node : std::vector(holders_))
        if (node != &ancestor && ancestor.holds(*node)) cancelTouchOf(*node);
}

void Input::claimTouch(const Node& claimant) {
    for (Node* node : std::vector(holders_))
        if (node != &claimant) cancelTouchOf(*node);
}

void Input::backKey() {
    offerBackKey(the<Director>().running());
}

bool Input::offerBackKey(Node& node) {
    if (!node.visible || !node.running()) return false;
    const auto self = [&] {
        bool taken = false;
        // A paused node is passed over, but its children are still asked; a throw counts as not
        // taken.
        if (!node.paused()) guarded([&] { taken = node.backKeyPressed(); });
        return taken;
    };
    return frontToBack(node, self, [this](Node& child) { return offerBackKey(child); });
}

void Input::listenToAcceleration(Node& node, Callback<const Acceleration&> handler) {
    accelerations_.listen(node, [&node, handler](const Acceleration& sample) {
        if (node.running() && !node.paused()) handler(sample);
    });
}
