#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// What a fight or a sweep in the monster lair has yielded.
class WarcraftBattleWin final : public AwardWindow {
public:
    explicit WarcraftBattleWin(Of of) : AwardWindow(of) {}

private:
    void initUI() override;
};
