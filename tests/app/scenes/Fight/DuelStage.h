#pragma once

#include "app/Data/Campaign/DungeonType.h"
#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"

// A hero, or the "leader", of a made-up team. Heroes have the stats that the tables give them.
struct Duelist {
    int slot;  // as its owner sees it: 3, 6 and 9 are the front
    std::string id;
    int lv = 40, stage = 6, star = 3;
    Json more;  // of an opponent: other members of its record
};
using DuelTeam = std::vector<Duelist>;

struct DuelPlan {
    DungeonType mode = DungeonType::Pvp;
    // Three each in the three-team arena. In the night strike the second are the accomplice's and the guard's; else
    // one.
    std::vector<DuelTeam> own, enemy;
    uint64_t seed = 1;
};

// Fills the stores as a start reply would, and pushes the scene. The server will agree to the end request.
FightScene& pushDuel(TestStage&, const DuelPlan&, FightScene::LayerMaker = {});
Request endRequestOf(DungeonType);

// A battle against another player's team, with the real layer and HUD.
class DuelStage : public BattleStage {
public:
    explicit DuelStage(Size window = designSize)
        : BattleStage(account().full().lv(60), {.stage = {.window = window}}) {}

    // Until both sides stand, or until the fighting has begun. The layer is the mode's, or that of a test.
    void open(const DuelPlan&, FightScene::LayerMaker = {});
    void start(const DuelPlan&, FightScene::LayerMaker = {});

    static FightLayer& field() { return *director().getFightLayer(); }
    static BaseSoldier& unit(SoldierGroupType, std::string_view id);  // "13_card", or "leader"
    static void wipeOut(SoldierGroupType);
};
