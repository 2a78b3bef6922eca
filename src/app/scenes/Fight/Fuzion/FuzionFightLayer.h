#pragma once

#include "app/scenes/Fight/PVP/PvpFightLayer.h"

class RoundAnim;

// The match of the three-team arena: team meets team of the same number, without leaders and without a clock, until one
// player has won two rounds. Only one round's figures are held at a time.
class FuzionFightLayer final : public PvpFightLayer {
public:
    int roundIndex() const { return 1 + won_ + lost_; }  // once a round is decided, that of the next

private:
    void init() override;
    Arena arena() const override { return Arena::fuzion; }
    Deck ownDeck() const override;
    BattleTeam enemyTeam() const override;

    void playReadyAnim() override;
    void winEv() override;
    void failEv() override;
    void settleResult() override;
    void showWin(const Json& reply) override;

    RoundAnim& addRoundAnim();
    void checkFuzionWinFail();
    void nextFuzionRound();
    void clearFuzionRound();
    void showLoading();
    void loadOver();

    int won_ = 0, lost_ = 0;
};
