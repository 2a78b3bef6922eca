#pragma once

#include <typeindex>

#include "engine/scene/Node.h"

// Quick taps at one place. All of them are for what lay there at the first: nobody means what has come since, nor what
// lies behind a window that has gone.
class TapSeries {
public:
    static constexpr float reach = 20;  // points from one tap to the next

    void tap(Point, double time);     // goes on with the series, or begins another
    void end() { hasEnded_ = true; }  // the next tap begins another
    bool isRepeated() const { return tap_ > 1 && !hasEnded_; }

    void meet(const Node&);         // the tap came to it, whether or not it takes taps now; only the first counts
    void include(const Node&);      // from now on, whichever tap it is
    bool isFor(const Node&) const;  // for each node that it came to, if it is the first
    void forget(const Node&);       // as if it had come only now

    void noteDeed() {
        if (!deed_) deed_ = tap_;
    }
    bool repeatsDeed() const { return deed_ && *deed_ < tap_; }  // an earlier tap has done something

private:
    struct Found {
        Weak<const Node> node;
        std::type_index kind;
        std::string name, holder;
        Weak<const Node> screen;
    };

    static Found describe(const Node&);

    bool hasEnded_ = true;
    double begun_ = 0, latest_ = 0;
    Point place_;
    int tap_ = 0;
    std::optional<int> deed_;   // the first tap that has done something
    std::vector<Found> found_;  // by the first tap
};
