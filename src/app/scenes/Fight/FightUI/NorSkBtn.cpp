/*
 * Turns the state of one skill button into what the player sees and may press. Cooling skills
 * gather time in updateCD(), ticked by a timer, while the anger skill is fed from outside through
 * setAngerProgress(); both end in canRelease_. The setters change a field and call refresh(),
 * which draws the whole button from the fields, so no part is switched on its own. A press passes
 * getCanRelease() and goes out through triggerTouch(); the cooldown starts again only when
 * dealReleaseSk() is called.
 */
#include "app/scenes/Fight/FightUI/NorSkBtn.h"

#include "app/Common/Icons/CircleClip.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/FightUI/NorAngerProgress.h"
#include "app/scenes/Fight/FightUI/SkillKeyParts.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/LeaderAi.h"

using enum enSkBtnType;

namespace {

constexpr double CD = 10;
constexpr Rect touchArea{{-45, -45}, {90, 90}};
constexpr Color darkened{50, 50, 50};

void toast(std::string_view key) {
    QuickAlert::showDlg(getLanText(key), QuickAlert::Turn::oneAtATime);
}

// By his form, whatever he wears.
std::string angerIcon(const BaseSoldier* leader) {
    // Without a leader, or without a record on him, the player's own id and shaper choose the
    // picture.
    const LeaderInfo* info = leader ? leader->getFightFactor().getLeaderInfo() : nullptr;
    const UserModule& user = the<UserData>().getUserInfo();
    return "Img/Fight/ui/" +
           (info ? ComFunc::getLeaderArmId(info->leader_id, {}, info->shaper)
                 : ComFunc::getLeaderArmId(user.leader_id_, {}, user.shaper_)) +
           "skill1.png";
}

}  // namespace

void NorSkBtn::init() {
    touch = TouchMode::shares;
    ui_ = Ui::load(*this, "CSB/Fight/SkillButton.csb");
    digits_ = &ui_.get("digits").add<CooldownDigits>();
    glow_ = &ui_.get("glow").add<ReadyGlow>("Img/Fight/ctrlBoard/skLight.png", "Img/Fight/particle/skillGreen.plist");
    if (btnType == Anger) angerBar_ = &ui_.get("anger").add<NorAngerProgress>();
    // The fight begins with a full cooldown, so the first updateCD(), called from resumeCD(),
    // makes an existing skill ready at once.
    curTime = CD;
    refreshSkIcon();
    resumeCD();
}

// Null means that there is nothing to cool: the leader is gone, or anger fills this button.
// refreshSkIcon() then makes no circle, and without a circle updateCD() does nothing.
const SkillRecord* NorSkBtn::skill() const {
    if (!leader_ || btnType == Anger) return nullptr;
    const BaseSkill& skills = leader_->getBaseSkill();
    return btnType == Shen ? skills.getShenSkill() : skills.getCurTempleSkill();
}

void NorSkBtn::refreshSkIcon() {
    const SkillRecord* record = skill();
    const std::string icon = btnType == Anger ? angerIcon(leader_.get())
                             : record         ? "IMGUI/Stuff/Skill/" + record->skId.text() + "_skill.png"
                                              : "Img/Fight/ui/defaultSkill.png";
    ui_.picture("icon", icon);
    // This destroys the old circle, so circle_ must be set anew, if only to null, before refresh()
    // reads it.
    ui_.get("cooldown").removeChildren();
    circle_ = record ? &ui_.get("cooldown").add<CircleClip>(icon, 100, 80) : nullptr;
    refresh();
}

void NorSkBtn::refresh() {
    const bool cools = circle_ && !leaderBDead_;
    if (circle_) circle_->setProgress(cooldownPercent(curTime, CD));
    // Passing the full time hides the digits, which is how a dead leader's button or one without a
    // circle shows none.
    digits_->show(cools ? curTime : CD, CD);
    ui_.show("icon", !cools);
    ui_.show("cooldown", cools);
    ui_.show("anger", !leaderBDead_ && lock_ != LockLook::padlock);
    ui_.show("angerMark", btnType == Anger && canRelease_);
    ui_.show("lock", lock_ == LockLook::padlock);
    glow_->setLit(canRelease_ && !lock_);
    tintWhole(ui_.get("face"), leaderBDead_ || lock_ == LockLook::grey ? darkened : Color::white);
}

void NorSkBtn::setCanRelease(bool can) {
    canRelease_ = can;
    refresh();
}

void NorSkBtn::resumeCD() {
    if (btnType == Anger) return;
    updateCD();
    // A timer that already runs is kept; a second one would fill the cooldown twice as fast.
    if (!tick_.running()) tick_ = every(cooldownTick, [this] { updateCD(); });
}

// Time stands still while the button is locked or the leader is dead. Once full and ready, further
// ticks redraw nothing. A button that is full but not ready, as after a revival, becomes ready on
// the next tick.
void NorSkBtn::updateCD() {
    if (!circle_ || lock_ || leaderBDead_) return;
    const bool wasFull = curTime >= CD;
    curTime = tickedCooldown(curTime, CD);
    if (!wasFull || !canRelease_) setCanRelease(curTime >= CD);
}

// The share runs from 0 to 1 and the bar takes percent, so 0.5 becomes 50. The button is redrawn
// only when readiness changes. A share that comes during a lock or death is dropped, not kept for
// later.
void NorSkBtn::setAngerProgress(double share) {
    if (!angerBar_ || lock_ || leaderBDead_) return;
    angerBar_->setProgress(share * 100);
    if (canRelease_ != (share >= 1)) setCanRelease(share >= 1);
}

// Death takes readiness away, and revival doesn't give it back: that is left to the next tick or
// the next anger share.
void NorSkBtn::setLeaderBDead(bool dead) {
    leaderBDead_ = dead;
    setCanRelease(canRelease_ && !dead);
}

bool NorSkBtn::getCanRelease() const {
    return canRelease_ && canTouch_ && !lock_ && !leaderBDead_ && leader_ && !leader_->getBSilence();
}

bool NorSkBtn::getCanAutoRelease() const {
    // getCanRelease() has to come first, as it proves that leader_ still exists before it is
    // dereferenced.
    return getCanRelease() && LeaderAi::canSkill(*leader_, btnType == Anger ? 3 : btnType == Shen ? 4 : 5);
}

// From 0 the cooldown needs 50 ticks of 0.2 to reach 10 seconds. Anger is left alone, since its
// readiness follows the share that it is given.
void NorSkBtn::dealReleaseSk() {
    if (btnType == Anger) return;
    curTime = 0;
    canRelease_ = false;
    btnType == Temple ? refreshSkIcon() : refresh();  // the next god takes its place
}

// Nothing is checked here, so a caller other than touchBegan() must ask getCanRelease() itself.
void NorSkBtn::triggerTouch() {
    MusicDirector::playFightEffect("skBtn");
    onClick();
}

// curTime and canRelease_ outlast the lock, so unLockSkill() shows the button as it was.
void NorSkBtn::setSkillLocked(LockLook look) {
    lock_ = look;
    refresh();
}

void NorSkBtn::unLockSkill() {
    lock_.reset();
    refresh();
}

bool NorSkBtn::hits(Point world) const {
    return touchArea.contains(fromWorld(world));
}

bool NorSkBtn::touchBegan(const Touch&) {
    // Locks and death come before the general test because they have a message to show; a skill
    // that still cools is refused in silence.
    if (lock_ || leaderBDead_) {
        if (btnType != Shen) toast(btnType == Temple ? "NorSkBtnTip1" : "NorSkBtnTip2");
        return false;
    }
    if (!getCanRelease()) return false;
    if (the<FightDirector>().bShift) {
        toast("NorSkBtnTip4");
        return false;
    }
    setScale(0.9f);
    triggerTouch();
    return true;
}
