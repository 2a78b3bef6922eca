/*
 * Holds the talents of one unit and runs the hook of each at the moment the battle reports. The
 * constructor fills the list by stars and fight mode. Each entry pairs a row of the shared
 * catalogue with state of its own. Plain reports go through `tell`, questions through `ask`, which
 * adds up the answers; both choose talents by the hook type in their row and pass over the rest.
 * Revival takes two calls: `getCanRevive` makes the draw, and `doRevive` spends it.
 */
#include "app/scenes/Fight/Talent/BaseGift.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/Gift.h"
#include "app/scenes/Newbie/NewbieDialog.h"

using namespace GiftType;

namespace {

// The stars needed for each letter. They add up: six stars give "e", "a" and "b", since 6 reaches
// 1, 3 and 5 but not 8.
constexpr std::pair<int, char> lettersByStar[] = {{1, 'e'}, {3, 'a'}, {5, 'b'}, {8, 'c'}, {10, 'd'}};

void note(const Gift& gift) {
    if (const SkillWatch* watch = theIfAny<SkillWatch>()) watch->onGift(gift.owner, gift.id);
}

}  // namespace

BaseGift::BaseGift(BaseSoldier& owner) : owner_(owner) {
    // Stands before the return below, so that a big boss gets this talent even when it is no hero.
    if (owner.getBBigBoss()) addGiftByTeam("bigboss_1");
    if (owner.getSoldierType() != SoldierType::Hero) return;
    reorgHeroGift();
    addPosGift();
}

BaseGift::~BaseGift() = default;

void BaseGift::reorgHeroGift() {
    const int star = NewbieDialog::getServerStep() == 0 ? 1 : owner_.getFightFactor().getStar();
    for (const auto& [needed, letter] : lettersByStar)
        if (star >= needed) addGiftByTeam(GiftId(owner_.id + "_" + letter));
}

void BaseGift::addPosGift() {
    if (NewbieDialog::getServerStep() == 0) return;
    addGiftByTeam("1_office");
    addGiftByTeam("2_office");
    if (FightDirector::getBPvpMode()) addGiftByTeam("3_office");
}

bool BaseGift::containId(GiftId id) const {
    return std::ranges::count(usrGiftArr_, id, &Gift::id) > 0;
}

void BaseGift::addGiftByTeam(GiftId id) {
    // An id without a row is dropped silently, so callers may try ids that the catalogue does not
    // have.
    if (const GiftRow* row = CfgGift::getGiftById(id); row && !containId(id))
        usrGiftArr_.push_back(std::make_unique<Gift>(Gift{id, *row, owner_}));
}

void BaseGift::removeGiftById(GiftId id) {
    std::erase_if(usrGiftArr_, [id](const auto& gift) { return gift->id == id; });
}

std::vector<GiftId> BaseGift::ids() const {
    std::vector<GiftId> held;
    for (const auto& gift : usrGiftArr_) held.push_back(gift->id);
    return held;
}

// By position, since a talent may add another or take one away.
template <class Hook, class... Told>
void BaseGift::tell(Told&&... told) {
    for (size_t i = 0; i < usrGiftArr_.size(); ++i) {
        // Each `Gift` has its own allocation, so this reference holds when a hook adds a talent
        // and the vector grows. It would not outlive the removal of this very talent.
        Gift& gift = *usrGiftArr_[i];
        const Hook* hook = std::get_if<Hook>(&gift.row.hook);
        if (!hook) continue;
        note(gift);
        hook->run(gift, told...);
    }
}

// The sum of the answers. Of those that say yes or no, `Until::yes` asks no more after a yes.
template <class Hook, class... Told>
double BaseGift::ask(Until until, Told&&... told) {
    double sum = 0;
    // A yes counts as 1 and a no as 0, while numbers simply add: two talents that answer 0.2 give
    // 0.4.
    for (size_t i = 0; i < usrGiftArr_.size() && !(until == Until::yes && sum > 0); ++i) {
        Gift& gift = *usrGiftArr_[i];
        const Hook* hook = std::get_if<Hook>(&gift.row.hook);
        if (!hook) continue;
        note(gift);
        sum += hook->run(gift, told...);
    }
    return sum;
}

// An `Init` hook takes precedence: a row that had one and a `checkInit` too would run only the
// hook. Talents added to this unit during the walk land at the end and are reached as well.
void BaseGift::checkInit() {
    for (size_t i = 0; i < usrGiftArr_.size(); ++i) {
        Gift& gift = *usrGiftArr_[i];
        const Init* init = std::get_if<Init>(&gift.row.hook);
        if (!init && !gift.row.checkInit) continue;
        note(gift);
        (init ? init->run : gift.row.checkInit)(gift);
    }
}

// Draws once and remembers the result in `revives`, so asking again cannot change the outcome. A
// talent that has revived its holder has `count` above 0 and is passed over.
bool BaseGift::getCanRevive() {
    for (const auto& gift : usrGiftArr_) {
        const Revive* revive = std::get_if<Revive>(&gift->row.hook);
        if (!revive || gift->count > 0) continue;
        if (!gift->revives) gift->revives = the<FightDirector>().random(1, 1000) < revive->drawBelow;
        if (*gift->revives) return true;
    }
    return false;
}

bool BaseGift::doRevive() {
    for (const auto& gift : usrGiftArr_) {
        const Revive* revive = std::get_if<Revive>(&gift->row.hook);
        // Only a draw already won by `getCanRevive` counts here; without that call `revives` is
        // empty and nobody is revived.
        if (!revive || gift->revives != true) continue;
        note(*gift);
        gift->revives.reset();
        ++gift->count;
        owner_.revive(revive->hpRate);
        return true;
    }
    return false;
}

void BaseGift::runBySkill(GiftId id, const SkillRecord& skill, BaseSoldier* target) {
    const auto held = std::ranges::find(usrGiftArr_, id, &Gift::id);
    if (held == usrGiftArr_.end()) return;
    note(**held);
    // `std::get` throws if the row holds another kind of hook, so skills may pass only ids of
    // `BySkill` rows.
    std::get<BySkill>((*held)->row.hook).run(**held, skill, target);
}

void BaseGift::checkStartFight() {
    tell<StartFight>();
}
void BaseGift::checkHpChange() {
    tell<HpChange>();
}
void BaseGift::checkRecover() {
    tell<Recover>();
}
void BaseGift::checkDead() {
    tell<Dead>();
}
void BaseGift::checkAttack(BaseSoldier& target) {
    tell<Attack>(target);
}
void BaseGift::checkNorAtkHitHurt(double hurt, BaseSoldier& target) {
    tell<NorAtkHitHurt>(hurt, target);
}
void BaseGift::checkCritical(BaseSoldier& target, double hurt) {
    tell<Critical>(target, hurt);
}
void BaseGift::checkKillOne() {
    tell<KillOne>();
}
void BaseGift::checkVoid() {
    tell<Void>();
}
void BaseGift::checkBuffTrigger(BaseBuff& buff) {
    tell<BuffTrigger>(buff);
}
void BaseGift::checkBuffHarm(BaseBuff& buff, double harm) {
    tell<BuffHarm>(buff, harm);
}
void BaseGift::checkSoldierDead(BaseSoldier& dead) {
    tell<SoldierDead>(dead);
}
void BaseGift::checkCallSoldierDead(BaseSoldier& dead) {
    tell<CallSoldierDead>(dead);
}

double BaseGift::getAttackAdd(BaseSoldier& target) {
    return ask<AttackAdd>(Until::last, target);
}
double BaseGift::getHurtReduce(BaseSoldier& atker, AtkType type) {
    return ask<HurtReduce>(Until::last, atker, type);
}
// Asks on after a yes, because a hook may do work while it answers: `rageWhileParalysed` sets a
// callback on the buff and says no.
bool BaseGift::getImmuneBuff(BaseBuff& buff) {
    return ask<ImmuneBuff>(Until::last, buff) > 0;
}
bool BaseGift::getIgnoreDefence() {
    return ask<IgnoreDefence>(Until::yes) > 0;
}
bool BaseGift::getIgnoreMDefence() {
    return ask<IgnoreMDefence>(Until::yes) > 0;
}
bool BaseGift::getImmuneDemension() {
    return ask<ImmuneDemension>(Until::yes) > 0;
}
