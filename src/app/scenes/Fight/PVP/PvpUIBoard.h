#pragma once

#include "app/scenes/Fight/FightUI/FightLeaderHead.h"
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"
#include "rules/battles/ArenaTraits.h"

class PvpCrystalNode;

// The head-up display of a battle that is only watched: no touch reaches anything but the speed key. Both players'
// heads stand in the top corners, with their names and their teams' luck. It is made once both sides stand.
class PvpUIBoard final : public NorFightUIBoard {
public:
    PvpUIBoard(Arena arena, FightLeaderHead::Params opponent) : arena_(arena), opponent_(std::move(opponent)) {}

    void setTwoSideCystalData() override;
    void showLuckAnim();  // the two totals are weighed, and fly to their heads

private:
    void init() override;
    void initEnergyBoard() override;
    void autoUpdate() override {}

    void showChances();
    void initTwoSideHead();
    void addLeaderHead(FightLeaderHead::Params, SoldierGroupType);
    static int64_t getLuck(SoldierGroupType);

    Arena arena_;
    FightLeaderHead::Params opponent_;
    Node* heads_ = nullptr;
    PvpCrystalNode* cystalNode_ = nullptr;
};
