#pragma once

#include <gtest/gtest.h>

#include "app/TestStage.h"

// One screen, or one form of a screen.
struct ScreenRow {
    static constexpr char outside[] = "(outside)";     // a touch near the window's left edge closes it
    static constexpr char byItself[] = "(by itself)";  // it goes when its time is up
    static TestAccount wellOff() { return account().lv(60).gold(5'000'000).coin(50'000); }

    std::string name;                       // also of its picture
    std::function<void(TestStage&)> reach;  // from the home scene, with nothing open
    // The node whose tap closes it, or one of the two above. It is tapped again while it shows and he isn't home.
    std::string wayOut = "closeBtnNode";
    double lookAfter = 1;  // seconds
    TestAccount player = wellOff();
    std::vector<std::string> meant;  // blemishes that hold one of these are there by design
    bool heedsEscape = true;         // which then leads home
    int featureLevel = 1;            // the setting, for a screen that the usual edition hides
};
using ScreenRows = std::vector<ScreenRow>;

// Opens each in three window shapes, finds no blemish (Blemishes.h), and closes it. SCREENS=Tip plays only the rows
// whose names hold that; SHOTS_DIR=FOLDER saves their pictures.
void lookAtScreens(const ScreenRows&);
// Lets the random player loose on each. PLAYER_TAPS and PLAYER_SEED make it a longer game, or another.
void playScreensAtRandom(const ScreenRows&);

// A feature's rows, in a test file of its own; they become the two tests of `ArenaScreens`:
//     SCREENS(Arena) {
//         return {{.name = "Arena", .reach = [](TestStage& stage) { open<PvpLayer>(stage.scene()); },
//                  .player = account().full()}};
//     }
#define SCREENS(Feature)                               \
    static ScreenRows rowsOf##Feature();               \
    TEST(Feature##Screens, OpenLookWholeAndClose) {    \
        lookAtScreens(rowsOf##Feature());              \
    }                                                  \
    TEST(Feature##Screens, WithstandTheRandomPlayer) { \
        playScreensAtRandom(rowsOf##Feature());        \
    }                                                  \
    static ScreenRows rowsOf##Feature()
