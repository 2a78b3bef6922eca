#pragma once

#include "app/Data/Campaign/KillGeneralData.h"
#include "app/scenes/Fight/NormalFight/NorFightLayer.h"

// An attempt at a barrier of the generals' pass: ninety seconds against another lord's team. Both sides begin with the
// wounds of earlier attempts, and the player with the crystals of his last win there.
class KGFightLayer final : public NorFightLayer {
private:
    void init() override;
    void initStart() override;
    void putDungeonInfo() override {}
    void setCurRoundData() override;
    void initHinder() override {}
    void initPitfall() override {}
    void initArmy() override;
    void initEnemy() override;
    std::string deckKeyOf(const BaseSoldier&) const;
    void setInitHp(const Soldiers&, const KillGeneralData::Health&) const;
    Json healthOf(const Soldiers&) const;

    void winEv() override;
    void settleRequest() override;
    void failEnd() override { settleRequest(); }
    void showSettleLayer(const Json& reply) override;

    std::string theirLeader_;  // his id; the player's own stays at home
};
