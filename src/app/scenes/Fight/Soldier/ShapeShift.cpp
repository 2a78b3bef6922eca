/*
 * Changes a unit's figure and attack range to those of its other form and back. For a leader,
 * startShift waits and then calls shapeShift, which works as a toggle and sets the time limit of
 * the form. The way back begins in shapeBack, which only asks for the change, and ends in shown(),
 * which calls the stored callback or lets the unit fight on.
 */
#include "app/scenes/Fight/Soldier/ShapeShift.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/SkSoldierShift.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/draw/ColorLayer.h"

namespace {

constexpr double shiftDelay = 0.6;  // from the start of a leader's "skill1" to his change of shape
constexpr int formRange = 3;
constexpr double formAttackDelay = 0.5, longestForm = 5;

}  // namespace

void ShapeShift::shapePassAnim() {
    if (bShift_) return;
    FightLayer& field = *the<FightDirector>().getFightLayer();
    FightDirector::pauseNode(field);
    // Added after the pause, so that the cut-in inside it still plays and reaches onComplete,
    // which resumes the field.
    auto& cover = field.add<ColorLayer>(Color::black.withAlpha(100));
    cover.z = 100;
    const std::string form = HFunc::getDefaultLeaderIdByAnimId(owner_.id);
    auto& cutIn = cover.add<Figure>(ArmatureFile::shapeshift(owner_.id));
    cutIn.pos = {350, designSize.height / 2};
    cutIn.onComplete = [&field, &cover](const std::string&) {
        FightDirector::resumeNode(field);
        cover.remove();
    };
    cutIn.play(form + "Shapeshift", Figure::Loop::once);
}

void ShapeShift::startShift() {
    if (!bShift_) MusicDirector::playFightEffect("shift");
    owner_.setTempInvicible();
    // A second start within the delay replaces the first; two changes in a row would cancel each
    // other out.
    start_.stop();
    start_ = owner_.after(shiftDelay, [this] { shapeShift(); });
}

void ShapeShift::shapeShift() {
    FightDirector& director = the<FightDirector>();
    // Turns the form on if it was off, and off if it was on or the fight has stopped. The
    // director's copy of the flag makes LeaderAi hold back the skills of unsteered leaders.
    const bool shifted = director.bShift = !bShift_ && director.getIsFightState();
    turn(shifted, formRange);
    show(shifted ? HFunc::getDefaultLeaderIdByAnimId(owner_.id) + "C" : owner_.id);
    // Stopped before the return, so the time limit of a form that is already left can't fire
    // later.
    formEnd_.stop();
    if (!shifted) return;
    owner_.getBaseSkill().doShapeBuff();
    const auto attack = [this] {
        // Asked when the attack is due, since the fight may have stopped in that half second.
        if (the<FightDirector>().getIsFightState()) owner_.doEvent(SoldierEvent::toattack);
    };
    // The attack comes at 0.5 s, and 4.5 s later, at 5 s in all, the form ends.
    formEnd_ = owner_.run(
        seq(delay(formAttackDelay), call(attack), delay(longestForm - formAttackDelay), call([this] { leaveForm(); })));
}

void ShapeShift::turn(bool shifted, int range) {
    bShift_ = shifted;
    // The usual range is read from the stat sheet, so nothing has to be saved on the way in.
    owner_.atkRange = shifted ? range : owner_.getFightFactor().getAtkRange();
}

void ShapeShift::show(const std::string& figure) {
    owner_.replaceArmature(figure);
    owner_.armature->play("shiftShow", Figure::Loop::once);
}

void ShapeShift::leaveForm() {
    // The form may be left before its time, and then the limit must not end it again.
    formEnd_.stop();
    MusicDirector::playFightEffect("shiftBack");
    shapeBack({});
}

void ShapeShift::shapeBack(Callback<> onBack) {
    // Kept until shown(), because the change back takes time.
    onBack_ = std::move(onBack);
    owner_.doEvent(SoldierEvent::tostop);
    owner_.getBLeader() ? owner_.doEvent(SoldierEvent::toskill1) : owner_.getSkSoldierShift().shapeBack();
}

void ShapeShift::shown() {
    // Emptied before it is called, so it runs once and may itself store a new one.
    if (const Callback<> onBack = std::exchange(onBack_, nullptr))
        onBack();
    else
        owner_.waitForAttack();
}

// A form that dies with its leader must not hold any other leader's skills back for good.
void ShapeShift::ownerDied() {
    FightDirector& director = the<FightDirector>();
    // Worked out anew and not just cleared, because an opposing leader may still be in his form.
    if (owner_.getBLeaderShift())
        director.bShift = std::ranges::any_of(director.getOpponnetArr(owner_), &BaseSoldier::getBLeaderShift);
}

// Puts figure and range back directly, with no animation. The callback of a change that death cut
// short is dropped, or the next shown() would call it.
void ShapeShift::ownerRevived() {
    onBack_ = nullptr;
    if (!std::exchange(bShift_, false)) return;
    if (owner_.getBLeader()) the<FightDirector>().bShift = false;
    owner_.replaceArmature(owner_.id);
    owner_.atkRange = owner_.getFightFactor().getAtkRange();
}
