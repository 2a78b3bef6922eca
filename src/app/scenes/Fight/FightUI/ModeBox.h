#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Campaign/DungeonType.h"

// The box at the top of a battle that counts its waves, its reinforcements or its time, and the clock behind it.
class ModeBox final : public Node {
public:
    // A count-down starts at `seconds`.
    ModeBox(FightType, DungeonType, int64_t seconds);

    Callback<> onTimeOver;

    FightType shows() const { return shows_; }
    void setText(std::string_view text) { ui_.text("modeText", text); }
    void setRunning(bool);
    void reset();              // a count-down starts anew
    double countTime() const;  // left or gone, in seconds; 0 without a clock

private:
    void init() override;
    void updateCount();
    void showTime();

    FightType shows_;
    bool hidden_;
    int way_;  // of the clock: -1 down, 1 up, 0 when there is none
    int64_t startSteps_, steps_;
    Ui ui_;
    Handle tick_;
};
