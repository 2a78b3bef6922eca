/*
 * Builds the battle controls and connects them to the FightDirector, the EnergyData and the units.
 * Taps and auto fight share the same buttons and heads, so both pass the same checks before a
 * skill starts. Crystal changes reach the heads through the crystal board, and the mode box
 * reports the end of its time to doFail. setTickBPause starts and stops the clock, the cooldowns
 * and the crystal timer together; auto fight has its own timer and looks at the fight state
 * instead.
 */
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/FightUI/CrystalBoard.h"
#include "app/scenes/Fight/FightUI/HudRow.h"
#include "app/scenes/Fight/FightUI/ModeBox.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/FightUI/PauseLayer.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/GreatBlow.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "engine/base/Settings.h"

namespace {

// Seconds for the clock when the battle mode supplies no time of its own.
constexpr int64_t COUNTTIME = 90;
constexpr double crystalTick = 0.05;
// At 0.05 seconds a tick, 240 ticks make 12 seconds.
constexpr int ticksForACrystal = 240;
constexpr int autoLevel = 15, speedLevel = 50, lastLevelWithHint = 35;
constexpr int keysZ = 2000;  // above the blocker of the modes that are only watched
constexpr Point firstHeadPos{1260, 64};
constexpr float headGap = 130;

std::string autoKey() {
    // The user's id is part of the key, so accounts on one device keep separate choices.
    return user().uid_ + "bAuto";
}

int savedSpeed() {
    // Any stored value other than 2, a missing one included, counts as normal speed.
    return the<Settings>().getInt(FightDirector::speedKey()) == 2 ? 2 : 1;
}

ButtonLook speedLook() {
    return {formatText("Img/Fight/pause/speed%d.png", savedSpeed())};
}

}  // namespace

void NorFightUIBoard::init() {
    topRow_ = &add<HudRow>(HudRow::top);
    bottomRow_ = &add<HudRow>(HudRow::bottom);
    // The order matters: the rows must exist before anything is put in them, initMyDeck may lock
    // the anger button made here, and the crystal board is placed by the last head.
    if (the<FightDirector>().getFightLeader()) init3SkillBtn();
    initBtns();
    checkFightType();
    initMyDeck();
    initEnergyBoard();
    xiangkeSp = &topRow_->add<Sprite>("Img/Fight/ui/xiangke.png");
    xiangkeSp->pos = {60, 555};
    xiangkeSp->visible = user().lv_ <= lastLevelWithHint;
    // Comes last because it switches the light among the keys. The timer may start now, since
    // autoUpdate does nothing until the fight state is reached.
    setAutoFight(BattleMode::current().autoKey && the<Settings>().getBool(autoKey()));
}

// ---- The leader's skills

void NorFightUIBoard::init3SkillBtn() {
    const auto addButton = [this](enSkBtnType type, const char* buttonName, float x) {
        NorSkBtn& button = bottomRow_->add<NorSkBtn>(type, *the<FightDirector>().getFightLeader());
        button.name = buttonName;
        button.pos = {x, 64};
        button.onClick = [this, &button] { triggerSkill(button); };
        return &button;
    };
    huSkBtn = addButton(enSkBtnType::Temple, "huSkBtn", 80);
    shenSkBtn = addButton(enSkBtnType::Shen, "shenSkBtn", 205);
    mieSkBtn = addButton(enSkBtnType::Anger, "mieSkBtn", 330);
}

std::vector<NorSkBtn*> NorFightUIBoard::skillButtons() const {
    // The three buttons are made together, so one of them stands for all. The order is also the
    // one in which auto fight tries them: anger, god weapon, temple.
    return mieSkBtn ? std::vector{mieSkBtn, shenSkBtn, huSkBtn} : std::vector<NorSkBtn*>{};
}

bool NorFightUIBoard::leaderIsFree() {
    const BaseSoldier* leader = the<FightDirector>().getFightLeader();
    return leader && !leader->getBaseSkill().getSkillBRunning() && !leader->getAttackEventBlock();
}

bool NorFightUIBoard::shenSkReady() const {
    return shenSkBtn && shenSkBtn->getCanRelease() && !the<FightDirector>().bShift && leaderIsFree();
}

void NorFightUIBoard::triggerSkill(NorSkBtn& button) {
    // Checked before anything is spent, so a press while the leader is busy costs neither his
    // anger nor the button's cooldown.
    if (!leaderIsFree()) return;
    FightDirector& director = the<FightDirector>();
    if (&button == mieSkBtn) {
        director.getFightLeader()->resetAnger();
        director.startKongSkill();
    } else {
        &button == shenSkBtn ? director.startShenSkill() : director.startTempleSkill();
    }
    button.dealReleaseSk();
}

void NorFightUIBoard::setLeaderBDead(bool dead) {
    for (NorSkBtn* button : skillButtons()) button->setLeaderBDead(dead);
}

void NorFightUIBoard::setAngerProgress(double share) {
    if (mieSkBtn) mieSkBtn->setAngerProgress(share);
}

// ---- The keys

void NorFightUIBoard::initBtns() {
    Node& row = add<HudRow>(HudRow::top);
    // The keys get a row of their own because their z differs from that of the rest of the top
    // row.
    row.z = keysZ;
    keys_ = Ui::load(row, "CSB/Fight/Keys.csb");
    keys_->button("pauseBtn", {"Img/Fight/pause/pause.png"}, [this] {
        // Nothing opens while the fight layer is covered, so a second press cannot stack another
        // pause dialog.
        if (!the<FightDirector>().getFightLayer()->isCovered()) pauseLayer_ = open<PauseLayer>(*this);
    });
    autoKey_ = &keys_->button("autoBtn", {"Img/Fight/pause/auto.png"}, [this] { toggleAutoFight(); });
    autoKey_->isSwitch = true;
    keys_->get("autoLight").run(forever(rotateBy(0.2, 20)));
    pauseBtn = &keys_->get("pauseBtn");
    autoBtn = &keys_->get("autoBtn");

    autoBtn->visible = BattleMode::current().autoKey;
    pauseBtn->visible = BattleMode::current().pauseKey && NewbieDialog::getOpenStep() != "2_2_2";
    // Without the speed key the scale is put back to 1, so that a faster speed set earlier does
    // not carry on where the player cannot change it.
    if (FightDirector::getCanSetWorldSpeed() && user().lv_ >= speedLevel)
        initSpeedBtn();
    else
        HFunc::setWorldTimeScale(1);
}

void NorFightUIBoard::initSpeedBtn() {
    speedBtn = &keys_->get("speedBtn");
    StandardButton& key = keys_->button("speedBtn", speedLook(), {});
    key.isSwitch = true;
    key.onClick = [&key] {
        // The remainder swaps the two speeds: 1 % 2 + 1 is 2, and 2 % 2 + 1 is 1. It is stored
        // first, because the look and the time scale below read it back.
        the<Settings>().set(FightDirector::speedKey(), savedSpeed() % 2 + 1);
        key.setLook(speedLook());
        HFunc::setWorldTimeScale(savedSpeed());
    };
}

void NorFightUIBoard::closePauseDialog() {
    if (pauseLayer_) pauseLayer_->deleteMe();
}

void NorFightUIBoard::toggleAutoFight() {
    // Either condition is enough to unlock auto fight: level 15 or the first VIP level.
    if (user().lv_ < autoLevel && user().viplv_ < 1) return QuickAlert::showDlg(getLanText("NorFightUIBoardTip1"));
    setAutoFight(!getBAuto());
    the<Settings>().set(autoKey(), getBAuto());
}

void NorFightUIBoard::setAutoFight(bool on) {
    autoTick_.stop();
    // The running timer is itself the on state that getBAuto reports; there is no separate flag to
    // keep in step.
    if (on) autoTick_ = every(1, [this] { autoUpdate(); });
    if (keys_) keys_->show("autoLight", on);
}

// One release a second at most. The god weapon is kept for a great blow, where a boss has one.
void NorFightUIBoard::autoUpdate() {
    if (!the<FightDirector>().getIsFightState()) return;
    const GreatBlow* blow = GreatBlow::ofTheWave();
    // A raised great blow comes before everything else, and the return uses up this second's
    // release.
    if (blow && blow->isRaised() && shenSkBtn && shenSkBtn->getCanRelease()) return shenSkBtn->triggerTouch();
    // The heads stand in order of fight power, so the strongest ready hero goes first. The skill
    // buttons below get a turn only when no head is ready.
    if (const auto head = std::ranges::find_if(autoHeadArr, &NorFightHead::getCanRelease); head != autoHeadArr.end())
        return (*head)->releaseSkillByAuto();
    for (NorSkBtn* button : skillButtons())
        if (!(blow && button == shenSkBtn) && button->getCanAutoRelease() &&
            !the<FightDirector>().getFightLeader()->getBShift())
            return button->triggerTouch();
}

// ---- The mode box and its clock

void NorFightUIBoard::checkFightType() {
    const DungeonData& dungeon = the<DungeonData>();
    // This is a function that a mode may leave empty, hence the test before the call.
    const auto seconds = BattleMode::current().seconds;
    modeBox_ =
        &topRow_->add<ModeBox>(dungeon.getFightType(), dungeon.getDungeonType(), seconds ? seconds() : COUNTTIME);
    modeBox_->onTimeOver = [this] { doFail(); };
    resetCountTime();
}

void NorFightUIBoard::refreshNormalMode(std::string_view waves) {
    // The type is compared so that wave text never lands in a box that shows a clock or
    // reinforcements.
    if (modeBox_ && modeBox_->shows() == FightType::Normal) modeBox_->setText(waves);
}

void NorFightUIBoard::refreshDefendMode(std::string_view groups) {
    if (modeBox_ && modeBox_->shows() == FightType::Defend) modeBox_->setText(groups);
}

double NorFightUIBoard::getCountTime() const {
    return modeBox_ ? modeBox_->countTime() : 0;
}

Node* NorFightUIBoard::kongSkBtn() const {
    return mieSkBtn;
}

void NorFightUIBoard::resetCountTime() {
    if (modeBox_) modeBox_->reset();
    // The flag is cleared together with the clock, or the director would go on treating the time
    // as over after a restart.
    the<FightDirector>().countTimeOver = false;
}

void NorFightUIBoard::doFail() {
    FightDirector& director = the<FightDirector>();
    director.countTimeOver = true;
    // The units are gathered in a list of their own, so the deaths below cannot change what the
    // loops walk over.
    const Soldiers living = director.getLiveArmyArr();
    // Revival is barred for everyone before the first kill, so no death can bring back a unit
    // whose turn has passed.
    for (BaseSoldier* unit : living) unit->setReviveForbbiden();
    for (BaseSoldier* unit : living) unit->kill();
    // Without a death there is no notice: all may lie waiting for a revival.
    if (director.getIsFightState()) director.getFightLayer()->judge();
}

// ---- Heads and crystals

void NorFightUIBoard::initMyDeck() {
    Soldiers heroes = the<FightDirector>().getArmyArr();
    // The leader has his own buttons and gets no head. The list is a copy, so the director's army
    // keeps its order.
    std::erase(heroes, the<FightDirector>().getFightLeader());
    // Heroes with the same skill type stand next to each other, and among equals the order of the
    // army is kept.
    std::ranges::stable_sort(heroes, std::greater{}, &BaseSoldier::getSuperSkillType);
    for (BaseSoldier* hero : heroes) {
        NorFightHead& head = bottomRow_->add<NorFightHead>(*hero);
        head.name = "head_" + hero->initId;
        // Heads run from right to left: the first is at x 1260 and the third at 1260 - 2 * 130 =
        // 1000.
        head.pos = firstHeadPos - Point{headGap * float(headArr.size()), 0};
        hero->setFightHead(head);
        headArr.push_back(&head);
    }
    autoHeadArr = headArr;
    // Only this copy is sorted by power; headArr keeps the order on screen. Power is compared
    // once, here, so later changes in the fight do not reorder it.
    std::ranges::stable_sort(autoHeadArr, std::greater{},
                             [](NorFightHead* head) { return head->owner()->getFightFactor().getFightPower(); });
    if (mieSkBtn && !the<EnergyData>().getB3Color()) mieSkBtn->setSkillLocked(NorSkBtn::LockLook::grey);
}

NorFightHead* NorFightUIBoard::getCanReleaseHead() const {
    // Searches in screen order, so this finds the rightmost ready head, which need not be the one
    // auto fight would choose.
    const auto head = std::ranges::find_if(headArr, &NorFightHead::getCanRelease);
    return head == headArr.end() ? nullptr : *head;
}

CrystalBoard& NorFightUIBoard::addCrystalBoard() {
    CrystalBoard& board = bottomRow_->add<CrystalBoard>();
    // With three heads the last is at 1000, 64, which puts the board at 810, 42. Without heads it
    // takes a fixed place and stays hidden.
    board.pos = headArr.empty() ? Point{766, 44} : headArr.back()->pos - Point{190, 22};
    board.visible = !headArr.empty();
    board.onChange = [this](const ComCrystalData& store) {
        // Each head learns only whether its own colour is in store. It takes that up at its next
        // tick, so a paused head does not light up.
        for (NorFightHead* head : headArr) head->setBGotEnergy(store.getContainCrystal(head->getSuperSkillType()));
    };
    return board;
}

void NorFightUIBoard::initEnergyBoard() {
    crystalBoard_ = &addCrystalBoard();
    crystalBoard_->watch(the<EnergyData>());
}

void NorFightUIBoard::initInheritEnergy(Crystals crystals) {
    the<EnergyData>().setEnergyArr(std::move(crystals));
    // The board is told to watch again after the store has been replaced, and only if
    // initEnergyBoard has made one.
    if (crystalBoard_) crystalBoard_->watch(the<EnergyData>());
}

void NorFightUIBoard::update() {
    // The count wraps from 239 to 0, so the progress falls back to empty in the same tick that
    // adds the crystal. The board is used without a test because the timer starts only where one
    // exists.
    energyTicks_ = (energyTicks_ + 1) % ticksForACrystal;
    crystalBoard_->setProgress(double(energyTicks_) / ticksForACrystal);
    if (energyTicks_ == 0) the<EnergyData>().addEnergy(enumEnergyAddType::Time);
}

// ---- Standing still

void NorFightUIBoard::setTickBPause(bool paused) {
    if (paused) crystalTick_.stop();
    // The test for a running timer makes repeated calls harmless. energyTicks_ is left alone by a
    // pause, so a half-grown crystal goes on from where it stood.
    if (!paused && crystalBoard_ && !crystalTick_.running()) crystalTick_ = every(crystalTick, [this] { update(); });
    if (modeBox_) modeBox_->setRunning(!paused);
    setBtnCanTouch(!paused);
    for (NorSkBtn* button : skillButtons()) paused ? button->pauseCD() : button->resumeCD();
    for (NorFightHead* head : headArr) paused ? head->pauseCD() : head->resumeCD();
}

void NorFightUIBoard::setBtnCanTouch(bool can) {
    for (NorSkBtn* button : skillButtons()) button->setCanTouch(can);
    // Switching off also cancels a tap already under way, since touchEnded looks at this mode. The
    // pause key is not touched here and keeps working.
    for (NorFightHead* head : headArr) head->touch = can ? TouchMode::shares : TouchMode::off;
    if (autoKey_) autoKey_->setBtnDisable(!can);
}
