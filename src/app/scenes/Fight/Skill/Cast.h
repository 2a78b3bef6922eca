#pragma once

#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/SkillMemory.h"
#include "app/scenes/Fight/Skill/SpecialSkEffect.h"

class FightFactor;

// One event of one skill on its way through the skill's row, with all that a step can do. Whatever takes a unit does
// nothing for null.
class Cast {
public:
    Cast(BaseSoldier& caster, const SkillRecord&);

    BaseSoldier& owner;
    const SkillRecord& skill;
    BaseSkill& skills;
    SkillRangeFunc& range;
    SkillMemory& memory;
    FightFactor& stats;

    SkillEvent event = SkillEvent::start;
    BaseSoldier* target = nullptr;  // the current target: whom an effect plays on, or a bullet has reached
    BaseSoldier* given = nullptr;   // whom a step has handed to the buff road, or a stray bullet has brushed
    Soldiers passed;                // whom a temple god's effect passes over
    bool fromEffect = false;

    // Runs the row's step for that event.
    void run(SkillEvent);
    // Which event of its kind this is in the cast: 1 to `cycle`, then 1 again.
    int getTimes(int cycle);

    double attack() const;  // the caster's, right now
    double value() const { return attack() * skill.valueRate; }
    bool has(GiftId talent) const;
    static int64_t draw(int64_t low, int64_t high);  // both included

    // Harm. Each answers what it dealt.
    double hit(BaseSoldier*, double extra = 0);  // value x segment rate x (1 + extra)
    double hit(const Soldiers&, double extra = 0);
    // So much attack, and never as a super skill's hit; without a rate, at the skill's.
    double directHit(BaseSoldier*, double amount, std::optional<double> segRate = {});
    double strike(BaseSoldier*, double amount, double segRate, std::string_view skId);
    void showHit(BaseSoldier&);  // the skill's mark, for harm that goes another way

    // The skill's own buff, by its chance, on whom the row names.
    void triggerBuff(BaseSoldier* givenUnit = nullptr);
    void lay(BaseSoldier*, BuffParams);  // without a roll, in the caster's name
    void addCrystal(enumCrystalType);

    // What carries the skill's later events.
    enum class Strikes { byItsRow, itsCell };
    void effectOn(BaseSoldier*, Callback<> onEnd = {});
    Node& effectAt(Point, Strikes = Strikes::byItsRow);
    void bulletAt(BaseSoldier*, std::optional<Point> from = {});  // turns to face it
    void bulletAhead();
    Point pointAhead(float distance) const;
    int farColumn(int nearerBy = 0) const;  // the last in its facing

    // The caster's place. A cast that is cut short shows it again and frees its drawing order, but leaves it there.
    void remember();  // its place and facing
    void moveTo(Point);
    void moveBack();
    void faceAsBefore();
    void hide();
    void show();
    void toFront();
    void leaveFront();
    void breakOnHit();  // until the cast ends, the next hit on the caster interrupts it

    // Plays an animation of the caster's effect figure that is only for the eye, if it has one.
    void showArt(std::string_view animation, Node& parent, Point at);

private:
    bool checkCanAddBuff(BaseSoldier&) const;
    void fire(BaseSoldier*, Point from);
};
