#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/battles/ArenaTraits.h"

// A won fight of any arena, over the battle: who fought, the award, the new rank and the best one. Its button leaves
// the battle.
class ArenaBattleWin final : public CLayerBase {
public:
    ArenaBattleWin(Arena, Json result, int decidingRound = 2);

private:
    void initUI() override;
    void showTeam();
    void showRanks();

    Arena arena_;
    Json result_;
    int decidingRound_;
    bool left_ = false;
};
