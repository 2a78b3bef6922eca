#pragma once

#include "engine/figure/Figure.h"

// A trap on a cell. At a fixed period, perhaps after a warning, it takes a share of the hit points of whoever stands on
// it, of either side. A child of the fight node, and no unit.
class PitFall final : public Node {
public:
    explicit PitFall(std::string trapId) : id_(std::move(trapId)) {}

private:
    void init() override;
    void warn();
    void strike();

    std::string id_;
    Figure* armature_ = nullptr;
    double attackRate_ = 0;
    std::string particle_;  // empty without one
};
