/*
 * Carries one buff through its three phases: offered, active, over. active() shows it, lends its
 * amounts to the holder's stat sheet, runs the row's start hook and sets the timer, which calls
 * tick() each second and then expire(). An end from within goes through remove() and the holder's
 * list, which calls stopActive() to take the loans back and run the end hook. The phase guards
 * these steps, since a hook may end the buff in the middle of them.
 */
#include "app/scenes/Fight/Buff/BaseBuff.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr double comboDelay = 0.5;
constexpr double longest = 1e6;  // seconds
constexpr int animationZ = 100, feedbackZ = 10;

// A buff that is named after a hero's skill lies with that hero's effects.
std::string figureOf(const BuffRow& buff) {
    if (!buff.isAnimated()) return ArmatureFile::buff("dizzy");
    const SkillId skill(buff.name);
    return skill.letter() && !buff.name.starts_with("leader") ? ArmatureFile::skill(skill.number())
                                                              : ArmatureFile::buff(buff.name);
}

}  // namespace

// Level 1 gets the plain base, and each further level adds one growth step: base 20 with growth 5
// at level 3 gives 20 + 5 * 2 = 30. The time grows in the same way.
BaseBuff::BaseBuff(BaseSoldier& holder, const BuffRow& row, const BuffParams& params)
    : owner(holder),
      cfg(row),
      atker_(params.atker),
      baseValue_(params.baseValue),
      realValue_(params.baseValue + params.grow * (params.lv - 1)),
      delayTime_(params.buffTime + params.timeGrow * (params.lv - 1)),
      restTime_(delayTime_) {}

void BaseBuff::active() {
    if (phase_ != Phase::offered || owner.getBDead()) return;
    phase_ = Phase::active;
    if (const SkillWatch* watch = theIfAny<SkillWatch>()) watch->onBuff(owner, cfg.id);
    showBuffAnim();
    // The shared pointer keeps the buff alive for the delay, so the check comes even if the buff
    // has ended by then. Cold and StirUp get their first check from tick().
    if (cfg.id != BuffType::Cold && cfg.id != BuffType::StirUp)
        owner.after(comboDelay, [buff = shared_from_this()] { buff->checkComboKong(); });
    if (cfg.fanfare != BuffRow::Fanfare::none)
        owner.showParticle(cfg.fanfare == BuffRow::Fanfare::up ? SoldierParticle::powerUp : SoldierParticle::powerDown);
    for (const BuffRow::Add& add : cfg.adds)
        lend(add.factor, add.fixed + add.perValue * realValue_ + add.perBase * baseValue_);
    if (cfg.interrupts) owner.interrupt();
    if (cfg.start) cfg.start(*this);
    // The start hook may have removed the buff, and a timer set now would outlive stopActive(). A
    // buff with charges gets no timer: reduceRestTime() ends it.
    if (!cfg.charges && phase_ == Phase::active) runBuffTimeAction();
}

void BaseBuff::stopActive() {
    // The phase changes first, so a second call does nothing, even one made from the end hook. A
    // buff stopped while still offered can't become active later.
    if (std::exchange(phase_, Phase::over) != Phase::active) return;
    curAction_.stop();
    if (animNode_) animNode_->remove();
    for (const auto& [factor, amount] : lent_) (owner.getFightFactor().*factor)(-amount);
    if (cfg.end) cfg.end(*this);
}

// Hooks must change the sheet through here if the change is to end with the buff: stopActive()
// gives back just what is recorded, by calling the same function with the negated amount.
void BaseBuff::lend(void (FightFactor::*factor)(double), double amount) {
    (owner.getFightFactor().*factor)(amount);
    lent_.emplace_back(factor, amount);
}

std::function<void()> BaseBuff::whileActive(void (BaseBuff::*step)()) {
    // The weak pointer keeps the holder's action from owning the buff. Once locked, it holds the
    // buff through the step, which may take it off the list.
    return [weak = weak_from_this(), step] {
        if (const auto buff = weak.lock(); buff && buff->phase_ == Phase::active) ((*buff).*step)();
    };
}

// What is less than a whole second doesn't count.
void BaseBuff::runBuffTimeAction() {
    // 3.7 seconds give three ticks, with expire() after the third. The upper bound keeps the
    // conversion within the range of int.
    const int seconds = int(std::clamp(delayTime_, 0., longest));
    curAction_ = owner.run(
        seq(repeat(seconds, seq(delay(1), call(whileActive(&BaseBuff::tick)))), call(whileActive(&BaseBuff::expire))));
}

void BaseBuff::tick() {
    --restTime_;
    ++ticks_;
    checkComboKong();
    // The combo check may have ended the buff, hence the second look at the phase. The hook
    // already sees this tick counted: ticks() is 1 at the first.
    if (cfg.tick && phase_ == Phase::active) cfg.tick(*this);
}

void BaseBuff::expire() {
    // Runs only when the time is up, while the loans are still in place; a buff removed early gets
    // just its end hook.
    if (cfg.expire) cfg.expire(*this);
    remove();
}

void BaseBuff::reduceRestTime() {
    // Here the time counts charges: a buff laid with 3 ends at the third use.
    if (--restTime_ <= 0) remove();
}

void BaseBuff::remove() {
    owner.buffList.removeBuff(*this);
}

void BaseBuff::checkComboKong() {
    // Once a combo has been set off, later ticks stop here; until then each tick asks the
    // opponents again, and the first to accept takes the holder as its target.
    if (bRelease_ || owner.getBDead()) return;
    for (BaseSoldier* opponent : the<FightDirector>().getOpponnetArr(owner, FightDirector::Obstacles::without)) {
        if (!opponent->checkKongSkRelease(KongSkillType::BuffCombo, double(cfg.id))) continue;
        bRelease_ = true;
        return opponent->getBaseSkill().setCurChosenUnAtker(&owner);
    }
}

// Unlike checkComboKong() it asks every ally in the array and doesn't stop at the first. The list
// calls it before active(), so an ally's combo keeps the opponents from setting off theirs.
void BaseBuff::doAlliesBuffCombo() {
    for (BaseSoldier* ally : the<FightDirector>().getAlliesArr(owner)) {
        if (!ally->checkKongSkRelease(KongSkillType::AlliesBuffCombo, double(cfg.id))) continue;
        bRelease_ = true;
        ally->getBaseSkill().setCurChosenUnAtker(getAtker());
    }
}

Point BaseBuff::anchor() const {
    using enum BuffRow::Anchor;
    const Point lift{0, cfg.lift};
    switch (cfg.anchor) {
    case head: return owner.hpBarPosition + lift;
    case body: return owner.bHitPosition + lift;
    case badge: return owner.buffPosition + lift;
    default: return lift;
    }
}

void BaseBuff::showBuffAnim() {
    if (cfg.anchor == BuffRow::Anchor::none) return;
    Figure& figure = owner.armNode->add<Figure>(figureOf(cfg));
    figure.z = animationZ;
    animNode_ = figure;
    const auto playOwn = [&figure, name = cfg.name, at = anchor()](const std::string&) {
        figure.pos = at;
        figure.play(name, Figure::Loop::forever);
    };
    if (!cfg.opens) return playOwn({});
    // The opening plays once, and its end starts the endless loop; the suffix test ignores the end
    // of any other animation.
    figure.onComplete = [playOwn](const std::string& ended) {
        if (ended.ends_with("Open")) playOwn(ended);
    };
    figure.play(std::string(cfg.name) + "Open", Figure::Loop::once);
}

void BaseBuff::showFeedback() {
    const std::string picture = formatText("Img/Fight/armature/Buff/Feedback/%d.png", int(cfg.id));
    if (!cfg.isAnimated() || !the<Files>().find(picture)) return;
    Node& word = owner.add<Sprite>(picture);
    word.pos = {0, owner.hpBarPosition.y - 75};
    word.z = feedbackZ;
    // The word climbs 60, bounces to 70 and back, settles at 75, holds for a third of a second and
    // fades while rising to 105, in about 0.64 seconds.
    word.run(seq(together(moveBy(0.1, {0, 60}), scaleTo(0.1, 1.2f)), moveBy(0.02, {0, 10}), moveBy(1. / 30, {0, -10}),
                 moveBy(0.02, {0, 15}), delay(1. / 3), together(fadeOut(1. / 15), moveBy(2. / 15, {0, 30})),
                 removeSelf()));
}
