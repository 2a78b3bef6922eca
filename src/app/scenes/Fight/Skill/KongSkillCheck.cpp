/*
 * Ties one hero's Kong to a rule from a static table and lets a trigger through only if that rule
 * agrees. The constructor finds the rule by skill id; checkRelease then tests lock, count, kind of
 * trigger and condition, in that order. A condition may leave a unit in the watch, which is passed
 * to BaseSkill as the target and remembered for the next choice. Revival goes another way:
 * getCanRevive draws a decision and keeps it until doRevive uses it up.
 */
#include "app/scenes/Fight/Skill/KongSkillCheck.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

struct KongSkillCheck::Rule {
    std::vector<SkillId> ids;
    std::function<bool(Watch&)> when;  // none: whenever its trigger comes
    double lock = 0;                   // seconds after each release
    int times = 0;                     // in a battle; 0: without limit
    bool locksByValue = false;         // for its value in seconds, when that is longer
};

namespace {

using Watch = KongSkillCheck::Watch;
using Test = std::function<bool(const Watch&, BaseSoldier&)>;
using Side = Soldiers (*)(const Watch&);

constexpr SkillId reviver = "17_a";
// Indexed by the revivals already done, so its length is also their limit. With the talent the
// second draw has 500 + 50 = 550.
constexpr int reviveOdds[] = {1000, 500, 250}, talentOdds = 50;  // in thousandths

Soldiers allies(const Watch& watch) {
    return the<FightDirector>().getAlliesArr(watch.owner);
}
Soldiers wholeSide(const Watch& watch) {
    return the<FightDirector>().getAllAlliesArr(watch.owner);
}
Soldiers opponents(const Watch& watch) {
    return the<FightDirector>().getOpponnetArr(watch.owner);
}

// The skill's own parameter goes before the number written in the rule. Tests that take a fixed
// share, such as downTo, don't ask for it.
double threshold(const Watch& watch, double otherwise) {
    return watch.skill.kong->conditonParam.value_or(otherwise);
}

// The first unit in the side's order that passes every test wins, not the one that passes best.
BaseSoldier* firstOf(const Soldiers& units, const Watch& watch, const std::vector<Test>& tests) {
    for (BaseSoldier* unit : units)
        if (std::ranges::all_of(tests, [&](const Test& test) { return test(watch, *unit); })) return unit;
    return nullptr;
}

auto some(Side side, std::vector<Test> tests) {
    // Captured by value, as the rule table keeps this function long after the arguments are gone.
    return [=](Watch& watch) { return firstOf(side(watch), watch, tests) != nullptr; };
}
auto choose(Side side, std::vector<Test> tests) {
    // Also writes null when nobody passes, so an older choice can't linger.
    return [=](Watch& watch) { return (watch.chosen = firstOf(side(watch), watch, tests)) != nullptr; };
}
auto ownHpBelow(double share) {
    return [=](Watch& watch) { return watch.owner.getHpPer() < threshold(watch, share); };
}

Test downTo(double share) {
    // A unit exactly at the share counts here, while ownHpBelow wants less than the share.
    return [=](const Watch&, BaseSoldier& unit) { return unit.getHpPer() <= share; };
}
Test downToThreshold(double share) {
    return [=](const Watch& watch, BaseSoldier& unit) { return unit.getHpPer() <= threshold(watch, share); };
}
// Units in neither one row nor one column count as `unaligned` cells apart.
Test within(int cells, int unaligned) {
    return [=](const Watch& watch, BaseSoldier& unit) {
        return FightDirector::getTwoSoldierVDis(watch.owner, unit).value_or(unaligned) <= cells;
    };
}
bool other(const Watch& watch, BaseSoldier& unit) {
    return &unit != &watch.owner;
}
bool notChosenLast(const Watch& watch, BaseSoldier& unit) {
    // Before the first choice there is no last one, so nobody is left out.
    return &unit != watch.lastChosenOne.get();
}
bool blessed(const Watch&, BaseSoldier& unit) {
    return unit.buffList.getBInPlusBuff();
}
bool afflicted(const Watch&, BaseSoldier& unit) {
    return unit.buffList.getBInDeBuff();
}
bool burning(const Watch&, BaseSoldier& unit) {
    return unit.buffList.getBInBuff(BuffType::Ignite) || unit.buffList.getBInBuff(BuffType::Burn);
}
bool carriesListed(const Watch& watch, BaseSoldier& unit) {
    return std::ranges::any_of(watch.skill.kong->buffs, [&](BuffType id) { return unit.buffList.getBInBuff(id); });
}
bool ofWei(const Watch&, BaseSoldier& unit) {
    return unit.getFightFactor().getCountryType() == CountryType::Wei;
}

bool sideIsFailing(Watch& watch) {
    double left = 0, full = 0;
    for (const BaseSoldier* ally : allies(watch)) {
        left += ally->curHp;
        full += ally->hp;
    }
    // The full total is taken at the first check and stays the measure, even if the list of allies
    // changes later. With 1000 then and a share of 0.4, the rule holds once less than 400 is left.
    if (!watch.alliesTotalHp) watch.alliesTotalHp = full;
    return left < *watch.alliesTotalHp * threshold(watch, 0.4);
}

const std::vector<KongSkillCheck::Rule>& rules() {
    // Each skill id stands in one row only. Every KongSkillCheck keeps a pointer into this vector,
    // so it must not change after it is built. The first row has neither condition, lock nor
    // limit.
    static const std::vector<KongSkillCheck::Rule> all = {
        {{"5_a", "7_a", "8_a", "10_a", "11_a", "18_a", "24_a", "31_a", "36_a", "42_a", "47_a", "59_a", "60_a"}},
        {.ids = {"4_a"}, .times = 1},
        {.ids = {"19_a"}, .lock = 5},
        {.ids = {"12_a", "14_a"}, .lock = 8},
        {.ids = {"13_a", "23_a", "32_a", "33_a", "35_a", "37_a", "40_a", "43_a", "46_a", "48_a"}, .lock = 10},
        {.ids = {"16_a", "29_a"}, .lock = 15},
        {.ids = {"27_a"}, .lock = 20, .locksByValue = true},

        {.ids = {"2_a"}, .when = ownHpBelow(0.4), .times = 1},
        {.ids = {"9_a", "49_a"}, .when = ownHpBelow(0.6), .times = 1},
        {.ids = {"21_a"}, .when = ownHpBelow(0.4), .lock = 30},
        {.ids = {"25_a"}, .when = [](Watch& watch) { return watch.owner.getHpPer() < 0.3; }, .times = 1},

        {.ids = {"1_a"}, .when = some(opponents, {blessed, within(2, 20)}), .lock = 15, .times = 3},
        {.ids = {"38_a"}, .when = some(opponents, {blessed, within(1, 20)}), .lock = 15},
        {.ids = {"6_a"}, .when = choose(opponents, {downTo(0.3), within(2, 0)}), .lock = 10, .times = 3},

        {.ids = {"3_a"}, .when = some(allies, {afflicted}), .times = 1},
        {.ids = {"15_a"}, .when = sideIsFailing, .times = 1},
        {.ids = {"20_a"}, .when = choose(allies, {notChosenLast, downTo(0.25)}), .times = 2},
        {.ids = {"22_a"}, .when = choose(allies, {notChosenLast, downToThreshold(0.5)}), .lock = 10, .times = 2},
        {.ids = {"26_a"}, .when = choose(allies, {other, ofWei, downToThreshold(0.2)}), .times = 1},
        {.ids = {"28_a"}, .when = choose(allies, {other, downToThreshold(0.5)}), .times = 1},
        {.ids = {"30_a"}, .when = some(allies, {burning}), .lock = 10},
        {.ids = {"34_a"}, .when = choose(allies, {other, downToThreshold(0.5)}), .lock = 35},
        {.ids = {"39_a"}, .when = choose(allies, {afflicted}), .lock = 25, .locksByValue = true},
        {.ids = {"41_a"}, .when = some(allies, {carriesListed}), .lock = 10},
        {.ids = {"45_a"}, .when = choose(wholeSide, {notChosenLast, downToThreshold(0.3)}), .lock = 2, .times = 2},
    };
    return all;
}

}  // namespace

// A skill without a row, such as "17_a", leaves the rule null, and checkRelease refuses it. The
// watch refers to the record and doesn't copy it, so the record must outlive this object.
KongSkillCheck::KongSkillCheck(BaseSoldier& owner, const SkillRecord& kong) : watch_{owner, kong} {
    for (const Rule& rule : rules())
        if (std::ranges::count(rule.ids, kong.skId)) rule_ = &rule;
}

// What the parameter means depends on the trigger: a count to hold against CDStep, or the id of a
// buff that must be in the trigger's list. The other accepted kinds ignore it.
bool KongSkillCheck::answers(double param) const {
    using enum KongSkillType;
    const KongTrigger& trigger = *watch_.skill.kong;
    switch (trigger.kongType) {
    // A turn that passed in silence is made up for.
    case CDStep: return watch_.skill.CDStep > 0 && param >= watch_.skill.CDStep;
    case BuffCombo:
    case AlliesBuffCombo: return std::ranges::count(trigger.buffs, BuffType(param)) > 0;
    case StartFight:
    case HpChange:
    case Listen:
    case CallCombo: return true;
    default: return false;
    }
}

bool KongSkillCheck::checkRelease(double param) {
    // The condition comes after these tests because it may write to the watch; a refused trigger
    // should leave no choice behind. With times = 2, counts 0 and 1 pass and the third release is
    // refused.
    if (!rule_ || lock_ || (rule_->times && useCnt_ >= rule_->times) || !answers(param)) return false;
    if (rule_->when && !rule_->when(watch_)) return false;
    ++useCnt_;
    BaseSkill& skills = watch_.owner.getBaseSkill();
    // Emptied as it is read, so that this choice serves one release. A release without a choice
    // leaves the last chosen unit as it was.
    if (BaseSoldier* chosen = std::exchange(watch_.chosen, nullptr)) {
        watch_.lastChosenOne = chosen;
        skills.setCurChosenUnAtker(chosen);
    }
    // Set before the timer is asked for, so that the callback has the last word. For "27_a" a
    // value of 25 locks for 25 seconds, and a value of 12 for the rule's 20.
    lock_ = rule_->lock > 0;
    if (lock_)
        skills.unlockAfter(std::max(rule_->lock, rule_->locksByValue ? watch_.skill.valueRate : 0),
                           [this] { lock_ = false; });
    return true;
}

bool KongSkillCheck::getCanRevive() {
    BaseSoldier& owner = watch_.owner;
    if (watch_.skill.skId != reviver || owner.getBSilence() || reviveCnt_ >= std::size(reviveOdds)) return false;
    // Drawn once, so that asking again about the same death gives the same answer. A refusal is
    // kept as well, because doRevive clears only a decision in favour.
    if (!revives_) {
        const int odds = reviveOdds[reviveCnt_] + (owner.getBaseGift().containId("17_b") ? talentOdds : 0);
        revives_ = the<FightDirector>().random(1, 1000) < odds;
    }
    return *revives_;
}

void KongSkillCheck::doRevive() {
    // An empty decision also differs from true, so nothing happens unless getCanRevive has agreed
    // before. Clearing it and raising the count make the next draw use the next odds.
    if (revives_ != true) return;
    revives_.reset();
    ++reviveCnt_;
    if (const SkillWatch* watch = theIfAny<SkillWatch>()) watch->onSkill(watch_.owner, reviver, SkillEvent::start);
    watch_.owner.revive(watch_.skill.valueRate);
}
