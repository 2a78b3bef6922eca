#pragma once

#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/Cast.h"
#include "app/scenes/Fight/Skill/SkillRow.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

// The words that the catalogue's rows are written in. What they can't say, a function of a `Cast` can.
namespace skills {

// ---- Whom

Targets self();
Targets current();  // whom the effect plays on, or the bullet has reached
Targets given();    // whom a step has handed to the buff road
Targets chosen();   // by the trigger
Targets picked();   // by `pick`
Targets kept();     // by `keep`
Targets allies();
Targets opponents();
Targets effectiveOpponents();  // a big boss counts once
Targets rowAhead(int reach = SkillRangeFunc::wholeRow);
Targets bandAhead(int reach = 3);  // its row and those beside it
Targets cellAhead(int distance);
Targets cellsAhead(int count);  // its own and so many more, with obstacles
Targets ownRow();
Targets longCross();  // its cell, the four beside it, and one more to the left and right
Targets around();     // the 3 by 3 block
Targets frailest();   // the opponent with the lowest maximum of hit points
// Any other selector, with all its arguments: `area(&SkillRangeFunc::getNumOpp, 3)`.
template <class Selector, class... A>
Targets area(Selector selector, A... args) {
    return [=](Cast& cast) { return std::invoke(selector, cast.range, args...); };
}
Targets inTurn(std::vector<Targets>);  // the first at the first event, and so on
Targets acting(Step, Targets = {});    // runs the step before it answers

// ---- What

using Extra = std::function<double(Cast&, BaseSoldier&)>;  // a share on top, for that unit

Step hit(Targets, double extra = 0);
Step hit(Targets, Extra);
Step directHit(Targets, Extra);  // the same amount, but never a super skill's hit
Extra ifCarries(BuffType, double extra);
Step sureHit(Targets);
Step criticalHit(Targets);
Step drain(Targets, double share);  // hits, and heals the caster by that share of the harm
Step heal(Targets);                 // by the skill's value
Step lay(Targets, BuffParams);      // without a roll
Step layOwnBuff();                  // the buff road, at once
Step lift(Targets, BuffType);
Step crystal(enumCrystalType);
Step anyCrystal();

using UnitStep = std::function<void(Cast&, BaseSoldier&)>;
Step forEach(Targets, UnitStep);
Step later(double seconds, Step);    // unless the caster dies or the fight ends first
Step below(int n, int sides, Step);  // when a draw from 1 to `sides` is below n
Step withTalent(GiftId, Step);

inline constexpr double pushSpeed = 2000;
inline constexpr int groundZ = 10;  // under all units

// A summon with its caller's attack. Without a kind it is a tinted copy of the caller.
struct Levy {
    std::string kind;
    double defence = 1, hp = 1;  // shares of the caller's
    std::optional<double> seconds;
};
BaseSoldier& summon(BaseSoldier& caller, const Levy&);

Step effectOn(Targets);
Step screenEffect();
Step effectAhead(float distance = 290);
Step bulletAt(Targets);

Step pick(Targets);  // the first of them, or nobody
Step keep(Targets);

// The n-th event of a cast runs the n-th of these; its animation brings exactly so many.
Step phases(std::vector<Step>);
Step nothing();

// ---- Strikes that leave their place

Step remember();  // where it stands and faces
Step vanish();    // remembers, and hides
Step hide();
Step show();
Step moveOnto(Targets);
Step moveTo(Point);
Step moveToFullestRow();  // on its own edge, facing the opponents
Step appearAtFullestRow();
Step moveBack();
Step faceAsBefore();
Step toFront();
Step leaveFront();
Step jumpStrike(Targets victim, Step blow);  // five events: the jump is the second, the way back the fourth

// ---- When a `Kong` fires

KongTrigger atStart();
KongTrigger byTurns();                                     // every `CDStep`-th attack
KongTrigger watching(std::optional<double> hpShare = {});  // twice a second
KongTrigger watchingFor(std::vector<BuffType>);
KongTrigger whenHurt(std::optional<double> hpShare = {});
KongTrigger whenOpponentCarries(std::vector<BuffType>);
KongTrigger whenAllyGets(std::vector<BuffType>);
KongTrigger whenSummoned();

}  // namespace skills
