#pragma once

#include "engine/scene/Node.h"

class Figure;

// The bearer of a prize, which appears on a marker that the camera has found, and puts the prize box down. A touch
// opens the box, and again opens it anew.
class ARArmature final : public Node {
public:
    explicit ARArmature(std::string marker) : marker_(std::move(marker)) {}

private:
    void init() override;
    void onExit() override;
    void showBox();
    bool hits(Point world) const override;
    bool touchBegan(const Touch&) override;

    std::string marker_, color_;
    Figure* bearer_ = nullptr;
    Figure* box_ = nullptr;
    bool settled_ = false;  // the entrance is over
};
