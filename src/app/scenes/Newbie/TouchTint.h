#pragma once

#include "app/scenes/Newbie/GuideStepParams.h"

class Sprite;

// The guides' pointer: a pulsing ring and a hand on a target, perhaps a text beside them, and a filter that lets only
// the target be touched. It follows its target, stays inside the window, and goes when its step is done. The guide
// machine shows it.
class TouchTint final : public Layer {
public:
    explicit TouchTint(GuideStepParams step) : step_(std::move(step)) {}

    Callback<> onTimeUp;      // with `deleteTime`
    Callback<> onTargetLost;  // the target was removed untouched

    bool hits(Point) const override { return true; }

private:
    void init() override;
    void showHand();
    void addTextBox();
    void follow();
    void aim();
    void placeTextBox();
    Rect window() const;
    bool touchBegan(const Touch&) override;
    bool backKeyPressed() override;
    void activate(const Touch&);
    void end(const Callback<>& tell);

    GuideStepParams step_;
    Rect rect_;             // where a touch counts
    Node* spot_ = nullptr;  // at the target point; holds ring and hand
    Node* textBox_ = nullptr;
    std::optional<Point> textFor_;  // the target point for which the text has found its place
    bool canTouch = false;
};
