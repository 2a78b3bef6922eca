/*
 * Adds the HUD, the crystals and a beginner's tutorial to the common fight layer. init hangs up
 * the tutorial, setUi builds the board and the info panel and resets the crystals, and checkWin
 * turns the director's finding about the enemies into the win event. Once the result is shown, the
 * tutorial is taken away.
 */
#include "app/scenes/Fight/NormalFight/NorFightLayer.h"

#include "app/Data/Player/UserData.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightUI/NorFightInfoUI.h"
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

constexpr int boardZ = 10, tutorialZ = 10000;  // in the scene; the board comes after the layer, which has the same
constexpr int InfoUIZorder = 50;               // over the background, under the units
constexpr int lastTutoredStep = 15;

}  // namespace

Owned<FightLayer> makeNorFightLayer() {
    return make<NorFightLayer>();
}

void NorFightLayer::init() {
    FightLayer::init();
    // The tutorial hangs in the scene and not in this layer, so it has to be removed separately at
    // the settlement.
    if (isTutored()) fightNewbie_ = the<FightDirector>().getFightScene()->addHomeChild(makeFightNewbie(), tutorialZ);
}

bool NorFightLayer::isTutored() const {
    // The limit is inclusive: a beginner at step 15 still gets the tutorial, at step 16 no more.
    return the<UserData>().getUserInfo().newbie_ && NewbieDialog::getServerStep() <= lastTutoredStep;
}

void NorFightLayer::removeFightNewbie() {
    if (fightNewbie_) fightNewbie_->remove();
}

NorFightUIBoard* NorFightLayer::board() const {
    // Null when there is no board or when it is of another type, so callers have to test the
    // result.
    return dynamic_cast<NorFightUIBoard*>(fightUIBoard.get());
}

void NorFightLayer::setUi() {
    // The crystals are cleared before the new board exists, so that it starts without those of an
    // earlier team. A derived layer may call this again in the middle of a battle.
    EnergyData::clear();
    FightDirector& director = the<FightDirector>();
    fightUIBoard = director.getFightScene()->addHomeChild(make<NorFightUIBoard>(), boardZ);
    director.setFightUIBoard(*fightUIBoard);
    setTickBPause(true);
    fightInfoUI = add<NorFightInfoUI>();
    fightInfoUI->z = InfoUIZorder;
}

void NorFightLayer::cbDeadNotify(BaseSoldier& dead) {
    the<EnergyData>().removeUselessCrystal();
    FightLayer::cbDeadNotify(dead);
}

void NorFightLayer::checkWin() {
    switch (the<FightDirector>().checkAllEnemyDead()) {
    case FightDirector::Enemies::standing: break;
    case FightDirector::Enemies::allDead:
        // The order of the tests matters: getCanWin is asked only if checkDeadSuccor has answered
        // false.
        if (!checkDeadSuccor() && getCanWin()) doEvent(FightEvent::towin);
        break;
    case FightDirector::Enemies::bossDead:
        // The death of the boss wins without those two tests. The win event goes out before the
        // rest of the enemies are set dead.
        doEvent(FightEvent::towin);
        setEnemyAllDead();
        break;
    }
}

// An expedition that is left from the pause dialog keeps that dialog until now.
void NorFightLayer::cbRequest(Request request, const Json& reply) {
    if (board()) board()->closePauseDialog();
    FightLayer::cbRequest(request, reply);
}

void NorFightLayer::showSettleLayer(const Json& reply) {
    FightLayer::showSettleLayer(reply);
    removeFightNewbie();
}
