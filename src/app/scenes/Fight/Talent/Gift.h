#pragma once

#include <functional>
#include <variant>

#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "app/scenes/Fight/Talent/BaseGift.h"
#include "engine/base/Weak.h"

// The moments at which a talent may run, each with what it is told and what it answers.
namespace GiftType {

template <class Tag, class Answer = void, class... Told>
struct Hook {
    std::function<Answer(Gift&, Told...)> run;
};

using Init = Hook<struct InitTag>;
using StartFight = Hook<struct StartFightTag>;
using HurtReduce = Hook<struct HurtReduceTag, double, BaseSoldier&, AtkType>;  // of the attacker
using AttackAdd = Hook<struct AttackAddTag, double, BaseSoldier&>;             // of the target
using ImmuneBuff = Hook<struct ImmuneBuffTag, bool, BaseBuff&>;
using BuffHarm = Hook<struct BuffHarmTag, void, BaseBuff&, double>;
using Dead = Hook<struct DeadTag>;  // for good
using ImmuneDemension = Hook<struct ImmuneDemensionTag, bool>;
using HpChange = Hook<struct HpChangeTag>;
using NorAtkHitHurt = Hook<struct NorAtkHitHurtTag, void, double, BaseSoldier&>;  // any direct hit that it deals
using Recover = Hook<struct RecoverTag>;
using Attack = Hook<struct AttackTag, void, BaseSoldier&>;
using Critical = Hook<struct CriticalTag, void, BaseSoldier&, double>;
using KillOne = Hook<struct KillOneTag>;
using IgnoreDefence = Hook<struct IgnoreDefenceTag, bool>;
using IgnoreMDefence = Hook<struct IgnoreMDefenceTag, bool>;
using Void = Hook<struct VoidTag>;  // it has dodged
using SoldierDead = Hook<struct SoldierDeadTag, void, BaseSoldier&>;
using BuffTrigger = Hook<struct BuffTriggerTag, void, BaseBuff&>;
using CallSoldierDead = Hook<struct CallSoldierDeadTag, void, BaseSoldier&>;
using BySkill = Hook<struct BySkillTag, void, const SkillRecord&, BaseSoldier*>;  // and its target, if any

// Once in a battle, when one draw from 1 to 1000 is below `drawBelow`.
struct Revive {
    int drawBelow;
    double hpRate;
};

// Without a hook: only skills and buffs ask whether it is held.
using Any = std::variant<std::monostate, Init, StartFight, HurtReduce, AttackAdd, ImmuneBuff, BuffHarm, Dead, Revive,
                         ImmuneDemension, HpChange, NorAtkHitHurt, Recover, Attack, Critical, KillOne, IgnoreDefence,
                         IgnoreMDefence, Void, SoldierDead, BuffTrigger, CallSoldierDead, BySkill>;

}  // namespace GiftType

// One talent of the catalogue, under each of the ids that share it.
struct GiftRow {
    std::vector<GiftId> ids;
    GiftType::Any hook;
    // Runs at its holder's init whatever its hook, also in an ally who was handed it before his own.
    std::function<void(Gift&)> checkInit;
};

// A talent as one unit holds it, with what it remembers for that unit's life.
struct Gift {
    GiftId id;
    const GiftRow& row;
    BaseSoldier& owner;

    int count = 0;
    bool flag = false;
    std::optional<bool> revives;         // once it is drawn
    std::vector<Weak<BaseSoldier>> met;  // units that it has dealt with
};

namespace CfgGift {

const GiftRow* getGiftById(GiftId);
std::vector<GiftId> allIds();

}  // namespace CfgGift
