#pragma once

#include "app/Data/Campaign/DungeonType.h"

// What the mode and the tutorial change in stats and damage.
struct FightRules {
    static FightRules current();  // from the stores

    // The modes of one team against one other player's, in which hit points last longer and the stronger side hits
    // harder.
    bool isDuel() const;

    DungeonType dungeonType = DungeonType::Normal;
    bool newbie = false;       // in the tutorial nothing is left to chance, and the leader is ten times as tough
    bool firstBattle = false;  // the scripted one
    double pvp_hp_rate = 1, pvp_bigger_atk_rate = 1;
};
