/*
 * Keeps the scene as a tree in which each parent owns its children, and carries nodes through
 * joining, leaving and dying. `attach` and `detach` change the links, `enter` and `leave` spread
 * the running state downwards, and `retire` ends lives for good. Handlers called on the way may
 * change the tree, so those walks go over copies and look at each child again. Actions and timers
 * become performances, which `playActions` steps; a node with work to do puts itself on the
 * director's list once it runs.
 */
#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Director.h"
#include "engine/scene/Guard.h"
#include "engine/scene/Input.h"
#include "engine/scene/Performance.h"

namespace {

struct EveryFrame final : Action::Step {
    std::function<void(double)> tick;

    explicit EveryFrame(std::function<void(double)> function) : tick(std::move(function)) {}
    std::optional<double> play(Performance&, double dt) override {
        guarded([&] { tick(dt); });
        return {};
    }
};

// A direct child wins over a deeper node in an earlier branch: with children `a` (holding an `x`)
// and `x`, the search for `x` finds the second child.
Node* seekName(Node& node, std::string_view name) {
    if (node.name == name) return &node;
    if (Node* child = node.childByName(name)) return child;
    for (const auto& child : node.drawOrder())
        if (Node* found = seekName(*child, name)) return found;
    return nullptr;
}

void forTree(Node& node, void (Node::*change)(), const std::function<bool(const Node&)>& except) {
    if (except && except(node)) return;
    (node.*change)();
    for (Node* child : node.children()) forTree(*child, change, except);
}

}  // namespace

void Bury::operator()(Node* node) const {
    // Owned from the first line, so without a director the node is destroyed when this function
    // returns.
    std::unique_ptr<Node> dead(node);
    // Leaving comes before retiring, so `onExit` still runs on a living node.
    node->leave();
    node->retire();
    if (Director* director = theIfAny<Director>()) director->destroyAtFrameEnd(std::move(dead));
}

Node::Node() = default;
Node::~Node() = default;

void Node::attach(Owned<Node> owned) {
    if (!owned->alive()) return;  // it closed itself while it was made
    // This also catches a node added to itself, as `holds` counts the node too. A ring would make
    // the walks up and down endless.
    if (owned->holds(*this)) throw std::logic_error("a node can't be added below itself");
    Node& child = *children_.emplace_back(owned.release());
    child.parent_ = this;
    // A fresh number at each joining puts a node that was moved here last among those of equal
    // `z`.
    child.arrival_ = ++arrivals_;
    // A dead parent still takes the child and owns it, but the child's life ends at once.
    if (!alive()) return child.retire();
    if (running_) child.enter();
}

void Node::remove() {
    // Null for a root, or when an exit handler calls this in the middle of a `detach`; the outer
    // `detach` then does the unlinking. Otherwise `self` buries the node at the end, where leaving
    // and retiring a second time do nothing.
    const Owned<Node> self = detach();
    leave();  // a scene has no parent to be detached from
    retire();
}

void Node::removeChildren() {
    // Removing one child runs handlers that may move or remove the later ones, so each is checked
    // for still being ours.
    for (Node* child : children())
        if (child->parent_ == this) child->remove();
}

Owned<Node> Node::detach() {
    if (!parent_ || detaching_) return nullptr;
    // While this is set, exit handlers can neither detach the node a second time nor make it enter
    // again.
    detaching_ = true;
    leave();
    detaching_ = false;
    auto& siblings = std::exchange(parent_, nullptr)->children_;
    // Looked up only after `leave`, because its handlers may have added, removed or sorted
    // siblings.
    const auto slot = std::ranges::find(siblings, this, &std::unique_ptr<Node>::get);
    // Released before the erase, which would otherwise destroy the node with its slot.
    Owned<Node> self(slot->release());
    siblings.erase(slot);
    return self;
}

// Handlers may add, move and remove any node, so each turn of these two walks checks that it is still due.
void Node::enter() {
    if (running_ || detaching_ || !alive()) return;
    running_ = true;
    paused_ = false;
    // Needs `running_` to be set already, else `needsTime` says no. This picks up actions that
    // were started before the node ran.
    schedule();
    for (Node* child : children())
        if (running_ && child->parent_ == this) child->enter();
    // A child's handler may have made this node leave and enter again, in which case the inner
    // call has already sent `onEnter`.
    if (running_ && alive() && !std::exchange(entered_, true)) guarded([this] { onEnter(); });
}

void Node::leave() {
    if (!std::exchange(running_, false)) return;
    if (Input* input = theIfAny<Input>()) input->cancelTouchOf(*this);
    for (Node* child : children())
        if (!running_ && child->parent_ == this) child->leave();
    // A node that leaves while its children are still entering has had no `onEnter`, so it gets no
    // `onExit` either.
    if (!running_ && std::exchange(entered_, false)) guarded([this] { onExit(); });
}

void Node::retire() {
    if (!alive()) return;
    // Dies before its actions stop: `start` refuses a dead node, so nothing released by the stops
    // can start new ones here.
    die();
    stopAllActions();
    for (Node* child : children()) child->retire();
}

std::vector<Node*> Node::children() const {
    std::vector<Node*> all;
    all.reserve(children_.size());
    for (const auto& child : drawOrder()) all.push_back(child.get());
    return all;
}

const std::vector<std::unique_ptr<Node>>& Node::drawOrder() const {
    const auto before = [](const auto& a, const auto& b) {
        return a->z != b->z ? a->z < b->z : a->arrival_ < b->arrival_;
    };
    // `z` is a plain field that changes without notice, so the order is tested at every read.
    // Arrival numbers settle ties, which `std::sort` alone would leave in any order.
    if (!std::is_sorted(children_.begin(), children_.end(), before))
        std::sort(children_.begin(), children_.end(), before);
    return children_;
}

Node* Node::childByName(std::string_view wanted) const {
    for (const auto& child : drawOrder())
        if (child->name == wanted) return child.get();
    return nullptr;
}

Node* Node::childByTag(int wanted) const {
    for (const auto& child : drawOrder())
        if (child->tag == wanted) return child.get();
    return nullptr;
}

// Takes the first match for each part and doesn't go back: if that `a` has no `b`, "a/b" is null
// even when another `a` has one. An empty part finds nothing.
Node* Node::seek(std::string_view path) {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    Node* found = first.empty() ? nullptr : seekName(*this, first);
    return found && slash != path.npos ? found->seek(path.substr(slash + 1)) : found;
}

bool Node::holds(const Node& other) const {
    return &other == this || (other.parent_ && holds(*other.parent_));
}

bool Node::shown() const {
    return visible && (!parent_ || parent_->shown());
}

Affine Node::toParent() const {
    // The turn only narrows the width: 60 degrees halve it, 180 mirror it.
    Affine m{.a = turn == 0 ? scaleX : scaleX * std::cos(radians(turn)), .d = scaleY};
    if (rotation != 0) {
        const float angle = radians(rotation), cos = std::cos(angle), sin = std::sin(angle);
        m = {m.a * cos, -m.a * sin, m.d * sin, m.d * cos};
    }
    const Point pivot{anchor.x * size.width, anchor.y * size.height};
    // Shifts so that the pivot lands on `pos`, or on `pos + pivot` when the anchor is ignored.
    // With size 100 x 40, a middle anchor, scale 2 and `pos` (200, 100), the pivot (50, 20) scales
    // to (100, 40), giving (100, 60) or (150, 80).
    const Point shift = (ignoresAnchor ? pos + pivot : pos) - m(pivot);
    m.tx = shift.x;
    m.ty = shift.y;
    return m;
}

Affine Node::toWorld() const {
    return parent_ ? parent_->toWorld() * toParent() : toParent();
}

Rect Node::wholeBox() const {
    // Must come before `size` is read, since a kind may put off its layout until now.
    const_cast<Node*>(this)->catchUp();
    Rect whole{{}, size};
    if (!clips)
        for (const auto& child : children_)
            if (child->visible) whole = whole.united(child->wholeBox());
    return toParent()(whole);
}

Handle Node::run(Action action) {
    return start({*this, std::move(action), Performance::Pace::everyStep});
}

Handle Node::after(double seconds, std::function<void()> function) {
    return run(seq(delay(seconds), call(std::move(function))));
}

Handle Node::every(double seconds, std::function<void()> function) {
    return run(forever(seq(delay(seconds), call(std::move(function)))));
}

Handle Node::everyFrame(std::function<void(double)> function) {
    return start({*this, Action(std::make_unique<EveryFrame>(std::move(function))), Performance::Pace::oncePerFrame});
}

Handle Node::start(Performance&& performance) {
    if (!alive()) return {};
    // `playActions` wants an earlier start frame than its own, so an action started by a callback
    // waits for the next frame.
    performance.startFrame = the<Director>().frameCount();
    Handle handle(performances_.emplace_back(std::make_shared<Performance>(std::move(performance))));
    schedule();
    return handle;
}

// Stopped performances stay in the list until `playActions` is through with it. What a stop releases may start others.
void Node::stopAllActions() {
    // The count is fixed beforehand, so performances added by a stop keep going. Indexes stay good
    // when the list grows.
    for (size_t i = 0, count = performances_.size(); i < count; ++i) performances_[i]->stop();
}

bool Node::hasActions() const {
    // Stopped ones may still be in the list, so its being filled proves nothing.
    return std::ranges::any_of(performances_, [](const auto& performance) { return !performance->stopped; });
}

void Node::setAnimating(bool animating) {
    animating_ = animating;
    schedule();
}

void Node::schedule() {
    if (needsTime() && !std::exchange(scheduled_, true)) the<Director>().scheduled_.push_back(this);
}

void Node::playActions(double dt, uint64_t frame, bool wholeFrame) {
    const auto pace = wholeFrame ? Performance::Pace::oncePerFrame : Performance::Pace::everyStep;
    // A callback may append to the list, hence the index and the fresh size; the performance
    // itself stays put behind its shared pointer.
    for (size_t i = 0; i < performances_.size(); ++i) {
        Performance& performance = *performances_[i];
        if (performance.pace == pace && performance.startFrame < frame && performance.goesOn()) performance.play(dt);
    }
    if (wholeFrame) std::erase_if(performances_, [](const auto& performance) { return performance->stopped; });
}

// Tested in the node's own space, so a rotated or scaled box is hit exactly.
bool Node::hits(Point world) const {
    return Rect{{}, size}.contains(fromWorld(world));
}

bool Node::insideClip(Point local) const {
    return Rect{{}, size}.contains(local);
}

void Node::cancelTouchesBelow() {
    the<Input>().cancelTouchesBelow(*this);
}

Layer::Layer() {
    size = designSize;
    anchor = {0.5, 0.5};
    ignoresAnchor = true;
}

void pauseTree(Node& node, const std::function<bool(const Node&)>& except) {
    forTree(node, &Node::pause, except);
}

void resumeTree(Node& node, const std::function<bool(const Node&)>& except) {
    forTree(node, &Node::resume, except);
}
