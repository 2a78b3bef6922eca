#pragma once

#include "app/Data/Campaign/NightStrike.h"
#include "app/scenes/Fight/NormalFight/NorFightLayer.h"

// The robbery of a caravan: the player's team, and after it his accomplice's, against the owner's and then the guard's.
// Each round sets a team of either side face to face. Who wins it stays, as he is, and meets the next.
class NightFightLayer final : public NorFightLayer {
private:
    void init() override;
    void putDungeonInfo() override {}
    void setCurRoundData() override;
    void initHinder() override {}
    void initPitfall() override {}
    void initTwoSide(Callback<> done) override { done(); }
    void initArmy() override;
    void initEnemy() override;
    void setUi() override;

    void newRoundEv() override;
    void setNewRoundSoldier();
    void winEv() override;
    void doFailEvent() override;
    void goToNextRound(SoldierGroupType winner);
    static Soldiers standing(SoldierGroupType);
    static void resetPos(const Soldiers&);

    void settleRequest() override;
    void failEnd() override;
    void showSettleLayer(const Json& reply) override;

    StrikeTeam accomplice_;
    std::vector<StrikeTeam> enemies_;       // the owner's, and the guard's if there is one
    size_t ownIndex_ = 0, enemyIndex_ = 0;  // of the teams that fight now
    std::optional<SoldierGroupType> lastWinner_;
};
