#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Signal.h"
#include "engine/scene/TapSeries.h"

// The keys that edit a text.
enum class Key { enter, backspace, del, left, right, home, end };

// In units of g.
struct Acceleration {
    double x = 0, y = 0, z = 0;
    double timestamp = 0;  // seconds
};

// Hands what the player does to the running scene. The window feeds it, and so do tests. Points are in world space.
// Quick taps at one place are for what lay there at the first of them (`TapSeries`).
class Input {
public:
    void fingerDown(Point);
    void fingerMoved(Point);
    void fingerUp(Point);
    void fingerCancelled();
    void tap(Point);  // in the player's place; it belongs to no series
    void backKey();
    void accelerated(const Acceleration& sample) { accelerations_(sample); }

    // Cancels the touch for all who hold it but `node`.
    void claimTouch(const Node& node);

    // Tells a node of a touch's start, and of nothing more of it.
    static void showTouchStart(Node& node, const Touch& touch) { node.touchBegan(touch); }

    // The series of taps under way is also for a node that is clicked in another's place, and no longer for one that
    // does something else from now on.
    void include(const Node& node) { series_.include(node); }
    void forget(const Node& node) { series_.forget(node); }

    // One tap, one deed: while a node's touch handler runs, what may not happen twice unasked notes itself here, and
    // learns whether an earlier tap of the same series has done something.
    void noteDeed();
    bool repeatsDeed() const { return handling_ && series_.repeatsDeed(); }

    Point lastTouch() const { return touch_.point; }
    bool fingerIsDown() const { return down_; }

    Signal<const Touch&> touchedDown;  // before any node is asked; a text field ends its editing by it
    Signal<std::string_view> typed;
    Signal<Key> keyPressed;

    // Accelerometer samples reach `handler` while `node` runs and is not paused.
    void listenToAcceleration(Node& node, Callback<const Acceleration&> handler);
    void stopListeningToAcceleration(const Node& node) { accelerations_.forget(node); }

private:
    friend class Node;

    template <class F>
    void handle(F&& handler);
    bool offer(Node&, bool vetoed);
    bool ask(Node&, bool vetoed);
    bool offerBackKey(Node&);
    bool mayKeepTouch(Node&);
    bool isOvertaken() const;
    bool holdsTouch(const Node&) const;
    bool letGo(const Node&);
    void cancelTouchOf(Node&);
    void cancelTouchesBelow(const Node&);

    Touch touch_;
    TapSeries series_;
    uint64_t newest_ = 0;  // of all nodes, when the finger came down
    bool down_ = false;
    bool handling_ = false;       // a node's touch handler runs
    std::vector<Node*> holders_;  // front-most first; a node that leaves the running scene takes itself out
    Signal<const Acceleration&> accelerations_;
};
