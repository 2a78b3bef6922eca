#pragma once

#include "app/Common/Screens/Ui.h"

// The miner's level and experience. It shows the store's as it is made, and runs up to them at each `runToRecord`.
class MinerLevelBar final : public UiNode {
public:
    MinerLevelBar() : UiNode("CSB/MainCity/GemDig/MinerLevelBar.csb") {}

    void runToRecord();

private:
    void initUI() override { showRecord(); }
    void showRecord();
    void showLevel();
    void step();

    int level_ = 1;
    double fill_ = 0, target_ = 0;  // per cent; the target has 100 more for each level to go
    Handle running_;
};
