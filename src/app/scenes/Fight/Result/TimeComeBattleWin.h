#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// What a fight or sweep of the timed trial or of the guild's dragon pulse has yielded, as `AcheronData` has it.
class TimeComeBattleWin final : public AwardWindow {
public:
    explicit TimeComeBattleWin(Of of) : AwardWindow(of) {}

private:
    void initUI() override;
};
