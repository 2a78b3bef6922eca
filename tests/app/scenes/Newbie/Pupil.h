#pragma once

#include "app/TestStage.h"

// A player who does as he is told: he taps what a pointer, a hand or a dialogue shows. Where none shows anything he
// goes on to the next room, presses its fight button, or takes the way back. He fights real battles.
class Pupil {
public:
    explicit Pupil(TestStage& stage) : stage_(stage) {}

    // Throws `NotThere`, with what he last tapped, when that takes more than `seconds` of the game's time.
    void followUntil(const std::function<bool()>& arrived, double seconds = 400);

    std::function<void(const std::string& what)> beforeTap;  // "pointer", "story", or the name of a node

private:
    bool obey();
    bool fight();
    void findHisOwnWay();
    bool tapFirstOf(std::initializer_list<std::string> names);
    void tap(const std::string& what, Point);

    TestStage& stage_;
    double idle_ = 0;
    std::vector<std::string> trail_;
};
