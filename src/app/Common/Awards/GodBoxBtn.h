#pragma once

#include "app/Common/Buttons/TapControl.h"

class Figure;

// A chest that waits for a tap.
class GodBoxBtn final : public TapControl {
public:
    GodBoxBtn() : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::shares}) {}

    void setBoxOpen(Callback<> opened);  // it bursts open
    void showOpen(bool);                 // at once

private:
    void init() override;
    Rect touchArea() const override { return {{-52, -46}, {104, 96}}; }
    void pressChanged() override;

    Figure* armature_ = nullptr;
};
