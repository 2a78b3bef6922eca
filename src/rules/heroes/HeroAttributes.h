#pragma once

#include <array>
#include <string>
#include <vector>

#include "rules/Stats.h"

// A hero as it goes into battle, and as the hero screens show it.
struct HeroAttributes {
    int lv = 0, stage = 0, star = 0, office_lv = 0;
    int sex = 0, countryType = 0, ctype = 0;
    int64_t fightPower = 0;

    int64_t attack = 0, defence = 0, hp = 0, mdefence = 0;           // without the treasure
    double critical_hit = 0, hit_right = 0, hit_void = 0, luck = 0;  // with it
    Stats baby;                                                      // what the treasure adds

    std::string wid;  // empty without a weapon
    double eq_attack = 0, eq_hit_right = 0;
    std::string use_weapon_stage;
    int left_weapon = 0;

    double speed = 0, atkCD = 0;
    int range = 0;
    std::array<int, 3> skLvArr{};
    std::vector<std::string> feature;
    Json beauty;  // the player's companions
};
