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
};
