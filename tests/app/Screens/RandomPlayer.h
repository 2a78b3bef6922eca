#pragma once

#include "app/Screens/HomeStage.h"
#include "app/Screens/ScreenTable.h"
#include "engine/base/Random.h"

// Plays one row of screens without sense or patience, on a line that spoils a fifth of all requests, with every return
// code. Nothing may throw, darkening never adds up, and whatever he has opened, there is a way home.
class RandomPlayer {
public:
    RandomPlayer(const ScreenRow&, std::set<std::string> waysOut, uint64_t seed);

    void play(std::optional<int64_t> taps);  // unless told, the more there is to press, the longer he stays

private:
    void spoilLine();
    void visit();
    void reach();
    std::vector<Control*> shownControls();
    Point anywhere();
    Point aim();
    void touch();
    void idle();
    void comeBack();
    void check();
    void goHome();

    const ScreenRow& row_;
    HomeStage stage_;
    Random dice_;
    std::vector<std::string> waysOut_;
    int64_t taps_ = 0, lastTap_ = 0;
};
