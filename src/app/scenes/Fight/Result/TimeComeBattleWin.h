#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// What a fight or sweep of the timed trial or of the guild's dragon pulse has yielded, as `AcheronData` has it. A note
// may stand below.
class TimeComeBattleWin final : public AwardWindow {
public:
    explicit TimeComeBattleWin(Of of, std::string note = {}) : AwardWindow(of), note_(std::move(note)) {}

private:
    void initUI() override;

    std::string note_;
};
