#pragma once

#include "app/Data/Arena/ArenaData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"

// One fight of the player's team against another player's, which nobody steers: in the single arena, unless a derived
// layer says otherwise. Both sides stand on their cells from the start. There is no draw: when the HUD's time is up,
// the player has lost.
class PvpFightLayer : public FightLayer {
public:
    void settleRequest() override;
    void showLowHPAnim(bool) override {}

protected:
    // Who fights. What can't be built leaves its cell empty.
    virtual Arena arena() const { return Arena::single; }  // whose store has the start
    virtual Deck ownDeck() const;
    virtual BattleTeam enemyTeam() const;

    void playReadyAnim() override;
    void winEv() override;
    void failEv() override;
    virtual void settleResult();  // the KO or fail show has ended
    virtual void showWin(const Json& reply);

private:
    void putDungeonInfo() override {}
    void initStart() override { initArmy(); }
    void initArmy() override;
    void initNorEnemy() override;
    void setUi() override;
    void newRoundEv() override;
    void fightEv() override;
    void checkWin() override;
    void winEnd() override { showEnded(); }
    void failEnd() override { showEnded(); }
    void showEnded();
    void cbRequest(Request, const Json& reply) override { showSettleLayer(reply); }
    void showSettleLayer(const Json& reply) override;
};
