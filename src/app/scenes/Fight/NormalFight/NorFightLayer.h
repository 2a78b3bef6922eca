#pragma once

#include "app/scenes/Fight/FightCommon/FightLayer.h"

class NorFightUIBoard;

// The battles against the computer, with their HUD, their crystals and, for a beginner, the tutorial. A wave is won
// when all its enemies have come and are dead, or at once with the death of its boss. The field takes no touches.
class NorFightLayer : public FightLayer {
public:
    void cbDeadNotify(BaseSoldier& dead) override;
    NorFightUIBoard* board() const;

protected:
    void init() override;
    virtual bool isTutored() const;
    void setUi() override;
    void checkWin() override;
    void cbRequest(Request, const Json& reply) override;
    void showSettleLayer(const Json& reply) override;

private:
    void removeFightNewbie();

    Weak<Node> fightNewbie_;
};
