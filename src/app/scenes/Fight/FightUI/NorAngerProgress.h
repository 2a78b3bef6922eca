#pragma once

#include "engine/scene/Node.h"

class ProgressBar;

// The horn beside the anger button, which fills from its tip. The tip is at `pos`.
class NorAngerProgress final : public Node {
public:
    void setProgress(double percent);
    double percent() const { return percent_; }

private:
    void init() override;

    ProgressBar* fill_ = nullptr;
    Node* light_ = nullptr;
    double percent_ = 0;
};
