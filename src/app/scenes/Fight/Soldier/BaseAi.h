#pragma once

#include <optional>

#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "engine/base/Weak.h"
#include "engine/scene/Action.h"

// Walks its unit towards an opponent, one cell at a time: along the row when one stands in it, else to the nearest row
// that has one. Whether to attack instead is for the unit to say, after each step. The unit owns it.
class BaseAi {
public:
    explicit BaseAi(BaseSoldier& owner) : owner_(owner) {}

    void startSearch();
    void resetAi() { searchingTarget_ = {}; }
    // The first lock to run out lifts all; so does dropping the unit's timers.
    void setAiLockByTime(double seconds);
    bool locked() const { return bLock_ && lastLock_.running(); }

    void setForceTarget(BaseSoldier* taunter);
    BaseSoldier* getForcedTarget() const;  // while it lives

    // The cell that it stands on or walks to. Reinforcements don't drop there.
    void addPos(Cell cell) { claim_ = cell; }
    void addSelfPos();
    void removePos() { claim_.reset(); }
    std::optional<Cell> claim() const { return claim_; }

private:
    bool stepAlongRow(BaseSoldier& target);
    bool stepAcrossRows();
    bool letsOthersCome(int row);
    bool wait();
    bool breaksStandstill() const;

    BaseSoldier& owner_;
    Weak<BaseSoldier> searchingTarget_, forceTarget_;
    std::optional<Cell> claim_;
    int lastRow_ = 0, rowsTried_ = 0;  // since it last went along a row or struck
    Handle lastLock_;
    bool bLock_ = false;
};
