#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// How long a last stand has held, and what that has yielded.
class AcherBattleWin final : public AwardWindow {
public:
    AcherBattleWin(int groups, double seconds) : AwardWindow(Of::fight), groups_(groups), seconds_(int64_t(seconds)) {}

private:
    void initUI() override;

    const int groups_;
    const int64_t seconds_;
};
