/*
 * Takes a fighter through death, fading and revival, and also through its entry onto the field,
 * its end-of-battle poses and the care of its summons. kill and revive raise state events, while
 * deadEv and reviveEv do the work. After the death animation, deadAnimEnd leads through riseOrFade
 * or straight to fade, which ends in leaveField. The flags bDead_, fading_ and bReviveForbbiden_
 * together decide whether a fallen fighter may still rise, and reviveEv clears all three.
 */
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/scenes/Fight/Crystals/ComCrystalData.h"
#include "app/scenes/Fight/Effects/HpBar.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/SkSoldierShift.h"
#include "app/scenes/Fight/Soldier/AngerGet.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/Pet.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace {

constexpr double riseDelay = 0.5, fadeDelay = 1, fadeTime = 0.5;  // from the end of the death animation
constexpr double longestTurnBack = 3;                             // in case something cuts the animation short

}  // namespace

void BaseSoldier::kill() {
    doEvent(SoldierEvent::todead);
}

void BaseSoldier::deadEv() {
    // The exchange lets a second death event pass without effect, so the killer is paid once. The
    // flag is also set before the calls below, which may ask for it.
    if (std::exchange(bDead_, true)) return;
    shape.ownerDied();
    curHp = 0;
    showHp();
    buffList.removeAllBuff();
    baseSkill_->ownerDied();
    skSoldierShift_->endForm();
    baseAi.removePos();
    stopTicks();
    ftCallback_(*this);
    if (BaseSoldier* killer = curAtker.get()) {
        killer->addAnger(AngerGet::getKillAnger());
        killer->getBaseGift().checkKillOne();
    }
    showMarks(false);
    visible = true;
    playArmatureAnim("dead");
    interrupt();
    cancelActions();
    removeAllCallSoldier();
    setPetBLock(true);
}

void BaseSoldier::deadAnimEnd() {
    if (getCanRevive())
        after(riseDelay, [this] { riseOrFade(); });
    else
        fade();
}

void BaseSoldier::riseOrFade() {
    // The skill is asked when the gift has not revived it. Success is read from bDead_, so
    // reviveEv must have run by the time these calls return, or the body fades.
    if (!baseGift_->doRevive()) baseSkill_->doRevive();
    if (bDead_) fade();
}

void BaseSoldier::fade() {
    // Set before checkDead and judge run, so that getCanRevive already answers no to them.
    fading_ = true;
    bReviveForbbiden_ = false;
    run(seq(delay(fadeDelay), fadeOut(fadeTime), call([this] { leaveField(); })));
    baseGift_->checkDead();
    layer().judge();  // the battle may have waited for its return
}

void BaseSoldier::leaveField() {
    // An army fighter is just hidden here and stays in the team; others are handed to the
    // director.
    if (isArmy())
        visible = false;
    else
        the<FightDirector>().resetEnemyArr(*this);
}

void BaseSoldier::deadCallback(BaseSoldier& dead) {
    baseGift_->checkSoldierDead(dead);
}

bool BaseSoldier::getCanRevive() const {
    return !fading_ && !bReviveForbbiden_ && (baseGift_->getCanRevive() || baseSkill_->getCanRevive());
}

// Refused for the living. An earned revival also needs a running fight, a bought one does not. The
// rate and kind are stored first because reviveEv reads them.
void BaseSoldier::revive(double hpRate, Revival revival) {
    if (!bDead_ || (revival == Revival::earned && !the<FightDirector>().getIsFightState())) return;
    bBuyRevive_ = revival == Revival::bought;
    reviveHpRate_ = hpRate;
    doEvent(SoldierEvent::torevive);
}

void BaseSoldier::reviveEv() {
    cancelActions();
    bDead_ = fading_ = bReviveForbbiden_ = false;
    visible = true;
    // A revival may come in the middle of the fade, so opacity and scale are put back in full.
    opacity = 255;
    setScale(1);
    if (bottomPar) bottomPar->visible = true;
    shape.ownerRevived();
    baseAi.resetAi();
    underAtker = {};
    if (bBuyRevive_ && oriAppearPt_) pos = *oriAppearPt_;
    // It may have fallen on its way in.
    if (!cell())
        pos.x = std::clamp(pos.x, FightData::getRealPos({1, 2}).x, FightData::getRealPos({Cell::columns, 2}).x);
    // With 800 real hp and a rate of 0.25 it rises with 200; the floor of 1 keeps a tiny rate from
    // reviving it with nothing.
    hp = getFightFactor().getRealHp();
    setCurrentHp(std::max(1.0, hp * reviveHpRate_));
    the<FightDirector>().setSoldierInTeam(*this);
    refreshCurrentHp();
    startFight(Start::revived);

    auto& light = armNode->add<ComArmature>(ArmatureFile::common("extra"));
    light.z = 1000;
    light.playAnim("revive");
    if (fightHead_) fightHead_->setHeadRevive();
}

void BaseSoldier::winEv() {
    stopTicks();
    stopMove();
    buffList.removeAllBuff();
    // Summons and shifted fighters other than the leader stay idle; a shifted leader still cheers.
    const bool cheers = isArmy() && !bCallSoldier && !(getBShift() && !getBLeader());
    playArmatureAnim(cheers ? "win" : "idle");
}

void BaseSoldier::failEv() {
    stopTicks();
    playArmatureAnim("idle");
}

void BaseSoldier::addCallSoldier(BaseSoldier& summon) {
    callSoldiersArr_.emplace_back(summon);
}

void BaseSoldier::removeCallSoldier(const BaseSoldier& summon) {
    std::erase_if(callSoldiersArr_, [&](const auto& one) { return !one || one.get() == &summon; });
}

void BaseSoldier::removeAllCallSoldier() {
    // The list is emptied before the kills, because a dying summon may call removeCallSoldier on
    // it, which would disturb the loop.
    for (const auto& summon : std::exchange(callSoldiersArr_, {}))
        if (summon) summon->kill();
}

// A dead summon stays listed until its death animation has ended, hence the filter.
Soldiers BaseSoldier::getCallSoldiers() const {
    Soldiers living;
    for (const auto& summon : callSoldiersArr_)
        if (summon && !summon->getBDead()) living.push_back(summon.get());
    return living;
}

// A shifted fighter turns back first and enters from the callback, which also stops the fallback
// timer.
void BaseSoldier::appearSide(Callback<> onArrival, int fightStep) {
    cancelActions();
    buffList.removeAllBuff();
    if (!getBShift()) return doAppearSide(std::move(onArrival), fightStep);
    const Handle impatience = after(longestTurnBack, [this] { shape.shown(); });
    shape.shapeBack([=, this, impatience = impatience]() mutable {
        impatience.stop();
        doAppearSide(onArrival, fightStep);
    });
}

// onArrival is kept for later on an approach, called at once for a charging helper, and otherwise
// called at the end of the walk.
void BaseSoldier::doAppearSide(Callback<> onArrival, int fightStep) {
    doEvent(SoldierEvent::tostop);
    doEvent(SoldierEvent::tomove);
    startMoveTick();
    setPetBLock(true);
    if (fightStep == 1 && FightData::getCardCanApproach(initId)) {
        pos = oriAppearPt_.value_or(destinationPt_);
        appearSideFnc_ = std::move(onArrival);
        playArmatureAnim("approach");
        showMarks(false);  // until it has landed there
    } else if (fightStep == 1 && bChargeHelper_) {
        onArrival();  // the layer walks him in later
        setPetBLock(false);
    } else {
        runAppearMove(std::move(onArrival));
    }
}

// Walks along x only, keeping its height. The speed must be above zero, as it divides directly:
// 300 units at 150 take 2 s.
void BaseSoldier::runAppearMove(Callback<> onArrival, double speed) {
    const Point to{destinationPt_.x, pos.y};
    run(seq(glide(distance(pos, to) / speed, to), call([this, onArrival] {
                stopMoveTick();
                doEvent(SoldierEvent::toidle);
                onArrival ? onArrival() : waitForAttack(0.1);
                setPetBLock(false);
            })));
}

void BaseSoldier::setNormalPos() {
    setScale(1);
    armature->scaleX = isArmy() ? -1 : 1;
    if (!bDead_) visible = true;
}

void BaseSoldier::setPetBLock(bool locked) {
    if (pet_) pet_->setUpdateLock(locked);
}

void BaseSoldier::addEnergyBySkill(enumCrystalType colour, enumEnergyAddType cause) {
    if (ComCrystalData* crystals = the<FightDirector>().crystalsOf(*this)) crystals->addEnergyBySkill(colour, cause);
}
