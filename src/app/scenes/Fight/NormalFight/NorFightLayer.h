#pragma once

#include "app/scenes/Fight/FightCommon/FightLayer.h"

// The battles against the computer. A wave is won when all its enemies have come and are dead, or at once with the
// death of its boss.
class NorFightLayer : public FightLayer {
public:
    void cbDeadNotify(BaseSoldier& dead) override;

protected:
    void setUi() override;
    void checkWin() override;
};
