#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Team setup for the trial of the gods: five to seven heroes, and neither the leader nor his skills.
class GachaFightChooseLayer final : public FightChooseLayer {
public:
    GachaFightChooseLayer();
};

// What a floor of the trial has yielded.
class GachaBattleWin final : public CLayerBase {
public:
    GachaBattleWin() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;

    std::vector<StuffInfo> awards_;
};
