#pragma once

#include "engine/draw/Sprite.h"

// A sprite of which only a share shows.
class Progress : public Sprite {
public:
    using Sprite::Sprite;

    void setPercent(double);  // kept within 0 and 100
    double percent() const { return percent_; }

private:
    double percent_ = 100;
};

enum class Side { left, right, bottom, top };

// Fills from one side.
class ProgressBar : public Progress {
public:
    using Progress::Progress;

    Side from = Side::left;

    void draw(Renderer&, const Paint&) override;
};

// Fills round its middle, starting at twelve o'clock.
class ProgressRing : public Progress {
public:
    using Progress::Progress;

    bool clockwise = true;

    void draw(Renderer&, const Paint&) override;
};

// For bars and rings.
Action progressTo(double seconds, double percent, Ease = {});
Action progressFromTo(double seconds, double from, double to, Ease = {});
