#pragma once

#include <map>

#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "engine/base/Weak.h"

// Units that are kept for a later event.
class KeptUnits {
public:
    KeptUnits& operator=(const Soldiers&);
    Soldiers get() const;  // those that are still on the field, dead or alive

private:
    std::vector<Weak<BaseSoldier>> units_;
};

// What a unit's skills keep from one event to the next. Only the counts of events end with a cast.
struct SkillMemory {
    std::map<std::pair<SkillId, SkillEvent>, int> times;

    Weak<BaseSoldier> curChosenUnAtker;  // by a trigger, a combo or the skill itself
    Weak<BaseSoldier> curSkillTotem;
    KeptUnits chosenOppArr;
    std::optional<Cell> curVp;  // a cell that was marked, or just its row or column

    KeptUnits curChosenUnAtkerArr;       // by a temple god
    std::vector<Cell> bossSkRandomArr;   // that a boss has warned of
    std::optional<Cell> skillEffectPos;  // the middle of the block that he strikes

    // Of a strike that leaves its place.
    std::optional<Point> home;
    float facing = 1;  // the figure's scale then
    Weak<BaseSoldier> picked;

    // Of a skill that carries its targets off.
    std::map<const BaseSoldier*, int> time59;  // how many of its events have reached each
    std::vector<Cell> skPos59Arr;              // where they are yet to land, the next one last

    int triggerNum = 0;   // hits of a skill that makes its caster stronger
    int rec20_bTime = 0;  // heals that have raised this unit's magic defence
};
