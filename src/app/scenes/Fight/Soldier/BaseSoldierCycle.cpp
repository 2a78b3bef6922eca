/*
 * Runs a soldier's fight cycle: a repeating tick looks for a target, the cooldown and the skill
 * checks pick an attack or a skill, and a state machine plays the matching animation. Animation
 * callbacks carry the action on: frame events deal the blows or fire the shots, and the end of the
 * animation stops the soldier. State changes go through doEvent, which shuts out the dead and puts
 * a stop between two actions. The attack time, the step count and the windup flag are shared by
 * these paths, so a new way into an attack has to keep them up.
 */
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Effects/Bullet.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/Damage.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/BossSkillAi.h"
#include "app/scenes/Fight/Skill/Leader/ShenSkillAnim.h"
#include "app/scenes/Fight/Skill/Leader/TempleSkillAnim.h"
#include "app/scenes/Fight/Skill/LeaderShot.h"
#include "app/scenes/Fight/Skill/SkSoldierShift.h"
#include "app/scenes/Fight/Soldier/AngerGet.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/GreatBlow.h"
#include "app/scenes/Fight/Soldier/Pet.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace {

constexpr double attackTick = 0.5, moveTick = 0.2;
constexpr int bulletZ = 20000, leaderShotZ = 1000;

// "skill3" and "skill31" are of the slot '3'.
char slotOf(std::string_view animation) {
    return animation.starts_with("skill") && animation.size() > 5 ? animation[5] : 0;
}

}  // namespace

StateMachine<SoldierState, SoldierEvent> BaseSoldier::makeStateMachine() {
    using enum SoldierState;
    using enum SoldierEvent;
    const auto skillsAnd = [](std::vector<SoldierState> states) {
        states.insert(states.end(), {skill1, skill2, skill3, skill4, skill5, skill6});
        return states;
    };
    const std::vector resting{move, idle, stop, search}, restingOrAttacking{move, idle, stop, search, attack};
    // A row holds an event, the states it may leave, the state it enters and its handler. No row
    // lists fail as a start, so no event leads out of it.
    return {idle,
            {
                {tostop, skillsAnd({stop, attack, search, move, idle, revive, win}), stop, [this] { stopEv(); }},
                {toattack, restingOrAttacking, attack, [this] { attackEv(); }},
                {tosearch, restingOrAttacking, search, [this] { searchEv(); }},
                {toidle, resting, idle, [this] { idleEv(); }},
                {tomove, {idle, attack, move, stop}, move, [this] { moveEv(); }},
                {toskill1, resting, skill1, [this] { skillEv(SkillSlot::Kong); }},
                {toskill2, resting, skill2, [this] { skillEv(SkillSlot::Sha); }},
                {toskill3, resting, skill3, [this] { skillEv(SkillSlot::Mie); }},
                {toskill4, resting, skill4, [this] { skillEv(SkillSlot::Shen); }},
                {toskill5, resting, skill5, [this] { skillEv(SkillSlot::Hu); }},
                {toskill6, resting, skill6, [this] { skillEv(SkillSlot::Ao); }},
                {towin, skillsAnd(restingOrAttacking), win, [this] { winEv(); }},
                {tofail, skillsAnd({dead, move, attack, idle, stop, search}), fail, [this] { failEv(); }},
                {todead, skillsAnd({idle, move, attack, stop}), dead, [this] { deadEv(); }},
                {torevive, {dead}, revive, [this] { reviveEv(); }},
            }};
}

void BaseSoldier::doEvent(SoldierEvent event) {
    using enum SoldierEvent;
    // todead has to be fired before bDead_ is set, or it is dropped here and deadEv never runs.
    if (bDead_ && event != torevive) return;
    // Skills may begin from resting states, not from an attack or another skill, so those are
    // first cut short by tostop, which the table accepts from both. todead isn't listed for search
    // either and gets there through stop.
    if (event != tostop && event != toidle && event != tosearch && event != tomove && event != torevive)
        fsm_.fire(tostop);
    fsm_.fire(event);
}

void BaseSoldier::idleEv() {
    baseSkill_->resetSkillRunning();
    playArmatureAnim("idle");
    resetAttackCD();
    stopMove();
}

void BaseSoldier::moveEv() {
    searchEv();
    underAtker = {};
}

void BaseSoldier::searchEv() {
    baseSkill_->resetSkillRunning();
    playArmatureAnim("move");
    resetAttackCD();
}

void BaseSoldier::attackEv() {
    stopMove();
    baseSkill_->resetSkillRunning();
    playArmatureAnim("attack");
    // Stays set until the first frame event of the swing; doAttackEvent reads it so as not to
    // restart a swing that hasn't struck.
    windsUp_ = true;
    setAttackReverse();
    setZorderLock(false);
}

void BaseSoldier::stopEv() {
    if (shenSkillAnim_) shenSkillAnim_->stop();
    baseSkill_->resetSkillRunning();
    playArmatureAnim("idle");
}

void BaseSoldier::skillEv(SkillSlot slot) {
    // The tostop before this has run stopEv, which resets the running skill, so start has to come
    // after it.
    baseSkill_->start(slot);
    stopMove();
    switch (slot) {
    case SkillSlot::Kong:
        playArmatureAnim("skill1");
        if (getBLeader()) shape.startShift();
        break;
    case SkillSlot::Sha: playArmatureAnim("skill2"); break;
    case SkillSlot::Shen: {
        // A leader's skill record picks the variant: animPos 3 plays skill43, which
        // onAnimationStart answers with the sprint skill. slotOf still reads slot 4 from it.
        const SkillRecord* weapon = soldierType_ == SoldierType::Leader ? baseSkill_->getShenSkill() : nullptr;
        playArmatureAnim(weapon ? "skill4" + std::to_string(weapon->animPos) : "skill4");
        if (shenSkillAnim_) shenSkillAnim_->playStart();
        if (GreatBlow* blow = getBArmyLeader() ? GreatBlow::ofTheWave() : nullptr) blow->breakOff();
        break;
    }
    case SkillSlot::Hu:
        playArmatureAnim("skill5");
        if (templeSkillAnim_) templeSkillAnim_->play();
        break;
    case SkillSlot::Mie:
    case SkillSlot::Ao:
        resume();
        armature->resume();
        playArmatureAnim(slot == SkillSlot::Mie ? "skill3" : "skill6");
        resetAttackCD();
        break;
    }
}

void BaseSoldier::playArmatureAnim(std::string_view animation) {
    // An animation that is already playing isn't begun again here. A second attack in a row still
    // starts afresh, because doEvent passes through stop, where stopEv plays idle in between.
    // While petrified, the soldier keeps its animation and the pet isn't told either.
    const bool playing = armature->animation() == animation;
    if (bPetrifaction || (playing && (animation == "idle" || animation == "move"))) return;
    if (!playing) {
        song.end();
        armature->speed = 1;
        armature->play(animation);
    }
    if (pet_) pet_->followOwner(animation);
}

void BaseSoldier::onAnimationStart(std::string_view animation) {
    atkSegIdx_ = 1;
    if (animation == "skill43") baseSkill_->doSprintSkill();
}

void BaseSoldier::onAnimationEnd(std::string_view animation) {
    if (animation == "attack") {
        // The stop comes first, since attackOver adds anger and a full bar may start the Mie skill
        // at once; a stop after that would cut it off.
        doEvent(SoldierEvent::tostop);
        attackOver();
    } else if (const char slot = slotOf(animation); slot && animation != "skill31" && animation != "skill61") {
        // skill31 and skill61 don't get here, so the skill goes on when they end. Slots 3 and 6
        // share one ending.
        doEvent(SoldierEvent::tostop);
        if (!getBBigBoss()) resetAttackCD();
        slot == '3' || slot == '6' ? baseSkill_->endMieSkill() : baseSkill_->endCommonSkill();
        waitForAttack();
    } else if (animation == "dead") {
        deadAnimEnd();
    } else if (animation == "shiftShow") {
        shape.shown();
    } else if (animation == "approach") {
        showMarks(true);
        // The callback is taken out before it runs, so it runs once and may set a new one. It has
        // to be set before the approach ends.
        std::exchange(appearSideFnc_, nullptr)();
        doEvent(SoldierEvent::toidle);
    }
}

void BaseSoldier::onFrameEvent(std::string_view text) {
    if (text.empty()) return;
    if (armature->animation() == "attack") return attackFrameEvent(text);
    switch (slotOf(armature->animation())) {
    case '1': return baseSkill_->doKongSkill(text);
    case '2': return baseSkill_->doShaSkill(text);
    case '3': return baseSkill_->doMieSkill(text);
    case '4': return baseSkill_->doShenSkill(text);
    case '5': return baseSkill_->doTempleSkill(text);
    case '6': return baseSkill_->doAoSkill(text);
    }
}

void BaseSoldier::attackFrameEvent(std::string_view text) {
    windsUp_ = false;
    // This also clears a target that is no longer valid, so underAtker must be read after it.
    setAttackReverse();
    if (getBLeaderShift()) return baseSkill_->doKongSkill(text);
    BaseSoldier* target = underAtker.get();
    // ATTACK_2 and ATTACK~2 both give ATTACK; a text with neither sign is taken whole.
    const std::string_view action = text.substr(0, text.find_first_of("_~"));
    if (action == "SHOT" && target) shoot(*target);
    if (getBShift()) return skSoldierShift_->shiftAttack(text, target);
    if (action != "ATTACK" || !target) return;
    const double segRate = AtkSegmentCfg::getRate(id, atkSegIdx_++);
    baseGift_->checkAttack(*target);
    target->doNormalBeaten(*this, segRate);
}

void BaseSoldier::shoot(BaseSoldier& target) {
    if (getBLeader()) {
        target.realBody().armNode->add<LeaderShot>(*this, target).z = leaderShotZ;
        return;
    }
    auto& bullet = parent()->add<Bullet>(*this, target);
    bullet.pos = getFirePos();
    bullet.z = bulletZ;
}

void BaseSoldier::attackOver() {
    const FightDirector& director = the<FightDirector>();
    if (fightFactor_->rules().firstBattle)
        director.checkNewbie(NewbieTPointType::AttackOverType, this);
    else if (getBArmyLeader())
        director.checkNewbie(NewbieTPointType::AttackOverType);
    addAnger(AngerGet::getAttackAnger());
    if (getBLeaderShift()) shape.leaveForm();
}

void BaseSoldier::setAttackReverse() {
    if (!HFunc::isSoldierValid(underAtker.get())) {
        underAtker = {};
        return;
    }
    const Point target = underAtker->pos;
    // With the same x there is no side to face, so the army looks to the right and the enemy to
    // the left: at x 300 the point becomes 310 or 290.
    setReverse(target.x != pos.x ? target : target + Point{isArmy() ? 10 : -10, 0});
}

void BaseSoldier::startAttackTick() {
    if (isHinder() || getBFake()) return;
    // doAttackEvent calls this again and again; restarting a running tick would put off the next
    // update.
    if (!tick_.running()) tick_ = every(attackTick, [this] { update(); });
}

void BaseSoldier::startMoveTick() {
    if (moveTick_.running()) return;
    moveTick_ = every(moveTick, [this] {
        updateZorder();
        if (moveAction_.running()) the<FightDirector>().noteMotion();
    });
}

void BaseSoldier::stopTicks() {
    stopAttackTick();
    stopMoveTick();
}

void BaseSoldier::cancelActions() {
    stopAllActions();
    song.end();
    flashlight.end();
}

void BaseSoldier::startFight(Start start) {
    if (bDead_) return;
    doEvent(SoldierEvent::tostop);
    startAttackTick();
    update();
    // These run for a fresh start alone. The Kong skill may cut off an attack that update has just
    // begun, as doEvent stops it first.
    if (start == Start::fresh) {
        fightFactor_->checkPvpBiggerFPAtkAdd(the<FightDirector>().biggerFightPowerSide);
        checkKongSkRelease(KongSkillType::StartFight);
        baseGift_->checkStartFight();
    }
    setPetBLock(false);
    showOfficePic();
}

void BaseSoldier::update() {
    updateZorder();
    if (getBLeaderShift() || atkUpdateLock_ || help_ || !the<FightDirector>().getIsFightState()) return;
    autoAttackNearEnemy();
    checkKongSkRelease(KongSkillType::Listen);
}

void BaseSoldier::autoAttackNearEnemy() {
    // The soldier's own row comes first, obstacles included. A target found by the second call
    // counts just when getCurLineCanAttack returns false; otherwise the soldier goes on searching.
    const bool found = getAttackTarget(Targets::orObstacles, Reach::ownRow) ||
                       (getAttackTarget() && !the<FightDirector>().getCurLineCanAttack(*this));
    if (!found) return searchTarget();
    stopDo();
    doAttackEvent();
}

void BaseSoldier::doAttackEvent() {
    if (bDead_) return;
    FightDirector& director = the<FightDirector>();
    director.noteMotion();
    bStill_ = true;
    startAttackTick();
    stopMove();
    if (!checkAttackCD() || baseSkill_->getSkillBRunning() || getAttackEventBlock()) return;
    // With a cooldown shorter than its swing, it would begin again and again and never hit.
    if (windsUp_ && getState() == SoldierState::attack) return;
    baseAi.addSelfPos();
    if (judgeAttackBySkill()) {
        setAttackReverse();
    } else {
        doEvent(SoldierEvent::toattack);
        // Counts attacks for the CDStep trigger of the Kong skill, whose release sets the count
        // back to 1. Sha skills count too, in judgeAttackBySkill.
        ++curAtkStep_;
    }
    lastAtkTm_ = director.getFSTime();
}

void BaseSoldier::checkReleaseMie() {
    song.released();
    atkUpdateLock_ = false;
    doEvent(soldierType_ == SoldierType::Hero && getBAoyi() ? SoldierEvent::toskill6 : SoldierEvent::toskill3);
}

void BaseSoldier::playShenSkillAnim(const std::optional<Soldiers>& oppArr) {
    if (shenSkillAnim_) shenSkillAnim_->playShot(oppArr);
}

bool BaseSoldier::checkAttackCD() const {
    constexpr double slack = 1e-6;  // the clock's steps don't add up exactly
    if (!lastAtkTm_) return true;
    // At a world time scale of 2, 0.75 seconds on the clock count as 1.5.
    const double waited = (the<FightDirector>().getFSTime() - *lastAtkTm_) * HFunc::worldTimeScale();
    return waited + slack >= fightFactor_->getRealAtkCD();
}

bool BaseSoldier::judgeAttackBySkill() {
    if ((getBSilence() && !getBBigBoss()) || getBLeader() || getBShift()) return false;
    if (bossSkillAi_) {
        setAttackReverse();  // first, so that his warning marks lie where he will strike
        // For a soldier with this AI the answer is final: false means a plain attack, with no Kong
        // or Sha check after it.
        return bossSkillAi_->checkSkill();
    }
    if (soldierType_ != SoldierType::Hero) return false;
    if (checkKongSkRelease(KongSkillType::Odds) || checkKongSkRelease(KongSkillType::CDStep, curAtkStep_)) return true;
    // Drawn before the first battle is ruled out, so the random sequence moves on in either case.
    // Odds of 0 never pass, as the roll is at least 1.
    const auto roll = double(the<FightDirector>().random(1, 1000));
    if (fightFactor_->rules().firstBattle || roll >= baseSkill_->getRealShaSkOdds() * 1000) return false;
    doEvent(SoldierEvent::toskill2);
    ++curAtkStep_;
    return true;
}

bool BaseSoldier::checkKongSkRelease(KongSkillType trigger, double param) {
    const FightDirector& director = the<FightDirector>();
    // A silenced soldier can still release when param carries the Silence buff type.
    const bool silenced = getBSilence() && param != double(BuffType::Silence);
    if (bDead_ || getBShift() || silenced || baseSkill_->getSkillBRunning() || !director.getIsFightState())
        return false;
    if (getMoveEventBlock() || !baseSkill_->checkKongSkRelease(trigger, param)) return false;
    doEvent(SoldierEvent::toskill1);
    // A Kong skill uses up the cooldown, even when a change of hp or the tick set it off and not
    // doAttackEvent.
    lastAtkTm_ = director.getFSTime();
    curAtkStep_ = 1;
    return true;
}

void BaseSoldier::waitForAttack(std::optional<double> delayTime) {
    if (bDead_ || !the<FightDirector>().getIsFightState()) return;
    adaptOneRect();
    // The delay holds back just the stop; the attack tick starts at once either way.
    if (delayTime)
        after(*delayTime, [this] {
            if (getState() != SoldierState::stop) doEvent(SoldierEvent::tostop);
        });
    else
        doEvent(SoldierEvent::tostop);
    startAttackTick();
}

void BaseSoldier::stopDo() {
    // Without this, adaptOneRect would be repeated on each tick while the soldier stands and
    // fights.
    if (bStill_) return;
    stopMove();
    bStill_ = true;
    adaptOneRect();
}

void BaseSoldier::interrupt(Interrupt how) {
    if (!bDead_) visible = true;
    stopMove();
    if (how == Interrupt::walkOnly) return;
    doEvent(SoldierEvent::tostop);
    if (baseSkill_->getMieSkillBRunning()) baseSkill_->resetMieSkillRunning();
    waitForAttack();
}

void BaseSoldier::updateZorder(Refresh refresh) {
    const float y = pos.y + armNode->pos.y;
    if (zOrderLock_ || (yy_ == y && refresh == Refresh::ifMoved)) return;
    yy_ = y;
    // Lower units lie in front: with a height of 640 and y 200 the base is 440. An army leader
    // gets 441, a common enemy 439 and a hinder 438, which settles ties at one height.
    z = int32_t(designSize.height - y) + getBLeader() - (isHinder() ? 2 : !isArmy());
}

void BaseSoldier::setZorderLock(bool locked) {
    zOrderLock_ = locked;
    // Forgetting the last height makes the next unlocked updateZorder sort anew even if the
    // soldier hasn't moved.
    yy_.reset();
}
