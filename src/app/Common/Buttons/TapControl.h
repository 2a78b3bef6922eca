#pragma once

#include "engine/widgets/Control.h"

// The press that sprite buttons, tabs, armature buttons and avatars share. It clicks when the finger lifts inside the
// touch area without ever having travelled; a cancelled touch never clicks. It has no size: its look lies around `pos`.
// It ignores touches for a moment after it first appears, so that the tap that opened its screen can't hit it too.
class TapControl : public Control {
public:
    // Set on a control that the tutorial clicks through `triggerTouch`: the same touch then doesn't click it again.
    bool isOpenGuide = false;

    // Turns something on and off: a double tap then turns it once.
    bool isSwitch = false;

    // A disabled control looks the same and lets new touches pass.
    void setBtnDisable(bool disable) { isDisable_ = disable; }
    bool isDisable() const { return isDisable_; }
    void sleep(double seconds);  // ignores touches as when it first appears, and the one under way
    bool pressed() const { return pressed_; }

    bool hits(Point world) const override {
        return (touchBox_ ? touchBox_->box() : touchArea()).contains(fromWorld(world));
    }

protected:
    struct Feel {
        double wakeSeconds;
        float travel;  // the most that a tap may move, along either axis
        TouchMode touch;
    };
    explicit TapControl(Feel);

    // Both in its own space. A touch box takes the area's place and counts for `wholeBox`, so that whoever points at
    // the control finds where it reacts.
    virtual Rect touchArea() const { return {}; }  // as it is at this moment
    void setTouchBox(Rect);

    virtual void pressChanged() = 0;
    virtual Point travelOf(const Touch& finger) const { return fromWorld(finger.point) - fromWorld(finger.start); }

    bool travelled() const { return travelled_; }
    void forgoClick() { travelled_ = true; }  // for the touch under way

    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;

private:
    void animate(double dt) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override { setPressed(false); }
    void setPressed(bool);

    Weak<Node> touchBox_;
    double asleepFor_;
    float travel_;
    bool isDisable_ = false;
    bool pressed_ = false;
    bool travelled_ = false;
};
