#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/base/Geometry.h"
#include "engine/base/Weak.h"
#include "engine/scene/Action.h"
#include "engine/scene/Touch.h"

class Node;
class Renderer;
struct Paint;

// Dropping an owned node ends its life at once and destroys it at the frame's end.
struct Bury {
    void operator()(Node*) const;
};
template <class T>
using Owned = std::unique_ptr<T, Bury>;

// Constructs a node and runs its `init()`.
template <class T, class... A>
Owned<T> make(A&&... args);

enum class Grey : uint8_t {
    none,
    stone,   // 0.4 x (r + g + b), ignoring tint and opacity
    filter,  // plain grey
};

// A thing in a scene, and the owner of its children. Any callback may remove any node: removal takes effect at once,
// but the node's memory lasts until the frame's end. A reference that may last longer is a `Weak`.
class Node : public virtual Mortal {
public:
    Node();
    ~Node() override;

    // Place and look. `pos` is where the anchor (a share of `size`) lies in the parent's space.
    Point pos;
    Point anchor;
    Size size;
    float scaleX = 1, scaleY = 1;  // negative mirrors
    float rotation = 0;            // clockwise degrees
    float turn = 0;                // degrees about the vertical axis
    int32_t z = 0;                 // drawn by z, then in order of adding; negative: under the parent's own picture
    Color tint;                    // its alpha is not used
    uint8_t opacity = 255;
    Grey grey = Grey::none;
    bool visible = true;
    bool ignoresAnchor = false;  // placed by its corner, still scaled and rotated about its anchor
    bool passesOpacity = false;  // to its children
    bool passesTint = false;     // to its children, and its grey look with it
    bool clips = false;          // what it holds is drawn and touched only inside it
    TouchMode touch = TouchMode::off;
    int tag = 0;
    std::string name;

    void setScale(float both) { scaleX = scaleY = both; }

    // The tree.
    template <class T, class... A>
    T& add(A&&... args) {
        return add(make<T>(std::forward<A>(args)...));
    }
    template <class T>
    T& add(Owned<T> child) {
        T& added = *child;
        attach(std::move(child));
        return added;
    }
    void remove();  // harmless when done twice
    void removeChildren();
    [[nodiscard]] Owned<Node> detach();  // lives on, with its actions, for another parent

    Node* parent() const { return parent_; }
    std::vector<Node*> children() const;  // in drawing order; a copy, so safe to walk
    // The same without the copy, for walks that call no handlers.
    const std::vector<std::unique_ptr<Node>>& drawOrder() const;
    Node* childByName(std::string_view) const;
    Node* childByTag(int) const;
    // This node, else a child, else the same search below each child in turn. "a/b" looks for b from a on.
    Node* seek(std::string_view path);
    bool holds(const Node&) const;  // it is this node or lies below it
    bool running() const { return running_; }
    bool shown() const;  // visible, and so is everything above it

    // Spaces. A node's own space has its origin at its lower left corner.
    Affine toParent() const;
    Affine toWorld() const;
    Point toWorld(Point local) const { return toWorld()(local); }
    Point fromWorld(Point world) const { return toWorld().inverse()(world); }
    Point toNode(const Node& other, Point local) const { return other.fromWorld(toWorld(local)); }
    Rect box() const { return toParent()(Rect{{}, size}); }  // in the parent's space
    Rect worldBox() const { return toWorld()(Rect{{}, size}); }
    Rect wholeBox() const;  // around it and all that it shows, in the parent's space

    // Time. All of these first step on the next frame, only while the node runs, and end with it.
    Handle run(Action);
    Handle after(double seconds, std::function<void()>);
    Handle every(double seconds, std::function<void()>);  // as often as is due
    Handle everyFrame(std::function<void(double dt)>);
    void stopAllActions();
    bool hasActions() const;
    // This node only: its actions, timers, animation and touches stand still until it resumes or enters again.
    void pause() { paused_ = true; }
    void resume() { paused_ = false; }
    bool paused() const { return paused_; }

    // Where a touch counts as on this node: its box, unless a kind knows better.
    virtual bool hits(Point world) const;
    // Where a node that `clips` lets things through, in its own space.
    virtual bool insideClip(Point local) const;
    // Ends the presses of all nodes below this one, as a list does when it begins to scroll.
    void cancelTouchesBelow();

    // Called before it is drawn or measured, for kinds that put off the work on their looks until somebody looks.
    virtual void catchUp() {}
    // Draws this node's own picture, not its children.
    virtual void draw(Renderer&, const Paint&) {}

protected:
    // Constructors only store their arguments; building starts here.
    virtual void init() {}
    // On joining the running scene or being uncovered, and on leaving it or being covered. Children come first.
    virtual void onEnter() {}
    virtual void onExit() {}

    // For kinds that move by themselves (figures, particles, gliding lists): while switched on, `animate` is called
    // after the actions of every step. `stopAllActions` doesn't end it.
    void setAnimating(bool);
    virtual void animate(double /*dt*/) {}

    // Asked only when `touch` is on and the point `hits`. True takes the touch: the rest of it comes here.
    virtual bool touchBegan(const Touch&) { return true; }
    virtual void touchMoved(const Touch&) {}
    virtual void touchEnded(const Touch&) {}
    virtual void touchCancelled(const Touch&) {}  // never a tap
    // Asked before the nodes below hear of a touch, and again while they hold it. False vetoes it for all of them.
    virtual bool letsTouchBelow(const Touch&) { return true; }
    // Asked front to back until one answers true.
    virtual bool backKeyPressed() { return false; }

private:
    friend class Director;
    friend class Input;
    friend struct Bury;
    template <class T, class... A>
    friend Owned<T> make(A&&...);

    void attach(Owned<Node>);
    void enter();
    void leave();
    void retire();
    Handle start(Performance&&);
    void schedule();
    bool needsTime() const { return running_ && (animating_ || !performances_.empty()); }
    void playActions(double dt, uint64_t frame, bool wholeFrame);

    Node* parent_ = nullptr;
    mutable std::vector<std::unique_ptr<Node>> children_;  // sorted when they are read
    std::vector<std::shared_ptr<Performance>> performances_;
    static inline uint64_t arrivals_ = 0;
    uint64_t arrival_ = 0;  // its number among all nodes ever added to a parent
    bool running_ = false;
    bool entered_ = false;  // has had its `onEnter` for this appearance
    bool detaching_ = false;
    bool paused_ = false;
    bool animating_ = false;
    bool scheduled_ = false;  // stands in the director's list of nodes that need time
};

template <class T, class... A>
Owned<T> make(A&&... args) {
    Owned<T> node(new T(std::forward<A>(args)...));
    static_cast<Node&>(*node).init();
    return node;
}

// A node of the design size that is placed by its corner and scaled about its middle.
class Layer : public Node {
public:
    Layer();
};

// Pause or resume a node and all below it, but for the nodes that `except` picks and all below those.
void pauseTree(Node&, const std::function<bool(const Node&)>& except = {});
void resumeTree(Node&, const std::function<bool(const Node&)>& except = {});
