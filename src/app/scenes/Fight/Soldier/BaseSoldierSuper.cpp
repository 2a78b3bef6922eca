/*
 * Stages a fighter's big skills: a song that charges one, a flash that halts the battle around the
 * caster, and a change of form with its return. Songs are tracked by bSing_ and sung_, flashes by
 * bFlash_ and bMiePause_, and each has an end method that does nothing when there is none to end.
 * A form begins in shapeShift and ends through leaveForm and shapeBack, after which
 * resumeAfterShift takes up the callback left in shiftCb_. The leader's form is also marked in the
 * director's bShift.
 */
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/Leader/ShenSkillAnim.h"
#include "app/scenes/Fight/Skill/SkSoldierShift.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/draw/ColorLayer.h"

namespace {

constexpr std::string_view singer = "42_card";
constexpr double longestSing = 5;

constexpr int casterZ = 10110;  // over the pass light
constexpr int formRange = 3;
constexpr double formAttackDelay = 0.5, longestForm = 5;

void addFlashLight(Node& parent, std::string_view animation, Point at, int z) {
    auto& light = parent.add<ComArmature>(ArmatureFile::common("flashlight"));
    light.pos = at;
    light.z = z;
    light.playAnim(animation);
}

}  // namespace

// Records how long it has sung, or no value if it was not singing, before the skill event is
// raised. Heroes with getBAoyi go to toskill6, everyone else to toskill3.
void BaseSoldier::checkReleaseMie() {
    singTime_ = bSing_ ? std::optional(sung_) : std::nullopt;
    atkUpdateLock_ = false;
    doEvent(soldierType_ == SoldierType::Hero && getBAoyi() ? SoldierEvent::toskill6 : SoldierEvent::toskill3);
}

// Returns true when a song has begun, which is possible for the one singer alone, alive and not
// yet singing.
bool BaseSoldier::checkReadyMieSing() {
    if (bSing_ || bDead_ || initId != singer) return false;
    interrupt();
    playArmatureAnim(getBAoyi() ? "skill61" : "skill31");
    bSing_ = atkUpdateLock_ = true;
    sung_ = 0;
    // sung_ follows the song in seconds, so a share of 0.4 makes it 2. After the full 5 s the
    // skill is released, through the head if there is one.
    singTimer_ = run(seq(tween(longestSing, [this](double share) { sung_ = share * longestSing; }), call([this] {
                             fightHead_ ? fightHead_->releaseSkill() : checkReleaseMie();
                             if (!bSing_) return;
                             endSing();  // its head has refused
                             waitForAttack();
                         })));
    return true;
}

// Without a song it leaves atkUpdateLock_ as it is.
void BaseSoldier::endSing() {
    if (!std::exchange(bSing_, false)) return;
    atkUpdateLock_ = false;
    singTimer_.stop();
}

void BaseSoldier::showFlashlight(bool bMieRunning, bool bAoRunning) {
    FightDirector& director = the<FightDirector>();
    if (bDead_ || !director.getIsFightState()) return;
    layer().showOrHideDark(true, this);
    bFlash_ = true;
    updateZorder();
    MusicDirector::playFightEffect(bAoRunning ? "aoyi" : "daMie");
    // If a scale is already shown, another cast brings its flash but no second pause.
    if (bMieRunning && !layer().getBMieScale()) {
        z = casterZ;
        setZorderLock(true);
        layer().showMieScale(*this);
        // The pause covers the whole scene and is given this fighter as its exception. The layer
        // is resumed after it, as the reverse order would stop it again.
        FightDirector::pauseNode(*director.getFightScene(), this);
        armature->pause();
        layer().resume();
        layer().showSkillPassLight(*this);
        bMiePause_ = true;
    }
    const auto shine = [this, bAoRunning] {
        // The lights hang on armNode, not on the mirrored armature, so x is mirrored by hand: 30
        // becomes -30 at a scale of -1.
        const Point at{bFLPosition_.x * armature->scaleX, bFLPosition_.y};
        addFlashLight(*armNode, bAoRunning ? "flashlight2" : "flashlight", at, 10000);
        addFlashLight(*armNode, bAoRunning ? "flashlight-diguang2" : "flashlight-diguang", at, 1000);
    };
    const auto tell = [this] { the<FightDirector>().checkNewbie(NewbieTPointType::Default, this); };
    run(seq(scaleTo(0.2, 1.3f), call(shine), delay(0.6), call(tell), scaleTo(0.2, 1), call([this] { endFlash(); })));
}

void BaseSoldier::endFlash() {
    setScale(1);  // also for the second of two flashes that overlapped
    if (!std::exchange(bFlash_, false)) return;
    // Resumes the scene only if this fighter's own flash paused it.
    if (std::exchange(bMiePause_, false)) FightDirector::resumeNode(*the<FightDirector>().getFightScene());
    layer().showOrHideDark(false);
    setZorderLock(false);
    updateZorder();
}

void BaseSoldier::shapePassAnim() {
    if (bShift) return;
    FightLayer& field = layer();
    FightDirector::pauseNode(field);
    // Added after the pause, so that the cut-in itself can play.
    auto& cover = field.add<ColorLayer>(Color::black.withAlpha(100));
    cover.z = 100;
    const std::string form = HFunc::getDefaultLeaderIdByAnimId(id);
    auto& cutIn = cover.add<Figure>(ArmatureFile::shapeshift(id));
    cutIn.pos = {350, designSize.height / 2};
    cutIn.onComplete = [&field, &cover](const std::string&) {
        FightDirector::resumeNode(field);
        // Comes last, since it takes away the cut-in whose callback is running.
        cover.remove();
    };
    cutIn.play(form + "Shapeshift", Figure::Loop::once);
}

// Toggles the form. Changing needs a running fight; a call outside one, or while changed, restores
// the normal figure and range.
void BaseSoldier::shapeShift() {
    FightDirector& director = the<FightDirector>();
    bShift = director.bShift = !bShift && director.getIsFightState();
    replaceArmature(bShift ? HFunc::getDefaultLeaderIdByAnimId(id) + "C" : id);
    atkRange = bShift ? formRange : getFightFactor().getAtkRange();
    playShiftArAnim();
    shapeAction_.stop();
    if (!bShift) return;
    baseSkill_->doShapeBuff();
    const auto attack = [this] {
        if (the<FightDirector>().getIsFightState()) doEvent(SoldierEvent::toattack);
    };
    // The attack follows after 0.5 s, and the remaining 4.5 s bring the form to its end at 5 s.
    shapeAction_ = run(
        seq(delay(formAttackDelay), call(attack), delay(longestForm - formAttackDelay), call([this] { leaveForm(); })));
}

void BaseSoldier::leaveForm() {
    // Without this, leaving early would be followed by a second leave from the timer.
    shapeAction_.stop();
    MusicDirector::playFightEffect("shiftBack");
    shapeBack();
}

// The leader turns back through a skill event, others through skSoldierShift_. A new call replaces
// a callback still waiting.
void BaseSoldier::shapeBack(Callback<> onBack) {
    shiftCb_ = std::move(onBack);
    doEvent(SoldierEvent::tostop);
    getBLeader() ? doEvent(SoldierEvent::toskill1) : skSoldierShift_->shapeBack();
}

void BaseSoldier::playShiftArAnim() {
    armature->play("shiftShow", Figure::Loop::once);
}

void BaseSoldier::playShenSkillAnim(const std::optional<Soldiers>& oppArr) {
    if (shenSkillAnim_) shenSkillAnim_->playShot(oppArr);
}

void BaseSoldier::resumeAfterShift() {
    // Emptied before the call, so onBack runs once and may itself store a new one.
    if (const Callback<> onBack = std::exchange(shiftCb_, nullptr))
        onBack();
    else
        waitForAttack();
}

// Drops the form at once, with no animation, and forgets any waiting callback.
void BaseSoldier::checkReviveShift() {
    shiftCb_ = nullptr;
    if (!std::exchange(bShift, false)) return;
    if (getBLeader()) the<FightDirector>().bShift = false;
    replaceArmature(id);
    atkRange = getFightFactor().getAtkRange();
}
