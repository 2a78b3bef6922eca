#pragma once

#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Team setup with a save button, for an arena's defence. It sends nothing and changes no store: its opener sends what
// `cbSetTeam` is given, and closes it on the reply.
class ArenaChooseLayer : public FightChooseLayer {
public:
    Callback<const Json&> cbSetTeam;

protected:
    using FightChooseLayer::FightChooseLayer;

    virtual void setDefendTeam() = 0;

private:
    void initBtns() override { addButtons("baocun", saveTeam); }
    void menuCallback(Button) override;
};

// The single arena's: the leader and up to four heroes.
class PvpChooseLayer final : public ArenaChooseLayer {
public:
    PvpChooseLayer() : ArenaChooseLayer({.dungeonType = DungeonType::Pvp, .isPvpDefend = true}) {}

private:
    void setDefendTeam() override;
};

// The nine-position arena's: five to nine heroes. The strip has a place for each position.
class WarlordsChooseLayer final : public ArenaChooseLayer {
public:
    WarlordsChooseLayer();

private:
    int getDefaultVPos() const override;
    void switchPos(Member& dragged, Point dropped) override;
    void setBottomDeck() override;
    void setDefendTeam() override;
};

// One of the three teams, of up to five heroes who stand in neither of the others. All three are saved.
class FuzionChooseLayer final : public ArenaChooseLayer {
public:
    explicit FuzionChooseLayer(int team);

private:
    void setDefendTeam() override;

    int selectDeckIndex_;
};
