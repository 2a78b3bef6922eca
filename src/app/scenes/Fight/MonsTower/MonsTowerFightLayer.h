#pragma once

#include "app/scenes/Fight/NormalFight/NorFightLayer.h"

// One attempt at the guard of a tower's room, who keeps the wounds that the guild has dealt him. Won or lost, it
// reports the harm that it has done.
class MonsTowerFightLayer final : public NorFightLayer {
public:
    void settleRequest() override;

private:
    void initArmy() override;
    void initNorEnemy() override;
    void failEnd() override { settleRequest(); }
    void showSettleLayer(const Json& reply) override;

    int64_t guardsHp() const;  // now

    int64_t totalHp_ = 0, initHp_ = 0;
};
