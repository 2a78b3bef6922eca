#pragma once

#include <functional>

#include "app/scenes/Fight/Skill/SkillRecord.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"

class Cast;

// What a skill does on one kind of event. Several in braces run one after the other.
class Step {
public:
    Step() = default;
    template <std::invocable<Cast&> F>
    requires(!std::same_as<F, Step>) Step(F action) : action_(std::move(action)) {}
    Step(std::initializer_list<Step>);

    void operator()(Cast& cast) const {
        if (action_) action_(cast);
    }
    explicit operator bool() const { return bool(action_); }

    int cycle = 0;  // when it counts its events: how many a cast must bring

private:
    std::function<void(Cast&)> action_;
};

// Whom a skill reaches at this moment. Made from a function that answers a list, or one unit or null.
class Targets {
public:
    Targets() = default;
    template <std::invocable<Cast&> F>
    requires(!std::same_as<F, Targets>) Targets(F find)
        : find_([find = std::move(find)](Cast& cast) { return listOf(find(cast)); }) {}

    Soldiers operator()(Cast& cast) const { return find_ ? find_(cast) : Soldiers(); }
    BaseSoldier* first(Cast&) const;
    explicit operator bool() const { return bool(find_); }

    int cycle = 0;  // as a step's

private:
    static Soldiers listOf(Soldiers units) { return units; }
    static Soldiers listOf(BaseSoldier* unit) { return unit ? Soldiers{unit} : Soldiers(); }

    std::function<Soldiers(Cast&)> find_;
};

// One skill of the catalogue: its built-in values, which the tables adjust, and its answer to each kind of event.
struct SkillRow {
    SkillId id;

    // What no table can give.
    std::optional<KongTrigger> kong;
    std::optional<SkillBuff> buff, effect;
    int skIdx = 0;  // 0: that of its slot
    bool bSprint = false;
    double speed = 800;

    // What holds where the tables say nothing.
    struct Values {
        double baseValue = 0, grow = 0;
        std::optional<AtkType> atkType;
        std::optional<double> buffRate;
        double odds = 0;
        int CDStep = 0;
        bool barrier = false;
        double segRate = 1;
    } values;

    Step start;  // at its release
    Step shot, attack, recover;
    Targets buffs;  // on whom any other event may lay its buff
    SkillBuff (*adjustBuff)(Cast&, SkillBuff) = nullptr;
};

using SkillRows = std::vector<SkillRow>;
