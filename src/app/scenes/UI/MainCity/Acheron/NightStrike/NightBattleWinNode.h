#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// What a won robbery has yielded.
class NightBattleWinNode final : public AwardWindow {
public:
    NightBattleWinNode() : AwardWindow(Of::fight, {.bDark = true, .animType = LBAnimType::SCALEOUT}) {}

private:
    void initUI() override;
};
