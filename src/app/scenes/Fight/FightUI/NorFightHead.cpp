/*
 * Runs a hero's super skill from the HUD: a timer advances the cooldown stored in the unit, update
 * derives from it and the crystal flag whether the head is ready, and setCanRelease passes a
 * change on to the glow, halo and tint. Taps and auto fight meet in release, which checks, pays
 * and casts. The owner is held weakly, so methods that may outlive him test it first. Death stops
 * the timer, and a revival starts it again through resumeCD.
 */
#include "app/scenes/Fight/FightUI/NorFightHead.h"

#include "app/Common/Icons/CircleClip.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightUI/SkillKeyParts.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/figure/Particles.h"

namespace {

constexpr const char* haloParticles = "Particle/skillpist.plist";
constexpr float mostTravel = 40;
constexpr Color dimmed{100, 100, 100};

bool refuseWith(std::string_view key) {
    QuickAlert::showDlg(getLanText(key), QuickAlert::Turn::oneAtATime);
    return false;
}

}  // namespace

void NorFightHead::init() {
    touch = TouchMode::shares;
    onClick = [this] { releaseSkill(); };
    ui_ = Ui::load(*this, "CSB/Fight/HeroHead.csb");
    const std::string picture = "IMGUI/Card/Head/" + HFunc::convertArmLeaderId(owner_->initId) + ".png";
    portrait_ = &ui_.get("portrait").add<CircleClip>(picture, 92, 77);
    portrait_->setProgress(100);
    digits_ = &ui_.get("digits").add<CooldownDigits>();
    glow_ = &ui_.get("glow").add<ReadyGlow>("Img/Fight/ctrlBoard/skFul.png", "Img/Fight/particle/skillBlue.plist");
    hpArc_ = &ui_.get("hp").add<ProgressRing>("Img/Fight/ui/fuBloodGreen.png");
    lowHp_ = &ui_.get("lowHp");
    ui_.picture("colour", formatText("IMGUI/BattleField/TeamConfirm/sk%d.png", int(getSuperSkillType())));
    the<ParticleStyles>().get(haloParticles);  // now, not in the fight
    // The cooldown counts upwards, so the fight begins with it full. The head still lights up only
    // at a tick, once resumeCD has started the timer.
    owner_->setCurMieCDTime(maxCD);
    setHpRate(owner_->getHpPer());
    refreshTint();
}

enumCrystalType NorFightHead::getSuperSkillType() const {
    return owner_ ? owner_->getSuperSkillType() : enumCrystalType::none;
}

void NorFightHead::resumeCD() {
    // A dead owner gets no timer, so on a revival the unit must already count as alive when
    // setHeadRevive is called.
    if (!tick_.running() && owner_ && !owner_->getBDead()) tick_ = every(cooldownTick, [this] { update(); });
}

void NorFightHead::update() {
    if (!owner_) return;
    const double cooldown = tickedCooldown(owner_->getCurMieCDTime(), maxCD);
    owner_->setCurMieCDTime(cooldown);
    portrait_->setProgress(cooldownPercent(cooldown, maxCD));
    digits_->show(cooldown, maxCD);
    // A charging hero needs no crystal here, because he paid when the charge began. Without that
    // exception the head would go dark before his second release.
    setCanRelease(cooldown >= maxCD && (bGotEnergy || owner_->song.getBSing()));
}

void NorFightHead::setCanRelease(bool ready) {
    // update calls this at each tick, so only a change may go further; otherwise the halo would be
    // rebuilt and the newbie check repeated every time.
    if (std::exchange(canRelease, ready) == ready) return;
    glow_->setLit(ready);
    ui_.get("halo").removeChildren();
    if (ready) ui_.get("halo").add<Particles>(haloParticles);
    showAoYiTint();
    refreshTint();
    if (ready) the<FightDirector>().checkNewbie(NewbieTPointType::CrystalType);
}

// After each throb it looks again: the partner may have fallen.
void NorFightHead::showAoYiTint() {
    Node& badge = ui_.get("aoBadge");
    // setCanRelease can call this in the middle of a throb. Stopping the old sequence first keeps
    // two chains from running on the same badge.
    badge.stopAllActions();
    badge.visible = canRelease && owner_ && owner_->getBAoyi();
    if (badge.visible) badge.run(seq(scaleTo(0.5, 0.9f), scaleTo(0.5, 0.8f), call([this] { showAoYiTint(); })));
}

void NorFightHead::refreshTint() {
    tintWhole(ui_.get("face"), canRelease && !ui_.get("controlled").visible ? Color::white : dimmed);
}

bool NorFightHead::getCanRelease() const {
    return canRelease && owner_ && !owner_->getBDead() && !owner_->getBSilence();
}

bool NorFightHead::checkRelease(By by) const {
    // These cases are refused without a word. Below them a hand gets a message for a shifted or
    // silenced hero, while auto fight is turned away quietly for a shifted one and also needs
    // checkMieAoRelease to agree.
    if (!canRelease || !owner_ || owner_->getBDead() || owner_->getAttackEventBlock()) return false;
    if (by == By::hand && owner_->getBShift()) return refuseWith("NorFightHeadTip1");
    if (owner_->getBSilence()) return refuseWith("NorFightHeadTip2");
    return by == By::hand || (owner_->getBaseSkill().checkMieAoRelease() && !owner_->getBShift());
}

// A hero who charges pays as the charge begins, and casts at the second release.
void NorFightHead::release(By by) {
    if (!checkRelease(by)) return;
    BaseSoldier& hero = *owner_;
    const bool charging = hero.song.getBSing();
    // Auto fight leaves a running charge alone, so the second release has to come from a hand.
    if (charging && by == By::autoFight) return;
    const bool beginsToCharge = hero.song.checkReadyMieSing();
    if (!charging) the<EnergyData>().removeEnergy(getSuperSkillType());
    // The start of a charge leaves the cooldown full and the anger untouched; both are reset only
    // when the skill is cast.
    if (beginsToCharge) return;
    setSkillReleased();
    hero.checkReleaseMie();
    hero.resetAnger();
}

void NorFightHead::setSkillReleased() {
    if (owner_) owner_->setCurMieCDTime(0);
    // Running a tick at once brings the portrait, the digits and the glow up to date even while
    // the timer stands still.
    update();
}

void NorFightHead::setHpRate(double share) {
    const bool dead = share <= 0, low = !dead && share < lowHpShare;
    // The arc uses only part of the ring: full hit points give 88, half give 69 and none give 50.
    // A negative share counts as none.
    hpArc_->setPercent(50 + 38 * std::max(share, 0.0));
    ui_.show("dead", dead);
    if (low && !lowHp_->hasActions()) lowHp_->run(forever(seq(fadeTo(0.5, 100), fadeTo(0.5, 255))));
    if (!low) {
        lowHp_->stopAllActions();
        lowHp_->opacity = 0;
    }
    if (!dead) return;
    // The timer has to stop as well, or the next update could light the head of a dead hero again.
    pauseCD();
    setCanRelease(false);
    digits_->show(maxCD, maxCD);
    ui_.show("controlled", false);
}

void NorFightHead::refreshBuffState() {
    ui_.show("controlled", owner_ && (owner_->getAttackEventBlock() || owner_->getBSilence()));
    refreshTint();
}

bool NorFightHead::touchBegan(const Touch&) {
    if (!canRelease) return false;
    moved_ = false;
    setScale(0.9f);
    return true;
}

void NorFightHead::touchMoved(const Touch& finger) {
    // Once set, this holds until the next touch begins, so a finger that strays more than 40 and
    // comes back does not cast.
    moved_ |= finger.travel().length() > mostTravel;
}

void NorFightHead::touchEnded(const Touch&) {
    setScale(1);
    // The touch mode is read again because the board may have switched it off while the finger was
    // down.
    if (!moved_ && touch != TouchMode::off) triggerTouch();
}
