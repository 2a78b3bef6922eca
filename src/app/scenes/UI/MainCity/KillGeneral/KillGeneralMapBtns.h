#pragma once

#include "app/Common/Buttons/TapControl.h"

class Figure;

// What stands on the map of the pass: a figure that can be tapped, and that rises above its neighbours while it does
// something.
class KillGeneralMapBtn : public TapControl {
public:
    void setDrop();  // falls onto the map
    virtual void setNormal() = 0;

protected:
    struct Look {
        std::string_view figure;
        Rect touchRect;
        int restZ;
        std::string drop;  // an animation
    };
    explicit KillGeneralMapBtn(Look);

    void init() override;
    void stepForward(bool);
    void rest(std::string_view animation);
    void act(std::string_view animation, Callback<> done = {});

private:
    void pressChanged() override { setScale(pressed() ? 0.9f : 1); }
    // Sideways on the screen: the map moves along with the finger.
    Point travelOf(const Touch& finger) const override { return {finger.travel().x, TapControl::travelOf(finger).y}; }

    Look look_;
    Figure* figure_ = nullptr;
    Callback<> done_;
};

// A barrier, with the player's flag on it once it is beaten. Whole groups of three come into sight together.
class KillGeneralBuildBtn final : public KillGeneralMapBtn {
public:
    KillGeneralBuildBtn(int barrier, int kind, Point flagAt);

    void setNormal() override;
    void flagSetNormal();
    void flagSetDrop();  // it is planted

private:
    void init() override;

    int barrier_, kind_;
    Point flagAt_;
    Figure* flag_ = nullptr;
};

// The box behind a barrier.
class KillGeneralBoxBtn final : public KillGeneralMapBtn {
public:
    KillGeneralBoxBtn(int box, int kind);

    void setNormal() override;
    void setBoxOpen(Callback<> done);

private:
    void init() override;

    int box_, kind_;
};
