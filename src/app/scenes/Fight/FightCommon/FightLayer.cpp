/*
 * Runs the course of a battle as a state machine whose actions mostly end by firing the next
 * event. After start, each wave passes through newro, where the field is rebuilt and the army
 * walks in, to fight. Deaths reach cbDeadNotify, and judge then decides between defeat, victory
 * and going on. A won wave leads to the next newro or, after the last, to the knockout show; a
 * defeat can be revived into the same wave. Many steps go on in callbacks of animations, so a
 * function's return doesn't mean that its step is over.
 */
#include "app/scenes/Fight/FightCommon/FightLayer.h"

#include "CommDef.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/FightWarmUp.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr int backgroundZ = 10, fightNodeZ = 100, bossComeZ = 1000;
constexpr float outPtX = GS_SCREEN_WIDTH + 200;  // where the army leaves a wave
constexpr double koSlowMotion = 0.55;

}  // namespace

FightLayer::FightLayer()
    : fsm_(FightState::start, [this]() -> std::vector<StateMachine<FightState, FightEvent>::Row> {
          using enum FightState;
          using enum FightEvent;
          // Each row has the event, the states it may come from, the state it leads to and the
          // action. Victory and defeat are reachable from fight alone, so a wave can't be decided
          // while it is being set up.
          return {
              {tostart, {start}, start, [this] { startEv(); }},
              {torestart, {win, fail}, start, [this] { startEv(); }},
              {tonewro, {win, start, idle}, newro, [this] { newRoundEv(); }},
              {tofight, {newro, revive}, fight, [this] { fightEv(); }},
              {towin, {fight}, win, [this] { winEv(); }},
              {tofail, {fight}, fail, [this] { failEv(); }},
              {torevive, {fail}, revive, [this] { reviveEv(); }},
              {toidle, {fight}, idle},
          };
      }()) {}

void FightLayer::init() {
    size = designSize;
    fightNode_ = &add<Node>();
    fightNode_->z = fightNodeZ;
    the<FightDirector>().setFightLayer(*this);
    // The waves must be loaded and the layer registered before the first event, since setting up a
    // wave reads both.
    putDungeonInfo();
    doEvent(FightEvent::tostart);
}

void FightLayer::putDungeonInfo() {
    stepData = the<DungeonData>().getStepInfo();
}

Node& FightLayer::addCover(uint8_t opacity, int zOrder) {
    // The director must have its scene by now. The reference kept in cover_ is weak, so isCovered
    // turns false by itself once the cover is gone.
    Node& cover =
        the<FightDirector>().getFightScene()->addHomeChild(make<ColorLayer>(Color::black.withAlpha(opacity)), zOrder);
    cover_ = cover;
    return cover;
}

void FightLayer::startEv() {
    const auto setUp = [this] {
        initStart();
        doEvent(FightEvent::tonewro);
    };
    // The set-up runs while the screen is fully black, and the fade shows a finished field. The
    // cover belongs to the scene and may outlive this layer, hence the whileAlive guards.
    addCover(255, 50000)
        .run(seq(call(whileAlive(setUp)), fadeOut(2.5), call(whileAlive([this] { checkStory(); })), removeSelf()));
}

void FightLayer::newRoundEv() {
    FightDirector& director = the<FightDirector>();
    director.checkNewbie(NewbieTPointType::NewRoundType);
    // Clearing comes first, as it would also sweep away enemies and obstacles that were already
    // placed for the new wave. The wave's data must follow before anything that reads curStepInfo.
    clearLastRound();
    setCurRoundData();
    FightWarmUp::forWave(curStepInfo);
    director.resetSoldierTab();
    showBackground();
    initEnemy();
    initHinder();
    initPitfall();
    initTwoSide([this] { announceBoss([this] { startFight(); }); });
}

// With the enemies go the obstacles and traps, and whatever bodies, bullets and effects are left.
void FightLayer::clearLastRound() {
    removeSummons(the<FightDirector>().getArmyArr());
    // The list is fetched anew: the summons have just left it, so their nodes are now swept away
    // with the rest.
    clearField(the<FightDirector>().getArmyArr());
}

void FightLayer::clearField(const Soldiers& kept) {
    // The low hit point warning is spared because it may last from one wave into the next.
    for (Node* child : fightNode_->children())
        if (std::ranges::count(kept, child) == 0 && child != lowHpAnim_.get()) child->remove();
    the<FightDirector>().setAllLiveArr();
}

void FightLayer::removeSummons(const Soldiers& side) {
    FightDirector& director = the<FightDirector>();
    // `side` is the caller's own copy of the list, so taking units out of the director's lists
    // doesn't disturb this loop.
    for (BaseSoldier* unit : side) {
        if (!unit->bCallSoldier) continue;
        unit->cancelActions();
        if (unit->caller) unit->caller->getBaseSkill().callSoldierDeadCallback();  // he may call the next one
        unit->isArmy() ? director.resetArmyArr(*unit) : director.resetEnemyArr(*unit);
    }
}

void FightLayer::setCurRoundData() {
    // Steps count from 1, so step 3 reads stepData[2]. A step past the end gives an empty wave.
    curStepInfo = size_t(curFightStep_) <= stepData.size() ? stepData[size_t(curFightStep_ - 1)] : Wave{};
    succorSent_ = succorArrived_ = 0;
    // A wave that names no way of appearing keeps the type and delay of an earlier one.
    if (curStepInfo.succor_type != SuccorType::none && curStepInfo.appearType != SuccorAppearType::none) {
        curAppearType_ = curStepInfo.appearType;
        curAppearDelay_ = curStepInfo.appearDelay;
    }
    if (succorGroups() > 0) refreshSuccorLabel();
    if (fightUIBoard && the<DungeonData>().getFightType() == FightType::Normal)
        fightUIBoard->refreshNormalMode(formatText("%d / %d", curFightStep_, stepData.size()));
}

void FightLayer::showBackground() {
    if (bg_) bg_->remove();
    bg_ = add<Sprite>(formatText("IMGUI/BattleField/fightBg/%d.jpg", curStepInfo.scene));
    bg_->pos = GS_SCREEN_CENTER;
    bg_->setScale(BGScale750_512);
    bg_->z = backgroundZ;
}

// Without a boss, `done` runs at once, within this call. With one, it waits for the warning and
// then for showNewCardBossAnim.
void FightLayer::announceBoss(Callback<> done) {
    if (!bossEnemy) return done();
    MusicDirector::pauseMusic();
    MusicDirector::playEffect("sound/bossCome.mp3");
    after(1, [] {
        MusicDirector::stopMusic();
        MusicDirector::playMusic("sound/bossBg.mp3");
    });
    auto& warning = add<ComArmature>(ArmatureFile::common("extra"));
    warning.pos = GS_SCREEN_CENTER;
    warning.z = bossComeZ;
    warning.addCallback([this, &warning, done] {
        warning.remove();
        showNewCardBossAnim(done);
    });
    warning.playAnim("bossCome");
}

void FightLayer::startFight() {
    // Needed before every wave, because winEv has put the world's speed back to 1.
    FightDirector::setDungeonSpeed();
    if (curFightStep_ == 1) return playReadyAnim();
    setTickBPause(false);
    doEvent(FightEvent::tofight);
}

void FightLayer::do1stRoundStartFight() {
    playHeroVoice();
    setTickBPause(false);
    doEvent(FightEvent::tofight);
}

// Runs after a revival too, not only at the start of a wave.
void FightLayer::fightEv() {
    FightDirector& director = the<FightDirector>();
    director.setArmyAndEnemyFight();
    director.checkNewbie(NewbieTPointType::FightStartType);
    startSuccorTick();
    checkOpenNewbie();
    judge();  // a side may be empty, or have died while nobody fought
}

void FightLayer::cbDeadNotify(BaseSoldier& dead) {
    FightDirector& director = the<FightDirector>();
    director.checkNewbie(NewbieTPointType::DeadPointType);
    // The lists are refreshed before the units are told, so that the dead one is no longer among
    // those called.
    director.setAllLiveArr();
    // A death during the walk-in counts as an arrival, or the layer would go on waiting for that
    // unit. Its effect on the outcome is judged when the fight starts.
    if (!getIsFightState()) return noteArrival(dead);
    for (BaseSoldier* unit : director.getLiveSoldierArr()) unit->deadCallback(dead);
    if (const BaseSoldier* leader = director.getFightLeader(); leader && leader->getBDead()) {
        showLowHPAnim(false);
        if (fightUIBoard) fightUIBoard->setLeaderBDead(true);
    }
    judge();
}

// Defeat is asked first, so when both sides fall together the battle is lost. The state is read
// again because doFailEvent normally leaves the fight.
void FightLayer::judge() {
    if (getIsFightState() && checkFail()) doFailEvent();
    if (getIsFightState()) checkWin();
}

// An empty army counts as lost. Once time is over, a unit's ability to revive no longer saves the
// side.
bool FightLayer::checkFail() const {
    const FightDirector& director = the<FightDirector>();
    return std::ranges::all_of(director.getArmyArr(), [&](const BaseSoldier* unit) {
        return unit->getBDead() && (director.countTimeOver || !unit->getCanRevive());
    });
}

void FightLayer::setEnemyAllDead() {
    for (BaseSoldier* enemy : the<FightDirector>().getEnemyArr())
        if (!enemy->getBLeader()) enemy->kill();
}

void FightLayer::stopRound() {
    succorTick_.stop();
    for (BaseSoldier* unit : the<FightDirector>().getLiveSoldierArr()) {
        unit->stopMove();
        unit->stopAttackTick();
        unit->stopMoveTick();
        // Enemies are only halted here and keep their state; FightDirector::revive sets them going
        // again with startFight.
        if (!unit->isArmy()) continue;
        unit->baseAi.resetAi();
        unit->doEvent(SoldierEvent::tostop);
    }
    showOrHideDark(false);
    setTickBPause(true);
    stopMieScale();
}

void FightLayer::winEv() {
    HFunc::setWorldTimeScale(1);
    the<FightDirector>().checkNewbie(NewbieTPointType::WinType);
    stopRound();
    // The step is raised before the test: with three waves, winning the second gives 3 and the
    // army moves on, winning the third gives 4 and the knockout follows. From here on
    // getCurFightStep names the coming wave.
    if (size_t(++curFightStep_) <= stepData.size()) return armyLeave();
    showLowHPAnim(false);
    MusicDirector::playEffect("sound/KO.mp3");
    // This has to come after the world's speed was set to 1 above, since setting that ends a slow
    // motion.
    FightDirector::setTimeScale(koSlowMotion);
    after(0.1, [this] { showKOAction(); });
}

void FightLayer::armyLeave() {
    if (fightTip_) fightTip_->remove();
    // Summons leave the list first, so that only the lasting team walks out.
    removeSummons(the<FightDirector>().getArmyArr());
    the<FightDirector>().setAllArmyNormalPos();
    hideHinder();
    armyAppear(outPtX, [this] {
        // The new wave is set up when the black has become opaque, after one second, and the cover
        // goes only after that.
        addCover(0, 10000).run(
            seq(fadeIn(1), call(whileAlive([this] { doEvent(FightEvent::tonewro); })), removeSelf()));
    });
}

// The units stay on the field, so a bought revival can take up the same wave where it stopped.
void FightLayer::failEv() {
    HFunc::setWorldTimeScale(1);
    stopRound();
    showLowHPAnim(false);
    showFailAction();
    MusicDirector::playEffect("sound/fail.mp3");
}

void FightLayer::reviveEv() {
    FightDirector& director = the<FightDirector>();
    // Left set, countTimeOver would make checkFail ignore every later chance of a unit to revive.
    director.bShift = director.countTimeOver = false;
    if (fightUIBoard) {
        fightUIBoard->setTickBPause(false);
        fightUIBoard->visible = true;
        fightUIBoard->setLeaderBDead(false);
        fightUIBoard->setBtnCanTouch(true);
        fightUIBoard->resetCountTime();
    }
    if (fightInfoUI) fightInfoUI->visible = true;
    FightDirector::setDungeonSpeed();  // the defeat has set it back, but its key still shows it
    doEvent(FightEvent::tofight);
    MusicDirector::resumeMusic();
}

void FightLayer::setTickBPause(bool paused) {
    if (fightUIBoard) fightUIBoard->setTickBPause(paused);
}
