#pragma once

#include <string>

#include "app/Data/Module/FeatureType.h"
#include "app/Data/Player/UserModule.h"
#include "app/Data/Temple/TempleData.h"
#include "rules/Stats.h"

// A leader as it goes into battle, and as the screens show it.
struct LeaderInfo {
    struct GodWeapon {
        std::string id;  // empty without one
        int lv = 0;
    };

    std::string name, leader_id;
    int lv = 1;
    int sex = 0, ctype = 0, range = 0, left_weapon = 0;
    int country = -1;
    FeatureType feature = FeatureType::Default;
    double speed = 0, atkCD = 0;

    Stats stats;  // with every bonus, in whole numbers
    int64_t fightPower = 0;
    MainStats fashion_power;  // shares that the battle adds
    GodWeapon shen;
    std::string wid;  // the weapon in its hand, which is that one
    std::vector<DeckGod> godlv;
    Json beauty;  // the companions

    std::string shaper, leader_fashion, city_fashion, use_title;
    bool use_fashion_lgw = true;
    AvatarInfo avatar_info;
};
