/*
 * Defines the skills of heroes 31 to 40 as rows of data, which heroes31to40() returns; the helpers
 * above it supply the steps and target rules that the rows are made of. A target rule is a
 * function of the Cast, so units are looked up when an event runs and not when the table is built.
 * The steps of one cast hand their findings on through the chosen opponent in cast.skills and
 * through cast.memory. A step that aims, marks or flings must therefore run before the attack or
 * buffs that read its result. Talents are asked for by skill id during the cast, which lets one
 * skill strengthen another.
 */
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Skill/SkSoldierShift.h"
#include "app/scenes/Fight/Skill/Vocabulary.h"
#include "app/scenes/Fight/Soldier/CallSoldier.h"

namespace skills {

namespace {

using enum BuffType;
using Range = SkillRangeFunc;

// The cooldown time counts upwards: campaign() takes an ally at 15 or more as ready, and readies
// the others by setting them to this value.
constexpr double readyCooldown = 15;  // of a hero's head
constexpr std::string_view totemKind = "Totem01";

// The factor of 100 goes on top of the skill's own value, and the blow is a direct hit instead of
// the usual cast.hit.
void annihilate(Cast& cast, BaseSoldier& unit) {
    cast.directHit(&unit, cast.value() * 100);
}

// Hidden last, since a death shows its unit.
void leaveTheStory(Cast& cast) {
    the<FightDirector>().getFightLayer()->initLang();
    cast.owner.kill();
    cast.owner.visible = false;
}

// Looks the chosen opponent up again at the moment of asking. Without one the result is empty, so
// neither the attack nor the buffs of shower() touch anybody.
Soldiers blockAtChosen(Cast& cast) {
    const BaseSoldier* nearest = chosen().first(cast);
    return nearest ? cast.range.get23OppArrBySoldier(*nearest) : Soldiers();
}

// Over the column of the nearest opponent in its row, and the one behind.
SkillRow shower(SkillId id, SkillBuff buff) {
    const Step aim = [](Cast& cast) {
        // The result is recorded even when it is null, before the early return, so that the attack
        // doesn't fall on an opponent left over from an earlier choice.
        BaseSoldier* nearest = cast.range.getLineNearestSoldier();
        cast.skills.setCurChosenUnAtker(nearest);
        if (!nearest) return;
        // Puts the effect 60 beyond the target as seen from the caster. With the target at x =
        // 500, a caster at 200 gives 560 and a caster at 700 gives 440. The height is the middle
        // of the screen, since the effect covers a column and not one cell.
        const float beyond = cast.owner.pos.x <= nearest->pos.x ? 60 : -60;
        cast.effectAt({nearest->pos.x + beyond, designSize.height / 2});
    };
    return {.id = id, .buff = buff, .shot = aim, .attack = hit(blockAtChosen), .buffs = blockAtChosen};
}

// Runs while the caster is hidden by the event before it, so the turn and the move to the edge
// aren't seen; show() has to stay last.
void appearAtOwnEdge(Cast& cast) {
    cast.range.faceOpponents();
    cast.moveTo(cast.range.getCurLineSidePos());
    cast.show();
}

// Into the three farthest cells of the caster's row.
SkillRow fling(SkillId id, int count) {
    // Units are dealt out over three columns by i % 3. With a count of 6, units 0 and 3 both land
    // in farColumn(0), 1 and 4 in farColumn(1), and 2 and 5 in farColumn(2). If the caster has no
    // cell there is no row to aim for, so nobody is moved, but the hit still lands on them all.
    const Step toFarEnd = [count](Cast& cast) {
        const Soldiers flung = cast.range.getNumOpp(count);
        const std::optional<Cell> own = cast.range.ownCell();
        for (size_t i = 0; own && i < flung.size(); ++i)
            flung[i]->forceMoveBySkill(FightData::getRealPos({cast.farColumn(int(i % 3)), own->y}), pushSpeed);
        // The list was taken before the push and is used for the hit and then stored. Asking the
        // range again here could give other units, because the positions have changed, and the
        // buffs are meant for the ones that were flung.
        cast.hit(flung);
        cast.memory.chosenOppArr = flung;
    };
    // Sits in the last event beside moveBack(), so it gets its chance once per completed cast and
    // not once per unit flung.
    const Step luckyFind = withTalent("32_c", below(5, 1000, anyCrystal()));
    return {.id = id,
            .buff = {{Poison, 6}},
            .attack = phases({vanish(), appearAtOwnEdge, toFarEnd, nothing(), {moveBack(), luckyFind}}),
            .buffs = kept()};
}

// Stores the cell under the effect, not that of a unit. The attack later strikes around this
// place, whoever stands there by then.
void markAhead(Cast& cast) {
    Node& effect = cast.effectAt(cast.pointAhead(290));
    effect.z = groundZ;
    cast.memory.curVp = FightData::getFTPos(effect.pos);
}

// Heals the caster by a share of what the hit returns: a total of 1000 gives back 300, or 600 with
// the talent. It relies on markAhead() having set the cell in the same cast.
void drainAroundMark(Cast& cast) {
    cast.owner.recoverHp(cast.hit(cast.range.getNear3p3Arr(cast.memory.curVp)) * (cast.has("34_c") ? 0.6 : 0.3));
}

// Each of the most wounded allies gets that share of the harm; with the talent, every ally does.
UnitStep plunder(int allies, double share) {
    // The spoils are not divided among the healed. With a share of 0.25 and 1000 harm, each ally
    // chosen gets 250. The step runs once for each unit struck, so the most wounded are sought
    // afresh after each blow, when earlier healing may have changed the order.
    return [=](Cast& cast, BaseSoldier& unit) {
        const double spoils = cast.hit(&unit) * share;
        const int healed = cast.has("34_d") ? int(cast.range.getAllSelfLiveArr().size()) : allies;
        for (BaseSoldier* ally : cast.range.getMinHpNumAllies(healed)) ally->recoverHp(spoils);
    };
}

// It strikes so many opponents, and ends the cooldown of so many other allies.
SkillRow campaign(SkillId id, int opponents, int allies) {
    // Leaves out the caster and the allies whose cooldown is already over, so that no draw is
    // wasted on them. When fewer are waiting than the row allows, the loop ends early with the
    // list empty.
    const Step ready = [allies](Cast& cast) {
        Soldiers waiting = cast.range.getAllSelfLiveArr();
        std::erase_if(waiting, [&](BaseSoldier* ally) {
            return ally == &cast.owner || ally->getCurMieCDTime() >= readyCooldown;
        });
        for (int i = 0; i < allies && !waiting.empty(); ++i) {
            // Both bounds of the draw can come up, hence the size less one. With three waiting it
            // gives 0, 1 or 2, each a valid offset, and the loop condition keeps an empty list
            // from getting here.
            const auto drawn = waiting.begin() + Cast::draw(0, std::ssize(waiting) - 1);
            (*drawn)->setCurMieCDTime(readyCooldown);
            // Taking the drawn ally off the list keeps it from being drawn twice.
            waiting.erase(drawn);
        }
    };
    return {.id = id, .shot = {effectOn(area(&Range::getNumOpp, opponents)), ready}, .attack = [](Cast& cast) {
                cast.hit(cast.target, cast.has("35_d") ? 0.1 : 0);
            }};
}

// For a super skill whose own animation gives way to another, and so never completes.
void endsWithTheCast(Cast& cast) {
    // Captures the owner's skills and not the Cast, as the callback runs when the cast is ending.
    cast.skills.atCastEnd([&own = cast.skills] { own.resetMieSkillRunning(); });
}

// Its first event starts a loop, of whose events every other one sends a wave.
Step channel(int waves) {
    // With 6 waves this makes 13 events: the start, then six pairs of a wave and an empty event.
    // Waves fall on the even events, 2 to 12, and the 13th is overwritten below. The animation's
    // loop must supply events at that pace, so a change here has to match it.
    std::vector<Step> events{[](Cast& cast) {
        cast.owner.playArmatureAnim("skill" + std::to_string(cast.skill.skIdx) + "1");
        cast.breakOnHit();
        endsWithTheCast(cast);
    }};
    for (int wave = 0; wave < waves; ++wave) events.insert(events.end(), {effectOn(opponents()), nothing()});
    // Replaces the empty half of the last pair, so the count of events stays the same and the
    // caster goes back to waiting once the last wave is out. It needs at least one wave, or it
    // would overwrite the start.
    events.back() = [](Cast& cast) { cast.owner.waitForAttack(); };
    return phases(events);
}

// Plays the shift and then asks which state the owner is in. When he isn't in the form afterwards
// the step stops there, and no bonus, timer or effect is set up.
Step toggleForm(double defence) {
    return [defence](Cast& cast) {
        constexpr double desperate = 0.3;  // below this share of hit points the form doesn't run out
        BaseSoldier& owner = cast.owner;
        endsWithTheCast(cast);
        owner.getSkSoldierShift().playShift(cast.skill.skIdx);
        if (!owner.getBShift()) return;
        // Attack and defence are captured by value, so the amounts taken back at the end equal
        // those that were lent, even if the skill's value has changed meanwhile.
        const auto lend = [&stats = cast.stats, attack = cast.skill.valueRate, defence](double sign) {
            stats.addAtk(sign * attack);
            stats.addDefence(sign * defence);
        };
        lend(1);
        // The length is settled at the cast, 300 with the talent and under 30 percent of hit
        // points, otherwise 15. Hit points are looked at again when the time is up: at 0.3 or
        // above he changes back, below that he stays in the form.
        Handle timer = owner.after(cast.has("37_c") && owner.getHpPer() < desperate ? 300 : 15, [&owner] {
            if (owner.getHpPer() >= desperate) owner.shape.shapeBack({});
        });
        // Hangs the return of the bonus on the end of the form and not on the timer, so it also
        // covers a form that ends sooner. Stopping the timer then keeps it from cutting short a
        // later form.
        owner.getSkSoldierShift().atFormEnd([lend, timer]() mutable {
            lend(-1);
            timer.stop();
        });
        cast.effectOn(cast.range.getMinDefendSoldier());
    };
}

// The effect's one great blow, or one of the form's own attacks.
Step strikeInForm(double greatBlow, Step afterAttack = {}) {
    // With an attack of 1000 and a great blow of 9.98, the effect strikes for 9980 at rate 1, and
    // an attack made in the form for 500 at rate 0.5. The extra step follows only the latter; 37_d
    // uses it to lay its buff, which the form's own attacks would otherwise lack.
    return [=](Cast& cast) {
        const double rate = cast.fromEffect ? 1 : 0.5;
        cast.strike(cast.target, cast.attack() * (cast.fromEffect ? greatBlow : rate), rate, cast.skill.skId.view());
        if (!cast.fromEffect) afterAttack(cast);
    };
}

// One rule serves both the attack and the buffs, so that a change of reach can't make them differ.
SkillRow cleaver(SkillId id) {
    const Targets reached = bandAhead(2);
    return {.id = id, .buff = {{StirUp, 2}}, .shot = effectAhead(200), .attack = hit(reached), .buffs = reached};
}

// No third while two stand.
void raiseTotem(Cast& cast) {
    // Counts the standing totems anew at each call instead of keeping a tally, and ignores the
    // flag it is given. Two or more lock the skill, fewer unlock it. The caller is held weakly
    // because a totem's callback may come after he is gone.
    const auto count = [caller = ::Weak<BaseSoldier>(cast.owner)](bool) {
        const auto stands = [](BaseSoldier* unit) { return unit->id == totemKind && !unit->getBDead(); };
        if (caller)
            caller->getBaseSkill().setShaSkOddsLock(std::ranges::count_if(caller->getCallSoldiers(), stands) >= 2);
    };
    Totem::showSoldier({.cardInfo = cast.stats.getModuleData(),
                        .caller = cast.owner,
                        .cid = std::string(totemKind),
                        .atkF = 1,
                        .hpF = cast.skill.valueRate,
                        .delayTime = 20,
                        .wid = "1111"},
                       cast.skill.skIdx, count);
}

// The harm comes from the caster's magic defence: with 800 of it, each unit around the totem takes
// 200. The totem is looked up at each event, and one that is gone or has no cell harms nobody.
void harmAroundTotem(Cast& cast) {
    const BaseSoldier* totem = cast.memory.curSkillTotem.get();
    if (!totem || !totem->cell()) return;
    for (BaseSoldier* unit : cast.range.getNear3p3Arr(totem->cell())) {
        cast.showHit(*unit);
        unit->underBuffAtk(0.25 * cast.stats.getRealMDefence(), &cast.owner);
    }
}

// So many allies at random, or none when there are fewer.
Step cleanse(int count) {
    // The living are counted first: cleanse(2) with one ally left does nothing at all, rather than
    // cleansing that one.
    return [count](Cast& cast) {
        if (std::ssize(cast.range.getAllSelfLiveArr()) < count) return;
        for (BaseSoldier* ally : cast.range.getRandomNumAllies(count)) ally->realBody().buffList.removeBadBuff();
    };
}

// The trigger of 40_a is about an ally, so an opponent has to be chosen here before the effect and
// the hit ask for chosen(). With no opponent left, null is recorded.
void chooseAnyOpponent(Cast& cast) {
    cast.skills.setCurChosenUnAtker(area(&Range::getRandomNumSoldier, 1).first(cast));
}

// Guards differ by skill in their hit points alone, 0.08 or 0.18, and stay for 6 seconds. 40_c
// calls one at once and, with the talent 40_d, a second half a second later.
Step callGuard(double hp) {
    return [hp](Cast& cast) { summon(cast.owner, {.kind = "m76", .defence = 0.7, .hp = hp, .seconds = 6}); };
}

}  // namespace

// The steps named first are copied into several rows. They hold rules and no units, so sharing
// them ties no two casts together.
SkillRows heroes31to40() {
    const Step onChosen = effectOn(chosen());
    const Step onThree = effectOn(area(&Range::getNumOpp, 3)),
               onBestWarded = effectOn(area(&Range::getMaxMDefendSoldier));
    const Targets beside = area(&Range::getNear1RectOppArr, std::nullopt);
    return {
        // Zhang Tian Ao, whom the first battle's script tells when to cast.
        {.id = "31_a",
         .kong = byTurns(),
         .values = {.baseValue = 1.2, .atkType = AtkType::Magic},
         .shot = leaveTheStory,
         .attack = forEach(opponents(), annihilate)},

        // Hua Tuo
        {.id = "32_a",
         .kong = whenOpponentCarries({Poison, Mabi}),
         .buff = {{Weak, 5}},
         .shot = onChosen,
         .attack = hit(chosen()),
         .buffs = current()},
        shower("32_b", {Mabi, 4}),
        fling("32_c", 3),
        fling("32_d", 6),

        // Pang Tong
        {.id = "33_a", .kong = whenAllyGets({Dizzy, Silence, Fear}), .shot = onChosen, .attack = hit(current())},
        {.id = "33_b", .shot = onThree, .attack = hit(current())},
        {.id = "33_c", .buff = {{CriticalUp, 8}}, .shot = onThree, .attack = hit(current()), .buffs = allies()},
        {.id = "33_d",
         .buff = {{CriticalUp, 8}},
         .shot = effectOn(opponents()),
         .attack = hit(current()),
         .buffs = allies()},

        // Wei Yan
        {.id = "34_a", .kong = watching(), .buff = {{Hero34_a, 8}}, .buffs = chosen()},
        {.id = "34_b", .shot = markAhead, .attack = drainAroundMark},
        {.id = "34_c", .attack = jumpStrike(frailest(), forEach(picked(), plunder(1, 0.25)))},
        {.id = "34_d",
         .shot = effectOn(area(&Range::getMinHpNumOpp, 2)),
         .attack = forEach(current(), plunder(2, 0.4))},

        // Jiang Wei
        {.id = "35_a",
         .kong = whenOpponentCarries({DefendDown, TwoDefendDown}),
         .buff = {{Curse, 4}},
         .shot = onChosen,
         .attack = hit(current()),
         .buffs = chosen()},
        {.id = "35_b", .buff = {{DefendDown, 6}}, .attack = hit(rowAhead(5)), .buffs = rowAhead(3)},
        campaign("35_c", 2, 1),
        campaign("35_d", 4, 2),

        // Huang Yueying
        {.id = "36_a",
         .kong = byTurns(),
         .buff = {{Hero36_a, 8}},
         .buffs = [](Cast& cast) { return cast.range.getRandomNumAllies(cast.has("36_c") ? 2 : 1); }},
        {.id = "36_b", .buff = {{Weak, 4}}, .attack = hit(rowAhead(4)), .buffs = rowAhead(2)},
        {.id = "36_c", .shot = channel(6), .attack = hit(current())},
        {.id = "36_d", .buff = {{Cold, 3}}, .shot = channel(8), .attack = hit(current()), .buffs = current()},

        // Xiahou Yuan
        {.id = "37_a", .kong = whenOpponentCarries({Cold, Frozen}), .shot = onChosen, .attack = hit(current())},
        shower("37_b", {Cold, 4}),
        {.id = "37_c", .shot = toggleForm(0.15), .attack = strikeInForm(9.98)},
        {.id = "37_d",
         .buff = {{BleedOut, 3}},
         .shot = toggleForm(0.3),
         .attack = strikeInForm(10.08, layOwnBuff()),
         .buffs = current()},

        // Xu Huang
        {.id = "38_a", .kong = watching(), .buff = {{Silence, 4}}, .attack = hit(beside), .buffs = beside},
        {.id = "38_b", .buff = {{DefendDown, 6}}, .attack = hit(longCross()), .buffs = longCross()},
        cleaver("38_c"),
        cleaver("38_d"),

        // Zhang He
        {.id = "39_a", .kong = watching(), .buff = {{BrightShield, 8}}, .buffs = chosen()},
        {.id = "39_b", .shot = raiseTotem, .attack = harmAroundTotem},
        {.id = "39_c", .shot = {screenEffect(), cleanse(1)}, .attack = hit(effectiveOpponents())},
        {.id = "39_d", .shot = {screenEffect(), cleanse(2)}, .attack = hit(effectiveOpponents())},

        // Cao Ren
        {.id = "40_a",
         .kong = whenAllyGets({Curse, Poison, BleedOut, Burn}),
         .shot = {chooseAnyOpponent, onChosen},
         .attack = hit(chosen())},
        {.id = "40_b", .buff = {{Dizzy, 2}}, .shot = onBestWarded, .attack = hit(current()), .buffs = current()},
        {.id = "40_c",
         .shot = {onBestWarded, callGuard(0.08), later(0.5, withTalent("40_d", callGuard(0.08)))},
         .attack = hit(current())},
        {.id = "40_d",
         .buff = {{Taunt, 5}},
         .shot = {onBestWarded, callGuard(0.18)},
         .attack = hit(current()),
         .buffs = current()},
    };
}

}  // namespace skills
