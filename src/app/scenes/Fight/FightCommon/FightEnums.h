#pragma once

// The battle's vocabulary. Tables and servers write the kinds that count from 1 as these numbers.

#include "app/Data/Campaign/DungeonType.h"
#include "app/Data/Module/FeatureType.h"

enum class AtkType { Physics = 1, Magic, SecKill };              // the last kills at once
enum class HarmType { Normal = 1, Skill, Squirt, Buff, MieAo };  // Squirt: splash. MieAo: the hit of a super skill.
enum class AtkResultType { Hurt = 0, CriticalVoid = -111, AttackVoid = -222 };  // landed, resisted by luck, dodged

enum class SoldierGroupType { Army, Enemy, Hinder };  // the player's side, the other side, obstacles
enum class SoldierDirection { LEFT, RIGHT };          // figures are drawn facing left
enum class SoldierType { Normal, Hero, Leader, Boss, BigBoss, Fake, Hinder };  // Fake: a big boss's proxy

enum class WeaponType { Jian = 1, Mo, Qiang, Gong, Fu, Zhang, Other };
enum class CountryType { None = -1, Qun = 1, Wei, Wu, Shu, Other, Ji };  // a leader has none
enum class SexType { Male = 1, Female };

// The colour of a crystal, and of the heroes who can spend it. A colourful one serves all; leaders and monsters have
// none.
enum class enumCrystalType { none = -1, blue = 1, yellow, red, colorful };
enum class enumEnergyAddType { Time = 10, Kill, Skill, Gift };  // why a crystal came; Gift: by a talent

// The moments that a battle reports to the tutorial.
enum class NewbieTPointType {
    Default,  // a super skill's flash, and what the scripted bosses raise
    DeadPointType,
    AttackOverType,
    NewRoundType,
    FightStartType,
    AngerFullType,
    WinType,
    BossSkillType,
    CrystalType,
};
