#pragma once

#include "app/TestStage.h"
#include "app/scenes/Fight/BattlePlan.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

// A battle on the hand clock:
//     BattleStage stage{{.army = {{{3, 2}, "13_card"}}, .waves = {{.enemies = {{.cell = {7, 2}, .hp = 300}}}}}};
//     stage.enemy().addBuff({BuffType::Dizzy, 3});
//     EXPECT_EQ(stage.playToEnd(), FightState::win);
class BattleStage : public TestStage {
public:
    BattleStage() = default;
    explicit BattleStage(const TestAccount& player, const Options& options = {}) : TestStage(player, options) {}
    explicit BattleStage(const BattlePlan& plan) { start(plan); }

    void start(const BattlePlan&);  // plays until the fighting has begun
    void open(const BattlePlan&);   // only until the first wave has been set up
    void leave();

    PlannedLayer& layer();
    static FightDirector& director() { return the<FightDirector>(); }
    static FightState state() { return director().getFightLayer()->getState(); }
    // In the director's order, with the dead. That is the plan's for the army, and for enemies the rows from the
    // bottom, each from the left.
    static BaseSoldier& army(size_t index = 0) { return *director().getArmyArr().at(index); }
    static BaseSoldier& enemy(size_t index = 0) { return *director().getEnemyArr().at(index); }
    static BaseSoldier& obstacle(size_t index = 0) { return *director().getHinderArr().at(index); }

    // Answers the seconds that it took; throws when there were too many.
    double playUntil(const std::function<bool()>& done, double mostSeconds = 120);
    double playUntil(FightState wanted) {
        return playUntil([=] { return state() == wanted; });
    }
    FightState playToEnd();  // of the KO or fail show

    // Nobody walks or strikes by themselves any more: the test does what is done.
    static void freeze();
    static void put(BaseSoldier&, Cell);
    // From now on a hit takes exactly the attack less the defence. It holds for units that are made afterwards, and
    // gives a leader ten times his hit points.
    static void withoutChance();
};
