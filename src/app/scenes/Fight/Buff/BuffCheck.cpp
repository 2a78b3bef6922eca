/*
 * Lets the buffs on a unit change the damage it deals and takes. For each question firstCarried()
 * picks one buff, and a switch on its id gives the answer; an empty answer leaves the damage as it
 * was. Some answers hurt another unit on the way, through passOn() or reflect(), which mark that
 * unit for the length of the call so that harm doesn't bounce between two carriers. The pool
 * shields draw on one number, set from outside.
 */
#include "app/scenes/Fight/Buff/BuffCheck.h"

#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

// Shared, since a check may end its buff.
std::shared_ptr<BaseBuff> firstCarried(const BaseSoldier& unit, std::initializer_list<BuffType> ids) {
    // The order of the ids decides, not the order in which the buffs were laid.
    for (const BuffType id : ids)
        if (unit.buffList.getBInBuff(id)) return unit.buffList.getBuffById(id)->shared_from_this();
    return nullptr;
}

// While hero 9 is dead it absorbs without end.
double absorbWhole(BaseBuff& shield, double harm) {
    if (!HFunc::isSoldierValid(shield.buffPartner.get())) return 0;
    // The first hit sets the shield's size: 1000 HP at a value of 0.3 gives 300. A hit of 120
    // leaves 180, and one of 200 then overdraws it to -20 and removes it, yet is absorbed whole as
    // well.
    shield.maxHp9_b =
        shield.maxHp9_b.value_or(shield.owner.getFightFactor().getRealHp() * shield.getRealValue()) - harm;
    if (*shield.maxHp9_b < 0) shield.remove();
    return 0;
}

void bearGrudge(BaseBuff& buff, double harm, BaseSoldier* atker) {
    if (!HFunc::isSoldierValid(atker)) return;
    // One entry per attacker: hits of 30 and 50 from the same unit add up to 80.
    for (auto& [known, total] : buff.hurtBy)
        if (known.get() == atker) return void(total += harm);
    buff.hurtBy.emplace_back(atker, harm);
}

}  // namespace

bool BuffCheck::getIgnoreDefence() const {
    return owner_.buffList.getBInBuff(BuffType::ShapeShift1);
}

bool BuffCheck::getIgnoreTwoDefence() const {
    return owner_.buffList.getBInBuff(BuffType::IgnoreDef);
}

bool BuffCheck::getImmuneBuff(BuffType id) const {
    const FightLayer* layer = the<FightDirector>().getFightLayer();
    // The battle's rule covers the four holding buffs alone; the carried shields below turn away
    // every bad one.
    if (layer && layer->getBFBuff().freesFromControl(owner_.getSoldierGroupType()) && BuffList::holds(id)) return true;
    return CfgBuff::isBad(id) && firstCarried(owner_, {BuffType::DianWei, BuffType::BrightShield});
}

bool BuffCheck::getImmuneDemension() const {
    return owner_.buffList.getBInBuff(BuffType::DianWei);
}

std::optional<double> BuffCheck::checkNorAtkHitHurt(double hurt, BaseSoldier& unAtker) {
    using enum BuffType;
    const auto buff = firstCarried(owner_, {Hero28_b, Suck, Ignite, Beheaded});
    if (!buff) return {};
    // With a hurt of 100 and a value of 0.6, Hero28_b heals the attacker by 60 and lowers the hurt
    // to 60 for one charge, while Suck heals as much and leaves the hurt at 100. Ignite burns the
    // attacker himself for a quarter, or half if he is Inflammable. Beheaded deals 120 to a target
    // below 45% HP.
    const double share = hurt * buff->getRealValue();
    switch (buff->getBuffId()) {
    case Hero28_b:
        owner_.recoverHp(share);
        buff->reduceRestTime();
        return share;
    case Suck: owner_.recoverHp(share); return hurt;
    case Ignite:
        owner_.underBuffAtk(hurt * (owner_.buffList.getBInBuff(Inflammable) ? 0.5 : 0.25), nullptr);
        return hurt;
    default: return unAtker.getHpPer() < 0.45 ? hurt * 1.2 : hurt;
    }
}

std::optional<double> BuffCheck::checkHarm(double harm, BaseSoldier* atker, HarmType type) {
    using enum BuffType;
    const auto buff = firstCarried(owner_, {Hero28_a, Hero9_b, ResistDamage, ShapeShift2, Hero34_a, leader0_a,
                                            leader1_a, BrightShield, Hero49_c, Hero49_d});
    if (!buff) return {};
    // Harm of 1 or less passes most shields without using them up. A plain hit also excludes harm
    // from buffs and MieAo, so these cost the leader shields no charge.
    const bool counts = harm > 1, isPlainHit = counts && type != HarmType::Buff && type != HarmType::MieAo;
    switch (buff->getBuffId()) {
    case Hero28_a: return counts ? shareWithPartner(*buff, harm, atker) : std::nullopt;
    case Hero9_b: return counts ? std::optional(absorbWhole(*buff, harm)) : std::nullopt;
    case ResistDamage: return counts ? sendToPartner(*buff, harm, atker) : std::nullopt;
    case ShapeShift2: return drawFromPool(harm);
    case Hero34_a: {
        const std::optional<double> left = drawFromPool(harm);
        // Goes with its pool, whereas ShapeShift2 stays on and merely has no answer once the pool
        // is empty.
        if (maxHarm_ <= 0) buff->remove();
        return left;
    }
    case leader0_a:
        if (!isPlainHit) return {};
        buff->reduceRestTime();
        return 0;
    case leader1_a:
        if (!isPlainHit || !atker) return {};
        buff->reduceRestTime();
        reflect(*atker, harm * 0.25);
        return harm;
    case BrightShield:
        // Without the mark, two carriers of this shield would throw ever smaller harm back and
        // forth.
        if (atker && !takesReflection_) reflect(*atker, harm * 0.2);
        return harm;
    default: bearGrudge(*buff, harm, atker); return {};
    }
}

std::optional<double> BuffCheck::shareWithPartner(BaseBuff& buff, double harm, BaseSoldier* atker) {
    if (!buff.buffPartner || takesSharedHarm_) return {};
    // Harm of 100 at a value of 0.3 puts 30 on the partner and leaves 70 here.
    const double share = harm * buff.getRealValue();
    passOn(*buff.buffPartner, share, atker);
    return harm - share;
}

// The hit that empties the side's pool is taken by both.
std::optional<double> BuffCheck::sendToPartner(BaseBuff& buff, double harm, BaseSoldier* atker) {
    BaseSoldier* partner = buff.buffPartner.get();
    if (!HFunc::isSoldierValid(partner) || takesSharedHarm_) return harm;
    passOn(*partner, harm, atker);
    FightDirector& director = the<FightDirector>();
    // The pool belongs to the whole side. With 50 left, a hit of 80 brings it to -30: the partner
    // has already taken 80, the carrier takes 80 too, and all allies lose the buff. The caller's
    // shared pointer keeps this one alive meanwhile.
    if ((director.resistHp[partner->isArmy()] -= harm) > 0) return 0;
    for (BaseSoldier* ally : director.getAlliesArr(owner_)) ally->buffList.removeBuffById(BuffType::ResistDamage);
    return harm;
}

std::optional<double> BuffCheck::drawFromPool(double harm) {
    if (maxHarm_ <= 0) return {};
    // With 80 left, harm of 100 empties the pool and 20 gets through.
    const double absorbed = std::min(harm, maxHarm_);
    maxHarm_ -= absorbed;
    return harm - absorbed;
}

void BuffCheck::passOn(BaseSoldier& partner, double harm, BaseSoldier* atker) {
    bool& mark = partner.getBuffCheck().takesSharedHarm_;
    // Puts the earlier value back instead of false, so that a nested call can't clear the mark of
    // the one around it.
    const bool before = std::exchange(mark, true);
    partner.doSquirtedHurt(harm, atker);
    mark = before;
}

void BuffCheck::reflect(BaseSoldier& atker, double harm) {
    bool& mark = atker.getBuffCheck().takesReflection_;
    const bool before = std::exchange(mark, true);
    atker.underBuffAtk(harm, &owner_);
    mark = before;
}
