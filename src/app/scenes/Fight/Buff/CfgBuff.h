#pragma once

#include <string_view>

class BaseSoldier;

// Below 1000 the bad ones. Tables name buffs by these numbers.
enum class BuffType {
    Dizzy = 1,
    Curse,
    Poison,
    BleedOut,
    Frozen,
    Cold,
    TwoDefendDown,
    AttackDown,
    Mabi,
    Burn,
    Taunt,
    StirUp,
    Thunder,
    Silence,
    Menace,
    Fear,
    Weak,
    Ignite,
    RecoverDown,
    HitRightDown,
    Petrifaction,
    Inflammable,
    DefendDown,
    MDefendDown,
    Drowning,
    Flooding,
    MaHitRightDown,

    Inspire = 1001,
    AtkUp,
    DefendUp,
    AtkCDSpeedUp,
    Invincible,
    ShapeShift1,
    ShapeShift2,
    HpUp,
    Suck,
    RecoverRepeat,
    Hero28_a,
    Hero28_b,
    Hero9_b,
    ResistDamage,
    HitRightUp,
    MDefendUp,
    TwoDefendUp,
    Beheaded,
    CriticalUp,
    leader0_a,
    leader1_a,
    leader2_a,
    Hero34_a,
    Hero36_a,
    DianWei,
    BrightShield,
    XuChu,
    leader3_a,
    PhHurtReduce,
    MaHurtReduce,
    Hero45_c,
    Hero49_c,
    Hero49_d,

    PhHurtDown = 2001,
    MaHurtDown,
    IgnoreDef,
    Recover1,
    ShapeShift4,
    ShapeShift5,
};

// A buff to be laid: `unit.addBuff({BuffType::Dizzy, 3})`.
struct BuffParams {
    BuffType buffId;
    double buffTime = 0;  // seconds, or hits for a buff of charges
    double baseValue = 0, grow = 0;
    int lv = 1;
    double timeGrow = 0;
    BaseSoldier* atker = nullptr;  // who lays it
};

namespace CfgBuff {

constexpr bool isBad(BuffType id) {
    return int(id) < 1000;
}
bool getBDOT(BuffType);                  // it deals damage over time
std::string_view getNameById(BuffType);  // "Dizzy", "28_a"; empty for a number that no buff has

}  // namespace CfgBuff
