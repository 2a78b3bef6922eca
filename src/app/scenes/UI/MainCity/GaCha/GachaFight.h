#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Team setup for the trial of the gods: five to seven heroes, and neither the leader nor his skills.
class GachaFightChooseLayer final : public FightChooseLayer {
public:
    GachaFightChooseLayer();

private:
    void setLeader() override {}
    void setSkills() override {}
    void initSkLight() override {}
    void setSkLight() override {}
    int getOpenDeck() const override { return 8; }
    bool getBDeckNotFull() const override { return false; }
    bool getBShowOpenTips() const override { return curCnt() >= params_.heroCnt; }
    void showOpenTips() const override;
    void initBottomDeck() override;
    Deck getMyDeck() const override;
    Deck saveDeck() override;
    void saveAndStartFight() override;
};

// What a floor of the trial has yielded.
class GachaBattleWin final : public CLayerBase {
public:
    GachaBattleWin() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;

    std::vector<StuffInfo> awards_;
};
