#pragma once

#include "app/Data/Campaign/Wave.h"
#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/NormalFight/NorFightLayer.h"

class FightScene;

// A unit of a made-up battle. It never misses and is never critical, unless `more` says so.
struct Fighter {
    Cell cell;               // the army's in columns 1 to 3, the enemy's in 7 to 9; a reinforcement needs none
    std::string id = "M02";  // or a hero's "13_card", a leader's "a01", a boss's "b01", a big boss's "s06"
    double hp = 1000, attack = 100;
    int range = 1;
    double atkCD = 1.5, speed = 200;
    Json more;          // other members of its record: {{"stage", 4}, {"star", 10}, {"ctype", 2}, {"base_anger", 900}}
    bool boss = false;  // the wave's
    Json drops;
};

struct WavePlan {
    std::vector<Fighter> enemies;
    std::vector<Cell> obstacles, traps;  // in columns 4 to 6
    std::vector<std::vector<Fighter>> succor;
    SuccorType succorType = SuccorType::walkIn;
    std::optional<double> succorDelay;  // none: each group comes when the field is cleared
    int scene = 1;
};

struct BattlePlan {
    std::vector<Fighter> army;  // empty: the battle deck of `DungeonData`
    std::vector<WavePlan> waves;
    uint64_t seed = 1;
    DungeonType mode = DungeonType::Time;
    FightType fightType = FightType::Normal;
    bool realHud = false;   // the mode's own, in place of one that only takes notes
    bool sendsEnd = false;  // it goes on to the end request and the result screen
};

// What the battle has told its HUD.
struct HudNotes {
    bool ticksPaused = true, leaderDead = false;
    double anger = 0, leaderHp = 1, bossHp = 1;
    std::string waves, groups, bossId;
};

// The battle of a plan, with the rules of any battle against the computer.
class PlannedLayer final : public NorFightLayer {
public:
    explicit PlannedLayer(BattlePlan plan) : plan_(std::move(plan)) {}

    HudNotes hud;
    bool over = false;  // the KO or fail show has ended

private:
    void initArmy() override;
    void setUi() override;
    void reviveEv() override;
    void settleRequest() override;
    void failEnd() override;

    BattlePlan plan_;
};

// Fills `DungeonData` as a start reply would, and pushes the scene.
FightScene& pushBattle(const BattlePlan&);
