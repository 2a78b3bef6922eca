#pragma once

#include "engine/widgets/ScrollView.h"

// A mouse's wheel, which turns the list under the pointer.
class Wheel {
public:
    void turn(Point pointer, double notches);  // away from the player, and so towards the list's start

private:
    Weak<ScrollView> list_;  // the last, which may still be on its way
    Point goal_;
};
