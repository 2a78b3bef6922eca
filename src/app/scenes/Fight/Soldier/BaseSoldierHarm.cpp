/*
 * Takes a soldier through being hurt, healed and killed. A blow passes through takeBlow: Damage
 * works it out with the talents and buffs of both sides, the defender's buffs adjust the harm,
 * curHp falls, and hpDown then shows the hit, lets the Kong skill react and kills at zero. Splash
 * and instant kills skip the Damage step but join at hpDown, while buff harm has its own shorter
 * path. Code that lowers curHp must do so before hpDown, which doesn't subtract anything itself.
 */
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Buff/BuffCheck.h"
#include "app/scenes/Fight/Effects/HitEffect.h"
#include "app/scenes/Fight/Effects/HpBar.h"
#include "app/scenes/Fight/Effects/HurtNum.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/Damage.h"
#include "app/scenes/Fight/FightCommon/Stats/FightHurtRecord.h"
#include "app/scenes/Fight/Skill/SkillRangeFunc.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/BaseGift.h"
#include "engine/figure/Particles.h"

namespace {

constexpr double splashShare = 0.3;

constexpr int numbersZ = 900;  // over all units, under a super skill's light
constexpr double redTime = 0.4, shakeStep = 0.025;
constexpr Point shakeWay{8, -6};

// From 0 to 1 and back, as `phase` goes from 0 to 2.
double swing(double phase) {
    return 1 - std::abs(std::fmod(phase, 2) - 1);
}

bool isOfSuperSkill(std::string_view skId) {
    // The whole tail from the first mark is compared: 12_c matches, 12_c_1 doesn't.
    const size_t mark = skId.find('_');
    return mark != skId.npos && (skId.substr(mark) == "_c" || skId.substr(mark) == "_d");
}

// The talents and buffs of the two.
struct Duel {
    BaseSoldier &atker, &defender;

    // The hooks keep a pointer to this Duel, so it has to outlive them; getCurHarm holds it as a
    // local during the call.
    BlowHooks hooks() {
        return {.checkVoid = [this] { defender.getBaseGift().checkVoid(); },
                .ignoresDefence = [this](AtkType type) { return ignoresDefence(type); },
                .getAttackAdd = [this] { return atker.getBaseGift().getAttackAdd(defender); },
                .getHurtReduce = [this](AtkType type) { return defender.getBaseGift().getHurtReduce(atker, type); },
                .checkNorAtkHitHurt = [this](double hurt) { return seeHurt(hurt); },
                .checkCritical = [this](double hurt) { atker.getBaseGift().checkCritical(defender, hurt); }};
    }

    bool ignoresDefence(AtkType type) {
        const BuffCheck& buffs = atker.getBuffCheck();
        // getIgnoreTwoDefence covers both kinds of attack, while the plain getIgnoreDefence leaves
        // magic defence standing.
        if (type == AtkType::Magic) return buffs.getIgnoreTwoDefence() || atker.getBaseGift().getIgnoreMDefence();
        return atker.getBaseGift().getIgnoreDefence() || buffs.getIgnoreDefence() || buffs.getIgnoreTwoDefence();
    }

    double seeHurt(double hurt) {
        atker.getBaseGift().checkNorAtkHitHurt(hurt, defender);
        // The talent just sees the hurt, while a buff may replace it.
        return atker.getBuffCheck().checkNorAtkHitHurt(hurt, defender).value_or(hurt);
    }
};

}  // namespace

void BaseSoldier::doNormalBeaten(BaseSoldier& atker, double segRate) {
    const FightFactor& sheet = atker.getFightFactor();
    // Attack 200 with a segment rate of 0.5 and a factor of 1.2 goes in as 120.
    takeBlow(atker, {.attack = sheet.getRealAttack() * segRate * sheet.getRealNorAtkF(), .segRate = segRate},
             HarmType::Normal);
}

double BaseSoldier::underSkAtk(BaseSoldier& atker, const SkillHit& hit) {
    // The copy leaves the caller's hit unscaled, so one hit can serve several targets. doBeaten
    // doesn't apply this factor, so its callers pass a final attack.
    SkillHit scaled = hit;
    scaled.attack *= atker.getFightFactor().getRealSkAtkF();
    return doBeaten(atker, scaled);
}

double BaseSoldier::doBeaten(BaseSoldier& atker, const SkillHit& hit) {
    const auto harm = takeBlow(atker, hit, isOfSuperSkill(hit.skId) ? HarmType::MieAo : HarmType::Skill);
    if (harm && hit.squirt) doSquirted(*harm, atker);
    return harm.value_or(0);
}

std::optional<double> BaseSoldier::takeBlow(BaseSoldier& atker, const SkillHit& hit, HarmType kind) {
    if (getBInvincible()) return {};
    curAtker = atker;
    Harm harm = getCurHarm(atker, hit);
    harm.bSkill = kind != HarmType::Normal;
    if (harm.bSkill) harm.atkType = hit.atkType.value_or(AtkType::Physics);
    // An empty amount means a miss: no hp, record or anger, though hpDown still runs and may let
    // the Kong skill react. A landed blow of 0 harm isn't a miss.
    if (harm.amount) {
        harm.amount = calcuRealHarm(*harm.amount, &atker, kind);
        // The record takes the full harm after buffs: 500 on a soldier with 100 hp left counts as
        // 500.
        addHurtData(*harm.amount, &atker);
    }
    hpDown(harm);
    if (harm.amount) addAngerByHarm(*harm.amount, &atker);
    return harm.amount;
}

BaseSoldier::Harm BaseSoldier::getCurHarm(BaseSoldier& atker, const SkillHit& hit) {
    Duel duel{atker, *this};
    const Blow blow{hit.attack, hit.atkType, hit.segRate, layer().getBFBuff().getBuffId()};
    const Hurt hurt =
        Damage::getRealHurt(blow, atker.getFightFactor(), getFightFactor(), the<FightDirector>().dice, duel.hooks());
    if (!hurt.landed()) {
        showOver(make<SoldierEffect>(hurt.result == AtkResultType::AttackVoid ? "attackVoid" : "criticalVoid"), {});
        return {.atkType = hurt.atkType};
    }
    MusicDirector::playFightEffect(Damage::soundOf(hurt.atkType));
    return {.amount = hurt.harm, .atkType = hurt.atkType, .bCritical = hurt.bCritical, .kezhi = hurt.kezhi};
}

double BaseSoldier::calcuRealHarm(double harm, BaseSoldier* atker, HarmType kind) {
    // A buff's answer replaces the harm, and anything below 0 becomes 0, so a blow can't heal.
    harm = std::max(0.0, buffCheck_->checkHarm(harm, atker, kind).value_or(harm));
    setCurrentHp(curHp - harm);
    return harm;
}

void BaseSoldier::addHurtData(double harm, const BaseSoldier* atker) {
    if (!HFunc::isSoldierValid(atker)) return;
    the<FightDirector>().getSoldierHurtRecord().addData(atker->getSoldierGroupType(), atker->dataTag, harm);
}

void BaseSoldier::doSquirted(double harm, BaseSoldier& atker) {
    // Harm 100 with a squirt factor of 1.5 splashes 45; tiny blows still splash 1.
    const double splash = std::max(harm * splashShare * getFightFactor().getRealSquirtF(), 1.0);
    // A neighbour whose real body is this soldier is skipped, or the same body would be hurt
    // twice.
    for (BaseSoldier* neighbour : getSkRangeFunc().getNear3p3AlliesArr())
        if (&neighbour->realBody() != this) neighbour->doSquirtedHurt(splash, &atker);
}

double BaseSoldier::doSquirtedHurt(double harm, BaseSoldier* atker) {
    if (getBInvincible()) return 0;
    curAtker = atker;
    harm = calcuRealHarm(harm, atker, HarmType::Squirt);
    hpDown(
        {.amount = harm, .atkType = atker ? atker->getFightFactor().getAtkType() : AtkType::Physics, .bSkill = true});
    addHurtData(harm, atker);
    addAngerByHarm(harm, atker);
    return harm;
}

double BaseSoldier::doSecKilled(BaseSoldier& atker) {
    if (getBInvincible() || getBBoss()) return 0;
    curAtker = atker;
    // Hp drops to 0 without asking the buffs, and the harm is what was left.
    const double harm = std::exchange(curHp, 0);
    hpDown({.amount = harm, .atkType = AtkType::SecKill, .bSkill = true});
    addHurtData(harm, &atker);
    addAngerByHarm(harm, &atker);
    return harm;
}

void BaseSoldier::underBuffAtk(double harm, BaseSoldier* atker) {
    curAtker = atker;
    if (bDead_ || !alive() || getBInvincible()) return;
    // Buff harm doesn't go through hpDown, so it brings no anger, hit effect or Kong check.
    showHurtRedAnim(Shake::no);
    const double taken = calcuRealHarm(harm, atker, HarmType::Buff);
    refreshCurrentHp();
    showOver(make<HurtNum>(HurtNum::Params{taken, enHurtNumType::Debuff}), bHitPosition);
    addHurtData(harm, atker);
    if (curHp <= 0) kill();
}

void BaseSoldier::underSpecialSkAtk(const SpecialSkEffect::Params& params) {
    // The params are copied, since the effect starts after the caller has returned.
    after(params.delayTime, [this, params] { armNode->add<SpecialSkEffect>(params).z = 1000; });
}

// A blow at many may end the wave, which takes summons off the field before their turn has come.
void BaseSoldier::hpDown(const Harm& harm) {
    if (bDead_ || !alive()) return;
    hpDownCallback_();
    showBeatenEffect(harm);
    refreshCurrentHp();
    // Comes before kill, as the check refuses the dead; the percent already counts this harm.
    checkKongSkRelease(KongSkillType::HpChange, getHpPer());
    if (curHp <= 0) kill();
}

void BaseSoldier::recoverHp(double amount) {
    if (bDead_ || amount < 1) return;
    // An fRecoverAdd_ of -0.3 turns 100 into 70, and -1 or less leaves 0. suckHp skips this factor
    // and the talent check.
    amount *= std::max(0.0, 1 + fRecoverAdd_);
    baseGift_->checkRecover();
    heal(amount);
}

void BaseSoldier::suckHp(double amount) {
    if (!bDead_ && amount >= 1) heal(amount);
}

void BaseSoldier::shiftRecover() {
    recoverHp(8 * getFightFactor().getRealMDefence());
}

void BaseSoldier::heal(double amount) {
    showParticle(SoldierParticle::recover);
    setCurrentHp(curHp + amount);
    refreshCurrentHp();
    showOver(make<HurtNum>(HurtNum::Params{-amount, enHurtNumType::Recover}), bHitPosition);
    MusicDirector::playFightEffect("HPRecover");
}

void BaseSoldier::setCurrentHp(double points) {
    // The dead stay at 0, so a revival must clear bDead_ before it gives hp.
    curHp = bDead_ ? 0 : std::clamp(points, 0.0, hp);
}

void BaseSoldier::refreshCurrentHp() {
    showHp();
    baseGift_->checkHpChange();
}

void BaseSoldier::showHp() {
    const double share = getHpPer();
    if (hpBar_ && !isHinder()) hpBar_->setHp(share);
    if (getBArmyLeader()) layer().setLeaderHp(share);
    if (bBoss_) layer().setBossHp(share);
    if (leaderHead_) leaderHead_->setHpRate(share);
    if (fightHead_) fightHead_->setHpRate(share);
}

void BaseSoldier::showBeatenEffect(const Harm& harm) {
    // One effect at a time: hits that come while it is there add none.
    if (!hitEffect_) {
        hitEffect_ = add<HitEffect>(harm.atkType, harm.bSkill ? HitEffect::By::skill : HitEffect::By::attack);
        hitEffect_->pos = armNode->pos + bHitPosition + Point{HFunc::random(-20, 20), HFunc::random(-20, 20)};
        hitEffect_->z = 1000;
    }
    if (harm.bCritical) showOver(make<SoldierEffect>("critical"), bHitPosition);
    if (!harm.amount) return;
    using enum enHurtNumType;
    const enHurtNumType byCountry = harm.kezhi > 1 ? Kezhi : harm.kezhi < 1 ? Beikezhi : Normal;
    const HurtNum::Params number{*harm.amount, harm.atkType == AtkType::SecKill ? SecKill : byCountry, harm.bCritical};
    showOver(make<HurtNum>(number), hpBarPosition);
    showHurtRedAnim(bAppearDown_ ? Shake::no : Shake::yes);
}

// On the field and not on the unit, where those in front would hide it.
void BaseSoldier::showOver(Owned<Node> mark, Point at) {
    mark->pos += pos + armNode->pos + at;
    mark->z = numbersZ;
    if (parent()) parent()->add(std::move(mark));
}

void BaseSoldier::showHurtRedAnim(Shake shake) {
    hurtAnim_.stop();
    hurtAnim_ = armature->run(tween(redTime, [this, shake](double share) {
        armature->tint = Color::mix(Color::white, {255, 0, 0}, swing(2 * share));
        // The step runs from 0 to 16, so the shake fills the first 0.1 seconds: out at 1, back at
        // 2, out at 3, back at 4. The red peaks halfway, at 0.2.
        const double step = share * redTime / shakeStep;
        const Point offset = shake == Shake::yes && step < 4 ? shakeWay * swing(step) : Point{};
        // Adding just the change since the last frame keeps other movement of the armature.
        // shaken_ outlives a stopped flash, and the next one takes the old offset back in its
        // first step.
        armature->pos += offset - std::exchange(shaken_, offset);
    }));
}

void BaseSoldier::showParticle(SoldierParticle kind) {
    constexpr std::array names{"recover", "dropGold", "powerDown", "powerUp", "dead"};
    // The names are indexed by kind, so their order must follow SoldierParticle.
    auto& particles = armNode->add<Particles>(formatText("Img/Fight/particle/%s.plist", names[size_t(kind)]));
    particles.pos = bHitPosition;
    particles.z = 101;
    particles.removesWhenFinished = true;
    if (kind == SoldierParticle::powerDown) MusicDirector::playFightEffect("buffDown");
    if (kind == SoldierParticle::powerUp) MusicDirector::playFightEffect("buffUp");
}
