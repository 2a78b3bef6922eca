#pragma once

#include "app/TestStage.h"

// One screen, or one form of a screen. A feature adds its rows in a file of its own, and its line to `allScreens`:
// from then on they are looked at in three window shapes, and the random player plays them.
struct ScreenRow {
    static constexpr char outside[] = "(outside)";     // a touch near the window's left edge closes it
    static constexpr char byItself[] = "(by itself)";  // it goes when its time is up

    std::string name;                       // also of its picture
    std::function<void(TestStage&)> reach;  // from the home scene, with nothing open
    std::string wayOut = "closeBtnNode";    // the node whose tap closes it, or one of the two above
    double lookAfter = 1;                   // seconds
};
using ScreenRows = std::vector<ScreenRow>;

ScreenRows allScreens();

ScreenRows toolkitScreens();
ScreenRows networkScreens();
ScreenRows sampleScreens();
ScreenRows loginScreens();
