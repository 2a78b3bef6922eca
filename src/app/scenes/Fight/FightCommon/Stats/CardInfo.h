#pragma once

#include <array>
#include <memory>
#include <vector>

#include "app/scenes/Fight/FightCommon/Stats/FightFactorModule.h"

struct CardModule;
struct LeaderInfo;

enum class InfoType { hero, enemy, leader, callSoldier };

// What a unit is made from, in one form for all the sources there are. The damage statistics keep it for its portrait.
struct CardInfo {
    // An owned hero with its gear, at half strength where the time-limited dungeon says so.
    static CardInfo ofCard(const CardModule&);
    static CardInfo ofHeroRecord(const Json&);  // another player's hero, or one of the scripted battle
    static CardInfo ofLentHero(const Json& row);
    static CardInfo ofMonster(const Json& row);
    static CardInfo ofMyLeader();
    static CardInfo ofLeader(const LeaderInfo&);
    static CardInfo ofLeaderRecord(const Json&);
    static CardInfo ofSummon(const FightFactorModule&);

    InfoType infoType = InfoType::enemy;
    FightFactorModule base;

    std::string cid, name;  // leaders and summons have no card id
    int stage = 0, star = 0, officeLv = 0;
    std::vector<FeatureType> feature;
    std::array<int, 4> skLvArr{};  // of the slots Kong, Sha, Mie and Ao; 0 where none is given
    Json beauty;                   // its side's companions

    std::shared_ptr<const LeaderInfo> leaderInfo;  // of a leader only
    Json record;                                   // the row or server record that it was read from, if any
};
