/*
 * Leads one event of a skill to the matching step of its catalogue row, and supplies what the
 * steps use to strike, lay buffs, send effects and move the caster. A `Cast` refers to its caster,
 * record and memory without owning them. What has to last from one event to the next, such as
 * counters, home and facing, is therefore kept in the memory, while `target` and `given` belong to
 * the single event. Changes to the caster's visibility, drawing order and hit callback are paired
 * with an undo that runs when the cast ends.
 */
#include "app/scenes/Fight/Skill/Cast.h"

#include "app/scenes/Fight/Effects/BulletSkillOne.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/CfgSkill.h"
#include "app/scenes/Fight/Skill/SkillRow.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/BaseGift.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "engine/figure/Figures.h"

namespace {

constexpr int effectZ = 1000, frontZ = 10000, bulletAbove = 100;
constexpr int sureLevelGap = 10;  // a skill so far above its target needs no luck for its buff

Point nearestCentre(Point point) {
    std::vector<Point> centres;
    for (int row = 1; row <= Cell::rows; ++row)
        for (int column = 1; column <= Cell::columns; ++column) centres.push_back(FightData::getRealPos({column, row}));
    return std::ranges::min(centres, {}, [point](Point centre) { return distance(point, centre); });
}

}  // namespace

KeptUnits& KeptUnits::operator=(const Soldiers& units) {
    units_.assign(units.begin(), units.end());
    return *this;
}

// Entries that have become null are left out, so the result can be shorter than what was stored,
// or empty.
Soldiers KeptUnits::get() const {
    Soldiers present;
    for (const auto& unit : units_)
        if (unit) present.push_back(unit.get());
    return present;
}

Cast::Cast(BaseSoldier& caster, const SkillRecord& record)
    : owner(caster),
      skill(record),
      skills(caster.getBaseSkill()),
      range(skills.getSkRangeFunc()),
      memory(skills.memory()),
      stats(caster.getFightFactor()) {}

void Cast::run(SkillEvent kind) {
    const SkillRow* row = CfgSkill::rowOf(skill.skId);
    if (!row) return;
    // Set before the step runs, because `getTimes` counts by skill and event.
    event = kind;
    if (const SkillWatch* watch = theIfAny<SkillWatch>()) watch->onSkill(owner, skill.skId, kind);
    switch (kind) {
    case SkillEvent::start: return row->start(*this);
    // The range object is shared by the unit's skills, so each attack event sets the barrier rule
    // anew before its step looks for targets.
    case SkillEvent::attack: range.setBContainHinder(skill.barrier); return row->attack(*this);
    case SkillEvent::shot: return row->shot(*this);
    case SkillEvent::recover: return row->recover(*this);
    case SkillEvent::buff: break;
    }
    for (BaseSoldier* unit : row->buffs(*this)) {
        // The check is made for each unit, so one may get the buff and its neighbour not. It also
        // ensures that `skill.buff` is set before the lines below dereference it.
        if (unit->isHinder() || !checkCanAddBuff(*unit)) continue;
        const SkillBuff buff = row->adjustBuff ? row->adjustBuff(*this, *skill.buff) : *skill.buff;
        lay(unit, {buff.buffId, buff.buffTime, buff.baseValue, buff.grow, skill.lv});
    }
}

bool Cast::checkCanAddBuff(BaseSoldier& unit) const {
    if (NewbieDialog::getServerStep() == 0 || !skill.buff || int(skill.buff->buffId) <= 0) return false;
    if (!CfgBuff::isBad(skill.buff->buffId)) return true;
    if (!skill.buffRate) return false;
    // Only a bad buff gets this far; others land without a roll. A skill of level 30 is sure
    // against a unit of level 20 or less. Otherwise a real rate of 0.4 gives 4000, which beats the
    // draws 1 to 3999.
    return skill.lv >= unit.getFightFactor().getLv() + sureLevelGap ||
           skills.getRealBuffRate(skill) * 10000 > double(draw(1, 10000));
}

void Cast::triggerBuff(BaseSoldier* givenUnit) {
    // Works on a copy, since the buff event would overwrite `event` and `given` while the calling
    // step may still need them.
    Cast road = *this;
    road.given = givenUnit;
    road.run(SkillEvent::buff);
}

int Cast::getTimes(int cycle) {
    int& count = memory.times[{skill.skId, event}];
    // With a cycle of 3 a new counter goes 0, 1, 2, 3 and then back to 1.
    return count = count % cycle + 1;
}

double Cast::attack() const {
    return stats.getRealAttack();
}

bool Cast::has(GiftId talent) const {
    return owner.getBaseGift().containId(talent);
}

int64_t Cast::draw(int64_t low, int64_t high) {
    return the<FightDirector>().random(low, high);
}

double Cast::hit(BaseSoldier* unit, double extra) {
    // Attack 1000, value rate 2, segment rate 0.5 and extra 0.2 make 1200. The segment rate is
    // also passed on by itself.
    return strike(unit, value() * skill.segRate * (1 + extra), skill.segRate, skill.skId.view());
}

double Cast::hit(const Soldiers& units, double extra) {
    double dealt = 0;
    for (BaseSoldier* unit : units) dealt += hit(unit, extra);
    return dealt;
}

double Cast::directHit(BaseSoldier* unit, double amount, std::optional<double> segRate) {
    // The amount is passed on as given: the segment rate goes along but is not multiplied in. The
    // empty id sets this harm apart from that of `hit`.
    return strike(unit, amount, segRate.value_or(skill.segRate), {});
}

double Cast::strike(BaseSoldier* unit, double amount, double segRate, std::string_view skId) {
    if (!unit || unit->realBody().getBDead()) return 0;
    // Comes before the harm, because `showHit` skips the dead and a fatal blow would otherwise
    // leave no mark.
    showHit(*unit);
    return unit->underSkAtk(owner, {.attack = amount, .atkType = skill.atkType, .segRate = segRate, .skId = skId});
}

void Cast::showHit(BaseSoldier& unit) {
    if (!unit.getBDead()) showArt("hit" + skill.skId.text(), *unit.realBody().armNode, {});
}

void Cast::showArt(std::string_view animation, Node& parent, Point at) {
    const std::string file = SpecialSkEffect::fileOf(owner, skill);
    // A figure without this animation is normal: nothing is shown then.
    if (!the<Figures>().get(file)->animations.contains(animation)) return;
    Figure& art = parent.add<Figure>(file);
    art.pos = at;
    art.z = effectZ;
    art.scaleX = owner.armature->scaleX;
    art.onComplete = [&art](const std::string&) { art.remove(); };
    art.play(animation, Figure::Loop::once);
}

void Cast::lay(BaseSoldier* unit, BuffParams buff) {
    // Overwrites whatever attacker the parameters carried.
    buff.atker = &owner;
    if (unit) unit->addBuff(buff);
}

void Cast::addCrystal(enumCrystalType colour) {
    owner.addEnergyBySkill(colour, enumEnergyAddType::Skill);
}

void Cast::effectOn(BaseSoldier* unit, Callback<> onEnd) {
    if (unit) unit->underSpecialSkAtk({.atker = owner, .cfgSk = skill, .unAtker = unit, .onEnd = std::move(onEnd)});
}

Node& Cast::effectAt(Point point, Strikes strikes) {
    Node& effect = owner.parent()->add<SpecialSkEffect>(
        SpecialSkEffect::Params{.atker = owner, .cfgSk = skill, .bNotarget = strikes == Strikes::itsCell});
    effect.pos = point;
    effect.z = effectZ;
    return effect;
}

void Cast::bulletAt(BaseSoldier* unit, std::optional<Point> from) {
    if (!unit) return;
    // Turns first, so that the fire point is read with the new facing.
    owner.setReverse(unit->pos);
    fire(unit, from.value_or(owner.getFirePos()));
}

void Cast::bulletAhead() {
    fire(nullptr, owner.getFirePos());
}

void Cast::fire(BaseSoldier* unit, Point from) {
    auto& bullet = owner.parent()->add<BulletSkillOne>(owner, skill, unit);
    bullet.pos = from;
    bullet.z = owner.z + bulletAbove;
    bullet.update();
}

Point Cast::pointAhead(float distance) const {
    return owner.pos + Point{distance * float(owner.forward()), 0};
}

int Cast::farColumn(int nearerBy) const {
    // With `nearerBy` 1 it is the last column but one when facing forward, and column 2 when
    // facing back.
    return owner.forward() > 0 ? Cell::columns - nearerBy : 1 + nearerBy;
}

void Cast::remember() {
    memory.home = owner.pos;
    memory.facing = owner.armature->scaleX;
}

// A victim may be a reinforcement that is still outside.
void Cast::moveTo(Point point) {
    // A point outside the field is replaced by the nearest cell centre.
    owner.pos = FightData::getFTPos(point) ? point : nearestCentre(point);
    owner.updateZorder();
}

void Cast::moveBack() {
    // Takes the stored home away as it uses it, so a second call without a new `remember` moves
    // nothing.
    if (memory.home) moveTo(*std::exchange(memory.home, std::nullopt));
}

void Cast::faceAsBefore() {
    owner.armature->scaleX = memory.facing;
}

void Cast::hide() {
    owner.visible = false;
    // Captures the unit and not this `Cast`, which stands for one event and may be gone when the
    // cast ends. After an earlier `show` it changes nothing.
    skills.atCastEnd([&unit = owner] { unit.visible = true; });
}

void Cast::show() {
    owner.visible = true;
}

void Cast::toFront() {
    owner.setZorderLock(true);
    owner.z = frontZ;
    skills.atCastEnd([&unit = owner] {
        unit.setZorderLock(false);
        unit.updateZorder();
    });
}

void Cast::leaveFront() {
    // The lock goes first, then the order is worked out again from the caster's present place.
    owner.setZorderLock(false);
    owner.updateZorder();
}

void Cast::breakOnHit() {
    owner.setHpDownCallback([&unit = owner] { unit.interrupt(); });
    // Without this the callback would outlive the cast, and a later hit would interrupt something
    // else.
    skills.atCastEnd([&unit = owner] { unit.setHpDownCallback({}); });
}
