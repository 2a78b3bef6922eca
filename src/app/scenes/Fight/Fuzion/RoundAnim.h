#pragma once

#include "engine/scene/Node.h"

class Figure;

// The banner of the three-team battle: before a round its number, after it the score. It plays once, calls back and
// goes.
class RoundAnim final : public Node {
public:
    void playRoundAnim(int round, Callback<> done);
    void showVSNum(int won, int lost, Callback<> done);

private:
    void init() override;
    void play(std::string_view animation, Callback<> done);
    void changeBone(std::string_view boneName, int number);

    Figure* armature_ = nullptr;
};
