#pragma once

#include <functional>

#include "app/Data/Campaign/Wave.h"
#include "app/Network/RequestTarget.h"
#include "app/scenes/Fight/Buff/BaseBFBuff.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "engine/base/StateMachine.h"
#include "engine/scene/Node.h"

class Enemy;
class FightBoard;
class FightInfoBar;
struct Combatant;
class Sprite;

// "newro": a wave is set up and the army walks in. "idle": between two rounds of the night strike.
enum class FightState { start, newro, fight, win, fail, revive, idle };
// "torestart": after a round of the three-team arena.
enum class FightEvent { tostart, torestart, tonewro, tofight, towin, tofail, torevive, toidle };

// The battlefield, and the course of a battle on it: wave after wave, until the end request and the result screen. The
// scene owns it. Each mode derives its own, which brings the HUD and says when a wave is won; the units are children of
// the fight node, and the director has their lists. Each topic below has a source file of its own.
class FightLayer : public Node, public RequestTarget {
public:
    FightLayer();

    // ---- States and waves (FightLayer.cpp)

    void doEvent(FightEvent event) { fsm_.fire(event); }
    FightState getState() const { return fsm_.state(); }
    bool getIsFightState() const { return getState() == FightState::fight; }
    int getCurFightStep() const { return curFightStep_; }  // from 1
    Node& fightNode() const { return *fightNode_; }

    virtual void cbDeadNotify(BaseSoldier& dead);
    void judge();  // whether the fight is lost, else whether the wave is won
    bool checkFail() const;
    virtual void initLang() {}  // the first battle's sorceress has cast her last spell
    void setEnemyAllDead();     // but for their leaders

    // ---- Reinforcements (FightLayerSuccor.cpp)

    bool getCanWin() const { return succorArrived_ >= succorGroups(); }
    int getSuccorIdx() const { return succorArrived_ + 1; }
    bool checkDeadSuccor();  // sends the next group that waits for a cleared field; true when there was one

    // ---- The sides (FightLayerSides.cpp)

    void place(BaseSoldier&, Point);  // a unit of the fight node; the layer hears of its death

    // ---- Effects, and what units tell the HUD (FightLayerEffects.cpp). A tip takes the place of the one before.

    void playFightTip(std::string_view animation, Callback<> done = {});
    void playDiTuTip(std::string_view animation, Callback<> done = {});  // beneath the units
    void playKOAnim(Callback<> done);
    void showEarthQuake();
    void showOrHideDark(bool dark, BaseSoldier* lit = nullptr);
    void showMieScale(const Node& caster);
    void showSkillPassLight(const BaseSoldier& caster);
    bool getBMieScale() const { return bool(mieBg_); }
    void stopMieScale();
    virtual void showLowHPAnim(bool shown);
    void hideHinder();

    void setLeaderHp(double share);
    void setBossHp(double share);
    void setAngerProgress(double share);
    void setBtnCanTouch(bool);
    bool isCovered() const { return bool(cover_); }  // by the black between waves, which lies over any dialog

    void setBFBuff(int buffId) { bfBuff_ = BaseBFBuff(buffId); }
    const BaseBFBuff& getBFBuff() const { return bfBuff_; }

    // ---- The end (FightLayerEnd.cpp)

    virtual void settleRequest();  // tells the server how the battle has ended

protected:
    void init() override;

    // States and waves.
    virtual void putDungeonInfo();
    virtual void setCurRoundData();
    virtual void newRoundEv();
    virtual void startFight();
    virtual void fightEv();
    virtual void checkWin() = 0;
    virtual void winEv();
    virtual void doFailEvent() { doEvent(FightEvent::tofail); }
    virtual void failEv();
    virtual void reviveEv();
    void do1stRoundStartFight();
    void clearLastRound();
    static void removeSummons(const Soldiers&);
    void clearField(const Soldiers& kept);  // of all others
    void showBackground();
    void stopRound();  // both sides, the HUD's timers, reinforcements, dark and zoom
    void setTickBPause(bool paused);

    // The sides.
    virtual void initStart();
    virtual void setUi() {}  // sets `fightUIBoard` and `fightInfoUI`
    virtual void initArmy();
    virtual void initEnemy();
    virtual void initNorEnemy();
    virtual void initHinder();
    virtual void initPitfall();
    virtual void initTwoSide(Callback<> done);
    virtual void playReadyAnim();
    virtual void playHeroVoice();
    int nextArmyTag() { return ++armyTagBase_; }
    int nextEnemyTag() { return ++enemyTagBase_; }
    // Who walks in waits beside the field until then.
    enum class Entry { walksIn, standsThere };
    using Recruit = std::function<BaseSoldier&(const Combatant&)>;
    // Takes the place of the side's present team. `recruit` makes the unit of each, in the fight node.
    void placeTeam(SoldierGroupType, const std::vector<Combatant>&, Entry, const Recruit&);
    void deploy(BaseSoldier&, Cell home, Entry = Entry::walksIn);
    void takeAsLeader(BaseSoldier&);
    void enlistArmy(const Soldiers&);

    // The end.
    virtual void showKOAction();
    virtual void showFailAction();
    virtual void winEnd() { settleRequest(); }  // these two when the show is over
    virtual void failEnd();
    virtual void showSettleLayer(const Json& reply);
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;  // leaves the battle, without a result

    std::vector<Wave> stepData;
    Wave curStepInfo;
    Weak<FightBoard> fightUIBoard;
    Weak<FightInfoBar> fightInfoUI;
    Weak<BaseSoldier> bossEnemy;  // of this wave

    Node& addCover(uint8_t opacity, int zOrder);  // of black, in the scene

private:
    void startEv();
    void announceBoss(Callback<> done);
    void armyLeave();

    int succorGroups() const;
    void startSuccorTick();
    void showSuccor();
    void sendGroup(const std::vector<WaveMonster>&, int number);
    void groupArrived(int number);
    void refreshSuccorLabel();

    Enemy& addEnemy(const WaveMonster&, Point);
    Json check31CardInfo(std::string_view slotValue) const;
    void armyAppear(std::optional<float> toX, Callback<> done);
    void noteArrival(const BaseSoldier&);
    void checkShow31Succor(Callback<> done);
    void showNewCardBossAnim(Callback<> done);
    void checkStory();
    void checkOpenNewbie();

    void playTip(Weak<Node>& shown, int zOrder, std::string_view animation, Callback<> done);

    void endAfterKO(std::string_view groundTip, Callback<> end);
    void sendEndRequest();

    StateMachine<FightState, FightEvent> fsm_;
    Node* fightNode_ = nullptr;
    Weak<Sprite> bg_;
    Weak<Node> cover_;
    int curFightStep_ = 1;
    int armyTagBase_ = 1000, enemyTagBase_ = 2000;

    Weak<BaseSoldier> chargeArmy_;             // the lent hero
    std::vector<const BaseSoldier*> walkers_;  // those whom the layer still waits for
    Callback<> onAllArrived_;

    int succorSent_ = 0, succorArrived_ = 0;  // groups of this wave
    SuccorAppearType curAppearType_ = SuccorAppearType::whenCleared;
    double curAppearDelay_ = 0;
    Handle succorTick_;

    Weak<Node> fightTip_, dituTip_, koAnim_, lowHpAnim_, mieBg_;
    Handle mieScaleAction_;
    BaseBFBuff bfBuff_;
};
