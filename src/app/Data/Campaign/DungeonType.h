#pragma once

// The mode of a battle. It chooses the battle layer, the end request and the result screen.
enum class DungeonType {
    None,    // before any battle has been set up
    Normal,  // the campaign
    Star,    // the star-sign challenge
    Pvp,     // the arena
    Warlords,
    GodWeapon,  // the god-weapon palace
    Acheron,    // the expedition
    Special,    // the daily dungeons
    Siege,
    Loong,  // the guild's dragon pulse
    KillGeneral,
    Newbie,  // the scripted first battle
    Friend,
    Time,  // the time-limited dungeon
    MonsTower,
    GodTemple,
    NightStrike,
    Warcraft,  // the expedition's monster dungeon
    Fuzion,    // the three-team arena
    Test,
};

// What a battle's HUD counts: waves, a clock whose end is a defeat, reinforcements, or a clock that runs up. Rooms
// carry it as "fight_type", and it chooses the star rule.
enum class FightType { None, Normal, CountDown, Defend, CountUp };
