// The catalogue of buffs. What a buff does to a hit is `BuffCheck`'s.

#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/Buff/BuffCheck.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace {

using enum BuffType;
using enum BuffRow::Anchor;
using Fanfare = BuffRow::Fanfare;
using Factor = void (FightFactor::*)(double);

// Every buff that changes a factor does so through one of these members. They take signed amounts,
// so one factor serves both the buffs that raise it and those that lower it.
constexpr Factor attack = &FightFactor::addAtk, defence = &FightFactor::addDefence,
                 magicDefence = &FightFactor::addMDefence, attackSpeed = &FightFactor::addAtkSpeed,
                 moveSpeed = &FightFactor::addSpeed, aim = &FightFactor::addHitRight,
                 magicAim = &FightFactor::addMaHitRight, dodge = &FightFactor::addHitVoid,
                 critical = &FightFactor::addCriticalHit, hurt = &FightFactor::addHurt,
                 physicalHurt = &FightFactor::addPhHurt, magicHurt = &FightFactor::addMaHurt;

constexpr Color chilled{100, 100, 255};
// Marks the child node that runs a toss, so that a later toss can tell that its holder is already
// being thrown.
constexpr int tossTag = 0x70ff;

// A constant amount, whatever the buff's value: by(aim, -0.25) sets `fixed` to -0.25 and leaves
// both multiples at 0.
BuffRow::Add by(Factor factor, double amount) {
    return {.factor = factor, .fixed = amount};
}
// By the buff's value.
BuffRow::Add up(Factor factor) {
    return {.factor = factor, .perValue = 1};
}
// The value with its sign turned: at a value of 0.2, down(defence) stands for -0.2 on the defence
// factor. The rows therefore expect a positive value for a reduction.
BuffRow::Add down(Factor factor) {
    return {.factor = factor, .perValue = -1};
}

// These are the holder's stats and not the caster's. The damaging ticks are reckoned from them, so
// the more defence the holder has, the larger the amount that is handed on.
FightFactor& stats(const BaseBuff& buff) {
    return buff.owner.getFightFactor();
}

// The buff's atker is passed on as the source of the damage. The opponents' talents aren't told
// here: Poison, Weak and the landing of a toss call this directly, and ticks that the talents
// should notice go through harmOpenly.
void harm(BaseBuff& buff, double amount) {
    buff.owner.underBuffAtk(amount, buff.getAtker());
}

// The talents of the holder's opponents hear of it.
void harmOpenly(BaseBuff& buff, double amount) {
    // The damage comes before the talents are told, so a talent that looks at the holder sees it
    // after the hit.
    harm(buff, amount);
    for (BaseSoldier* opponent : the<FightDirector>().getOpponnetArr(buff.owner, FightDirector::Obstacles::without))
        opponent->getBaseGift().checkBuffHarm(buff, amount);
}

// A magic defence of 100 costs 120 a tick, or 180 while a "28_card" with the talent "28_b" is
// among the holder's opponents. That unit needn't be the one that laid the curse, and it is looked
// for again on each tick, so the rate can change while the curse runs.
void curseTick(BaseBuff& buff) {
    const bool deepened = std::ranges::any_of(the<FightDirector>().getOpponnetArr(buff.owner), [](BaseSoldier* unit) {
        return unit->initId == "28_card" && unit->getBaseGift().containId("28_b");
    });
    harmOpenly(buff, stats(buff).getRealMDefence() * (deepened ? 1.8 : 1.2));
}

// Inflammable doubles the rate: a magic defence of 100 gives 60 a tick without it and 120 with it.
// It is looked up on each tick, so it doesn't matter which of the two buffs came first.
void burnTick(BaseBuff& buff) {
    harmOpenly(buff, stats(buff).getRealMDefence() * (buff.owner.buffList.getBInBuff(Inflammable) ? 1.2 : 0.6));
}

// Each tick lifts it again, in case another buff's end has put it back.
void liftHitFloor(BaseBuff& buff) {
    stats(buff).setBHitRightLimit(false);
}
// Mabi and HitRightDown share this one switch on the holder. When one of them ends while the other
// still runs, the limit is back until the other's next tick.
void restoreHitFloor(BaseBuff& buff) {
    stats(buff).setBHitRightLimit(true);
}

// Only the hit limit is renewed by Mabi's tick. mabiCallback gets true once here and false once in
// endParalysis, so the two calls have to stay a pair.
void paralyse(BaseBuff& buff) {
    liftHitFloor(buff);
    buff.mabiCallback(true);
}
void endParalysis(BaseBuff& buff) {
    restoreHitFloor(buff);
    buff.mabiCallback(false);
}

// By its speed and not by a pause, which any resumed scene would lift.
void petrify(BaseBuff& buff) {
    buff.owner.bPetrifaction = true;
    // Petrifaction's row leaves `interrupts` unset, so the kind of interruption is chosen here.
    buff.owner.interrupt(BaseSoldier::Interrupt::walkOnly);
    buff.owner.armature->speed = 0;
    buff.owner.armature->grey = Grey::stone;
}
void thaw(BaseBuff& buff) {
    BaseSoldier& owner = buff.owner;
    owner.bPetrifaction = false;
    // The speed becomes 1 and not what it was before, since petrify doesn't keep the old one.
    owner.armature->speed = 1;
    owner.armature->grey = Grey::none;
    // Only a unit in the stop state is sent to its idle animation. In another state the animation
    // that was held at speed 0 runs on.
    if (owner.getState() == SoldierState::stop) owner.playArmatureAnim("idle");
    owner.waitForAttack(0.02);
}

// The toss outlives the buff, and a second buff doesn't toss who is in the air. A big boss stays on the ground.
void toss(BaseBuff& buff) {
    constexpr float height = 250;
    // The time is set before the check for a toss under way, so a second buff gets its 2.5 too,
    // although it throws nobody.
    buff.lastFor(2.5);
    BaseSoldier& owner = buff.owner;
    Node& body = *owner.armNode;
    if (body.childByTag(tossTag)) return;
    Node& thrower = body.add<Node>();
    thrower.tag = tossTag;
    // The closures hold the buff by shared pointer, because the holder's list may drop it before
    // they run.
    const auto combo = [kept = buff.shared_from_this()] { kept->checkComboKong(); };
    // A big boss gets the combo check after 0.2 seconds and nothing else: no lock, no flight and
    // no damage from landing.
    if (owner.getBBigBoss()) return void(thrower.after(0.2, combo));

    owner.setArmNodeLock(true);
    // Ground and tilt are read once, at the launch. Each frame is reckoned from them and not from
    // the frame before, so no error adds up and pose(0, 0) puts the body back at its old height
    // with no rotation. With `up` at 0.5 it is 125 above the ground.
    const auto pose = [&body, ground = body.pos.y, tilt = owner.armature->scaleX > 0 ? 30 : -30](double up,
                                                                                                 double turned) {
        body.pos.y = ground + height * float(up);
        body.rotation = float(tilt * turned);
    };
    const auto land = [kept = buff.shared_from_this()] {
        kept->owner.setArmNodeLock(false);
        // The defence is read at the landing, so changes during the flight count: 400 at that
        // moment makes 300 damage.
        harm(*kept, stats(*kept).getRealDefence() * 0.75);
    };
    // The flight takes one second: 0.4 up, 0.4 hanging, 0.2 down. On the way up the body turns
    // twice as fast as it climbs, held at 1 by the min: when `way` is 0.25 it is 62.5 high and
    // tilted by 15 of its 30. removeSelf has to come last, since it takes away the node that runs
    // the sequence, and with it the tag that keeps a second toss out.
    thrower.run(seq(call(combo), tween(0.4, [pose](double way) { pose(way, std::min(way * 2, 1.)); }), delay(0.4),
                    tween(0.2, [pose](double way) { pose(1 - way, 1 - way); }), call(land), removeSelf()));
}

// The maximum that was taken at the start of the fight doesn't move.
void swell(BaseBuff& buff) {
    // Reckoned once, so later changes of attack don't move it: an attack of 500 and a value of 0.4
    // make 200 points. They are lent to the health first and healed second, so that the healing
    // has room even when the holder was at full health.
    const double points = stats(buff).getRealAttack() * buff.getRealValue();
    buff.lend(&FightFactor::addHpI, points);
    buff.owner.recoverHp(points);
}

// Ticks 1, 3 and 5 heal and ticks 2 and 4 pass, so the healing comes half as often as the ticks.
// The amount follows the attack of the moment: 500 at a value of 0.2 heals 100.
void mendOnOddTicks(BaseBuff& buff) {
    if (buff.ticks() % 2) buff.owner.recoverHp(stats(buff).getRealAttack() * buff.getRealValue());
}

enum class Holder { excluded, counts };
// The loop doesn't stop at a match, so the last ally with that card becomes the partner; without a
// match `buffPartner` stays as it was. Hero9_b lets the holder count, so a "9_card" that carries
// it can be its own partner. The other two callers pass over the holder.
void takePartner(BaseBuff& buff, std::string_view card, Holder holder) {
    for (BaseSoldier* ally : the<FightDirector>().getAlliesArr(buff.owner))
        if (ally->initId == card && (ally != &buff.owner || holder == Holder::counts)) buff.buffPartner = ally;
}

// The limit is read once, when the buff starts: a leader with 2000 health gives 300, and later
// changes to the leader don't alter it. A side without a leader passes 0.
void shieldByLeader(BaseBuff& buff) {
    const BaseSoldier* leader = the<FightDirector>().getGroupLeader(buff.owner);
    buff.owner.getBuffCheck().setMaxHarm(leader ? leader->getFightFactor().getRealHp() * 0.15 : 0);
}

// BrightShield calls this at its start, Hero34_a only when its time runs out, so one that is
// removed early cleanses nothing. Both have ids above 1000 and aren't bad themselves.
void cleanse(BaseBuff& buff) {
    buff.owner.buffList.removeBadBuff();
}

void stagger(BaseBuff& buff) {
    // Numbers 1 to 34 interrupt, so each tick has a chance of 34 in 100.
    if (the<FightDirector>().random(1, 100) < 35) buff.owner.interrupt();
}

// Pays each attacker back a share of what it dealt while the buff ran: a total of 1000 at a value
// of 0.3 returns 300, with the holder as the source. The record is emptied before the first blow,
// so that hits which these blows provoke can't change the list under the loop. An attacker may
// have gone since its hit, hence the check.
void strikeBack(BaseBuff& buff) {
    for (const auto& [atker, total] : std::exchange(buff.hurtBy, {}))
        if (HFunc::isSoldierValid(atker.get())) atker->underBuffAtk(total * buff.getRealValue(), &buff.owner);
}

// The fields of a row must keep the order in which BuffRow declares them, as the language demands
// of designated initialisers. What `start` changes by hand needs an `end` that undoes it: Taunt
// clears the target it forced, and RecoverDown gives back what it took. With a value of 0.3 that
// is -0.3 and later +0.3, which cancel only if the value is the same at both moments.
std::vector<BuffRow> badBuffs() {
    return {
        {.id = Dizzy, .name = "Dizzy", .anchor = head, .interrupts = true},
        {.id = Curse, .name = "Curse", .anchor = body, .dot = true, .adds = {by(hurt, 0.1)}, .tick = curseTick},
        {.id = Poison,
         .name = "Poison",
         .anchor = body,
         .dot = true,
         .tick = [](BaseBuff& buff) { harm(buff, stats(buff).getRealMDefence() * 0.6); }},
        {.id = BleedOut,
         .name = "BleedOut",
         .anchor = body,
         .dot = true,
         .adds = {by(physicalHurt, 0.15)},
         .tick = [](BaseBuff& buff) { harmOpenly(buff, stats(buff).getRealDefence() * 1.2); }},
        {.id = Frozen, .name = "Frozen", .anchor = feet, .interrupts = true},
        {.id = Cold,
         .name = "Cold",
         .adds = {by(attackSpeed, -0.2), by(moveSpeed, -0.2)},
         .start = [](BaseBuff& buff) { buff.owner.tint = chilled; },
         .end = [](BaseBuff& buff) { buff.owner.setMyColor(); }},
        {.id = TwoDefendDown,
         .name = "TwoDefendDown",
         .anchor = badge,
         .fanfare = Fanfare::down,
         .adds = {down(magicDefence), down(defence)}},
        {.id = AttackDown, .name = "AttackDown", .anchor = badge, .fanfare = Fanfare::down, .adds = {down(attack)}},
        {.id = Mabi,
         .name = "Mabi",
         .anchor = badge,
         .fanfare = Fanfare::down,
         .interrupts = true,
         .adds = {by(aim, -0.25), by(dodge, -0.25)},
         .start = paralyse,
         .tick = liftHitFloor,
         .end = endParalysis},
        {.id = Burn, .name = "Burn", .anchor = badge, .dot = true, .adds = {by(attack, -0.25)}, .tick = burnTick},
        {.id = Taunt,
         .name = "Taunt",
         .anchor = badge,
         .interrupts = true,
         .start = [](BaseBuff& buff) { buff.owner.baseAi.setForceTarget(buff.getAtker()); },
         .end = [](BaseBuff& buff) { buff.owner.baseAi.setForceTarget(nullptr); }},
        {.id = StirUp, .name = "StirUp", .interrupts = true, .start = toss},
        {.id = Thunder,
         .name = "Thunder",
         .anchor = body,
         .interrupts = true,
         .dot = true,
         .adds = {by(attack, -0.35)},
         .tick = [](BaseBuff& buff) { harmOpenly(buff, stats(buff).getRealMDefence() * 1.2); }},
        {.id = Silence, .name = "Silence", .anchor = badge, .interrupts = true},
        {.id = Menace, .name = "Menace", .anchor = badge, .adds = {by(attack, -0.4)}},
        {.id = Fear, .name = "Fear", .anchor = badge, .interrupts = true, .adds = {by(aim, -0.5)}},
        {.id = Weak,
         .name = "Weak",
         .anchor = body,
         .tick = [](BaseBuff& buff) { harm(buff, stats(buff).getRealDefence() * 0.6); }},
        {.id = Ignite, .name = "Ignite", .anchor = body},
        {.id = RecoverDown,
         .name = "RecoverDown",
         .anchor = body,
         .start = [](BaseBuff& buff) { buff.owner.addFRecoverRate(-buff.getRealValue()); },
         .end = [](BaseBuff& buff) { buff.owner.addFRecoverRate(buff.getRealValue()); }},
        {.id = HitRightDown,
         .name = "HitRightDown",
         .anchor = badge,
         .adds = {down(aim)},
         .start = liftHitFloor,
         .tick = liftHitFloor,
         .end = restoreHitFloor},
        {.id = Petrifaction, .name = "Petrifaction", .start = petrify, .end = thaw},
        {.id = Inflammable, .name = "Inflammable", .anchor = badge, .adds = {down(magicDefence)}},
        {.id = DefendDown, .name = "DefendDown", .anchor = badge, .fanfare = Fanfare::down, .adds = {down(defence)}},
        {.id = MDefendDown,
         .name = "MDefendDown",
         .anchor = badge,
         .fanfare = Fanfare::down,
         .adds = {down(magicDefence)}},
        {.id = Drowning, .name = "Drowning", .anchor = feet, .adds = {by(attack, 0.5), by(magicHurt, 0.5)}},
        {.id = Flooding, .name = "Flooding", .anchor = body, .adds = {by(defence, -0.3)}, .tick = stagger},
        {.id = MaHitRightDown, .name = "MaHitRightDown", .anchor = head, .adds = {down(magicAim)}},
    };
}

// The hurt factors count damage suffered, so down(physicalHurt) protects its holder. Inspire takes
// its speeds from the base value and its attack from the full value: with 0.2 and 0.3, both speeds
// gain 0.2 and the attack 0.3. Rows with nothing but a name and a place, such as Invincible, act
// through code that asks whether the unit has the buff.
std::vector<BuffRow> goodBuffs() {
    return {
        {.id = Inspire,
         .name = "Inspire",
         .anchor = badge,
         .fanfare = Fanfare::up,
         .adds = {{.factor = attackSpeed, .perBase = 1}, {.factor = moveSpeed, .perBase = 1}, up(attack)}},
        {.id = AtkUp, .name = "AtkUp", .anchor = badge, .fanfare = Fanfare::up, .adds = {up(attack)}},
        {.id = DefendUp, .name = "DefendUp", .anchor = badge, .fanfare = Fanfare::up, .adds = {up(defence)}},
        {.id = AtkCDSpeedUp,
         .name = "AtkCDSpeedUp",
         .anchor = badge,
         .fanfare = Fanfare::up,
         .adds = {up(attackSpeed), up(moveSpeed)}},
        {.id = Invincible, .name = "Invincible", .anchor = body},
        {.id = ShapeShift1, .name = "ShapeShift1", .anchor = badge, .adds = {by(critical, 0.1)}},
        {.id = ShapeShift2, .name = "ShapeShift2", .anchor = body, .start = shieldByLeader},
        {.id = HpUp, .name = "HpUp", .anchor = badge, .start = swell},
        {.id = Suck, .name = "Suck", .anchor = body},
        {.id = RecoverRepeat, .name = "RecoverRepeat", .anchor = body, .tick = mendOnOddTicks},
        {.id = Hero28_a,
         .name = "28_a",
         .anchor = feet,
         .lift = -20,
         .start = [](BaseBuff& buff) { takePartner(buff, "28_card", Holder::excluded); }},
        {.id = Hero28_b, .name = "28_b", .charges = true},
        {.id = Hero9_b, .name = "9_b", .start = [](BaseBuff& buff) { takePartner(buff, "9_card", Holder::counts); }},
        {.id = ResistDamage,
         .name = "ResistDamage",
         .anchor = body,
         .start = [](BaseBuff& buff) { takePartner(buff, "9_card", Holder::excluded); }},
        {.id = HitRightUp, .name = "HitRightUp", .anchor = badge, .adds = {up(aim)}},
        {.id = MDefendUp, .name = "MDefendUp", .anchor = badge, .fanfare = Fanfare::up, .adds = {up(magicDefence)}},
        {.id = TwoDefendUp,
         .name = "TwoDefendUp",
         .anchor = badge,
         .fanfare = Fanfare::up,
         .adds = {up(defence), up(magicDefence)}},
        {.id = Beheaded, .name = "Beheaded"},
        {.id = CriticalUp, .name = "CriticalUp", .anchor = badge, .adds = {up(critical)}},
        {.id = leader0_a, .name = "leader0_a", .anchor = body, .charges = true},
        {.id = leader1_a, .name = "leader1_a", .anchor = body, .charges = true},
        {.id = leader2_a,
         .name = "leader2_a",
         .anchor = body,
         .tick = [](BaseBuff& buff) { buff.owner.recoverHp(stats(buff).getRealHp() * 0.03); }},
        {.id = Hero34_a,
         .name = "34_a",
         .anchor = feet,
         .lift = -30,
         .start =
             [](BaseBuff& buff) {
                 // Fixed at the start from the holder's own stats: a magic defence of 300 at a
                 // value of 2 sets a limit of 600. ShapeShift2 sets the same limit from its
                 // leader.
                 buff.owner.getBuffCheck().setMaxHarm(stats(buff).getRealMDefence() * buff.getRealValue());
             },
         .expire = cleanse},
        {.id = Hero36_a, .name = "36_a", .anchor = feet, .adds = {down(physicalHurt)}},
        {.id = DianWei, .name = "DianWei", .anchor = head},
        {.id = BrightShield, .name = "BrightShield", .anchor = feet, .opens = true, .start = cleanse},
        {.id = XuChu, .name = "XuChu", .anchor = feet, .adds = {up(attack), by(defence, -0.5)}},
        {.id = leader3_a,
         .name = "leader3_a",
         .anchor = head,
         .opens = true,
         .fanfare = Fanfare::up,
         .adds = {by(attackSpeed, 0.4), by(moveSpeed, 0.4)}},
        {.id = PhHurtReduce, .name = "PhHurtReduce", .anchor = feet, .adds = {down(physicalHurt)}},
        {.id = MaHurtReduce, .name = "MaHurtReduce", .anchor = feet, .adds = {down(magicHurt)}},
        {.id = Hero45_c, .name = "45_c", .anchor = feet, .adds = {down(physicalHurt)}},
        {.id = Hero49_c, .name = "49_c", .anchor = feet, .end = strikeBack},
        {.id = Hero49_d, .name = "49_d", .anchor = feet, .end = strikeBack},
        {.id = PhHurtDown, .name = "PhHurtDown", .anchor = head, .adds = {down(physicalHurt)}},
        {.id = MaHurtDown, .name = "MaHurtDown", .anchor = head, .adds = {down(magicHurt)}},
        {.id = IgnoreDef, .name = "IgnoreDef", .anchor = head},
        {.id = Recover1,
         .name = "Recover1",
         .anchor = feet,
         .tick = [](BaseBuff& buff) { buff.owner.recoverHp(stats(buff).getRealHp() * buff.getRealValue()); }},
        {.id = ShapeShift4, .name = "ShapeShift4", .anchor = head, .adds = {by(physicalHurt, -2)}},
        {.id = ShapeShift5, .name = "ShapeShift5", .anchor = head, .adds = {by(magicHurt, -2)}},
    };
}

}  // namespace

// The table is built at the first call, the bad buffs before the good, and isn't changed
// afterwards. So the span, and the row pointers that getCfg hands out, stay valid as long as the
// program runs.
std::span<const BuffRow> CfgBuff::all() {
    static const std::vector<BuffRow> rows = [] {
        std::vector<BuffRow> both = badBuffs();
        std::ranges::move(goodBuffs(), std::back_inserter(both));
        return both;
    }();
    return rows;
}

// A linear search in which the first row with the id wins, so an id should have only one row.
// Numbers from the tables may fall into a gap: 28 lies between MaHitRightDown at 27 and Inspire at
// 1001 and gives null, which callers have to expect.
const BuffRow* CfgBuff::getCfg(BuffType id) {
    const std::span<const BuffRow> rows = all();
    const auto found = std::ranges::find(rows, id, &BuffRow::id);
    return found == rows.end() ? nullptr : &*found;
}

// Goes by the row's mark and not by its tick: Weak does harm on each tick, yet its row isn't
// marked and gives false. So does an unknown number.
bool CfgBuff::getBDOT(BuffType id) {
    return getCfg(id) && getCfg(id)->dot;
}

// The view points at a string literal, so it may be kept after the call.
std::string_view CfgBuff::getNameById(BuffType id) {
    return getCfg(id) ? getCfg(id)->name : "";
}
