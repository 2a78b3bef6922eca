#include "app/scenes/Fight/NormalFight/NorFightLayer.h"

#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"

void NorFightLayer::setUi() {
    the<EnergyData>().clear();
}

void NorFightLayer::cbDeadNotify(BaseSoldier& dead) {
    the<EnergyData>().removeUselessCrystal();
    FightLayer::cbDeadNotify(dead);
}

void NorFightLayer::checkWin() {
    switch (the<FightDirector>().checkAllEnemyDead()) {
    case FightDirector::Enemies::standing: break;
    case FightDirector::Enemies::allDead:
        if (!checkDeadSuccor() && getCanWin()) doEvent(FightEvent::towin);
        break;
    case FightDirector::Enemies::bossDead:
        doEvent(FightEvent::towin);
        setEnemyAllDead();
        break;
    }
}
