/*
 * Builds the closures that talents are made of: selectors that answer a list of soldiers, acts
 * that do something to them, and whole hooks. The builders capture their arguments by value, and
 * what must last between calls is kept in the Gift handed in, as `flag`, `count` and `met`. Stat
 * bonuses go through grant(), so a hook withdraws one by granting it -1 times.
 */
#include "app/scenes/Fight/Talent/GiftWords.h"

#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace talents {

namespace {

Soldiers only(Trait trait, Soldiers units) {
    std::erase_if(units, [&](const BaseSoldier* unit) { return !trait.fits(*unit); });
    return units;
}

// `side` is 1 where the bonus holds above the share, -1 where below.
GiftType::HpChange beyond(double share, int side, Bonuses bonuses) {
    return {[=](Gift& gift) {
        // Positive on the side where the bonus holds. With a share of 0.5 and side -1, hit points
        // of 0.3 give 0.2 and the bonus is granted; 0.6 gives -0.1 and takes it back. `flag`
        // remembers that it is granted, so repeated calls on one side don't stack it.
        const double way = (gift.owner.getHpPer() - share) * side;
        if (gift.flag ? way >= 0 : way <= 0) return;
        gift.flag = !gift.flag;
        grant(gift.owner, bonuses, gift.flag ? 1 : -1);
    }};
}

}  // namespace

bool Trait::fits(const BaseSoldier& unit) const {
    const FightFactor& sheet = unit.getFightFactor();
    // The entries follow the order of the variant's alternatives, since index() picks one of them;
    // a new kind needs its entry at the same place. An empty trait picks the first, which equals
    // it.
    const decltype(kind_) own[] = {{},
                                   sheet.getWeaponType(),
                                   sheet.getAtkType(),
                                   sheet.getSexType(),
                                   sheet.getCountryType(),
                                   sheet.getSuperSkillType()};
    return !unit.isHinder() && own[kind_.index()] == kind_;
}

Whom self() {
    return [](Gift& gift) { return Soldiers{&gift.owner}; };
}
Whom allies(Trait trait) {
    return [trait](Gift& gift) { return only(trait, the<FightDirector>().getAlliesArr(gift.owner)); };
}
Whom wholeSide(Trait trait) {
    return [trait](Gift& gift) { return only(trait, the<FightDirector>().getAllAlliesArr(gift.owner)); };
}
Whom opponents(Trait trait) {
    return [trait](Gift& gift) { return only(trait, the<FightDirector>().getOpponnetArr(gift.owner)); };
}

Whom newOpponents(Trait trait) {
    return [all = opponents(trait)](Gift& gift) {
        Soldiers unmet;
        for (BaseSoldier* unit : all(gift)) {
            // The body is what is remembered and answered, so two listed units with one body count
            // once. The trait was tested on the listed unit.
            BaseSoldier& body = unit->realBody();
            if (std::ranges::count(gift.met, &body, &Weak<BaseSoldier>::get)) continue;
            gift.met.emplace_back(body);
            unmet.push_back(&body);
        }
        return unmet;
    };
}

Whom firstOpponents(size_t count) {
    return [count](Gift& gift) {
        Soldiers units = the<FightDirector>().getOpponnetArr(gift.owner);
        // Without the minimum, resize() would lengthen a short list with null pointers.
        units.resize(std::min(units.size(), count));
        return units;
    };
}

void grant(BaseSoldier& unit, const Bonuses& bonuses, double times) {
    for (const Bonus& bonus : bonuses) (unit.getFightFactor().*bonus.factor)(bonus.amount * times);
}

bool drawsBelow(int bound, int sides) {
    // The bound itself fails: with 301 and 1000 sides, the draws 1 to 300 pass.
    return the<FightDirector>().random(1, sides) < bound;
}

Act each(Whom whom, std::function<void(Gift&, BaseSoldier&)> act) {
    return [=](Gift& gift) {
        for (BaseSoldier* unit : whom(gift)) act(gift, *unit);
    };
}

Act give(Whom whom, Bonuses bonuses) {
    return each(std::move(whom), [bonuses](Gift&, BaseSoldier& unit) { grant(unit, bonuses); });
}

Act giveUpTo(int times, Bonuses bonuses) {
    return [=](Gift& gift) {
        // The count belongs to the gift, so two such acts in one gift would use up the same
        // allowance.
        if (gift.count >= times) return;
        ++gift.count;
        grant(gift.owner, bonuses);
    };
}

Act lay(Whom whom, BuffParams buff) {
    return each(std::move(whom), [buff](Gift& gift, BaseSoldier& unit) {
        // The captured parameters are const and serve every call, so the attacker is set on a
        // copy.
        BuffParams named = buff;
        named.atker = &gift.owner;
        unit.addBuff(named);
    });
}

Act share(Whom whom) {
    return each(std::move(whom), [](Gift& gift, BaseSoldier& unit) { unit.getBaseGift().addGiftByTeam(gift.id); });
}

GiftType::Init always(Whom whom, Bonuses bonuses) {
    return {give(std::move(whom), std::move(bonuses))};
}

GiftType::HpChange whileBelow(double share, Bonuses bonuses) {
    return beyond(share, -1, std::move(bonuses));
}
GiftType::HpChange whileAbove(double share, Bonuses bonuses) {
    return beyond(share, 1, std::move(bonuses));
}

GiftType::ImmuneBuff immuneTo(std::vector<BuffType> ids) {
    return {[ids](Gift&, BaseBuff& buff) { return std::ranges::count(ids, buff.getBuffId()) > 0; }};
}

GiftType::AttackAdd against(Trait trait, double extra) {
    return {[=](Gift&, BaseSoldier& target) { return trait.fits(target) ? extra : 0; }};
}

}  // namespace talents
