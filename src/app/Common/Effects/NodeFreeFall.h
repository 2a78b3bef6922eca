#pragma once

#include "engine/scene/Node.h"

// Throws another node along three bouncing arcs, a step a frame; then calls `func` and removes itself. Add it to the
// running scene beside its target.
class NodeFreeFall : public Node {
public:
    struct Params {
        double vx = 0, vy = 0;  // points for each simulated second
        float ground_y = 0;
        double duration = 0;  // a step simulates this many hundredths of a second
        Weak<Node> target;
        Callback<> func;
    };

    explicit NodeFreeFall(Params params) : fall_(std::move(params)) {}

private:
    void init() override;
    void step();

    Params fall_;
    Point place_;  // the target's; the fall goes on to its end without one
    double sinceBounce_ = 0;
    int bounces_ = 0;
};
