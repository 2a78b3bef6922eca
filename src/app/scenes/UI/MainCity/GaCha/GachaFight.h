#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Team setup for the trial of the gods: five to seven heroes, and neither the leader nor his skills.
class GachaFightChooseLayer final : public FightChooseLayer {
public:
    GachaFightChooseLayer();
};

// What a floor of the trial has yielded.
class GachaBattleWin final : public AwardWindow {
public:
    GachaBattleWin() : AwardWindow(Of::fight) {}

private:
    void initUI() override;
};
