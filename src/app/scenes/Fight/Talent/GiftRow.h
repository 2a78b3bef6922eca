#pragma once

#include <functional>
#include <vector>

#include "app/scenes/Fight/FightCommon/FightEnums.h"
#include "app/scenes/Fight/Skill/TypedId.h"

class BaseBuff;
class BaseSoldier;
struct GiftRow;
struct SkillRecord;

// One talent as one unit holds it, with what it remembers for that unit's life.
struct Gift {
    const GiftRow& row;
    BaseSoldier& owner;
    int count = 0;
    bool done = false;
};

// One talent of the catalogue: what it does at each moment of `BaseGift` that concerns it.
struct GiftRow {
    template <class Answer, class... A>
    using Hook = std::function<Answer(Gift&, A...)>;

    GiftId id;
    Hook<void> init, startFight, hpChange, recover, dead, killOne, dodge;
    Hook<bool> canRevive, doRevive, ignoreDefence, ignoreMDefence, immuneDemension;
    Hook<void, BaseSoldier&> attack, soldierDead, callSoldierDead;
    Hook<double, BaseSoldier&> attackAdd;
    Hook<double, BaseSoldier&, AtkType> hurtReduce;
    Hook<void, BaseSoldier&, double> norAtkHitHurt, critical;
    Hook<bool, BaseBuff&> immuneBuff;
    Hook<void, BaseBuff&> buffTrigger;
    Hook<void, BaseBuff&, double> buffHarm;
    Hook<void, const SkillRecord&, BaseSoldier*> bySkill;
};

namespace talents {

std::vector<GiftRow> catalogue();

}  // namespace talents
