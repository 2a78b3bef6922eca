#pragma once

#include "engine/draw/ProgressBar.h"

// A picture cut to a disc around the node. Given an opacity it is dimmed to that, and `setProgress` fills it from below
// at full strength, with a line of light at the fill's edge: a cooldown.
class CircleClip : public Node {
public:
    CircleClip(std::string_view file, float diameter, std::optional<uint8_t> dimmedOpacity = {})
        : file_(file), diameter_(diameter), dimmedOpacity_(dimmedOpacity) {}

    void setProgress(double percent);  // throws on one that was made without an opacity

private:
    void init() override;

    std::string file_;
    float diameter_;
    std::optional<uint8_t> dimmedOpacity_;
    ProgressBar* fill_ = nullptr;
    Sprite* light_ = nullptr;
};
