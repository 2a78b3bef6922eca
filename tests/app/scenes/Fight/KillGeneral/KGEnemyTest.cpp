/*
 * Checks that the KillGeneral enemies start with the right anger and cast by themselves. DuelStage
 * opens the fight on a RivalLayer, which keeps the steered battle of NorFightLayer but draws up
 * the opponent's recorded deck as the enemy.
 */
#include <gmock/gmock.h>

#include "app/Data/Arena/PvpData.h"
#include "app/scenes/Fight/DuelStage.h"
#include "app/scenes/Fight/FightCommon/Combatant.h"
#include "app/scenes/Fight/KillGeneral/KGEnemy.h"
#include "app/scenes/Fight/NormalFight/NorFightLayer.h"

namespace {

constexpr SoldierGroupType theirs = SoldierGroupType::Enemy;

// A battle that the player steers, against another player's team.
class RivalLayer final : public NorFightLayer {
    // Leaders and heroes become different classes, and only a hero is handed a starting anger, the
    // 300 that the test reads back.
    void initNorEnemy() override {
        placeTeam(theirs, Combatant::ofRecords(the<PvpData>().getOppDeckInfo()), Entry::standsThere,
                  [this](const Combatant& rival) -> BaseSoldier& {
                      if (rival.leads()) return fightNode().add<KGEnemyLeader>(rival.unitId, nextEnemyTag());
                      return fightNode().add<KGEnemy>(rival.unitId, nextEnemyTag(), 300);
                  });
    }
};

}  // namespace

TEST(KGEnemies, BeginWithTheBattlesAngerAndTheirLeaderCastsAsSoonAsHeMay) {
    DuelStage stage;
    // With so many hit points and so little attack, the enemies outlast the waits and hardly hurt
    // the player's side.
    const Json tough{{"hp", 1e9}, {"attack", 1}, {"eq_attack", 0}};
    stage.open({.mode = DungeonType::KillGeneral,
                .own = {{{6, "leader"}, {3, "13_card"}}},
                .enemy = {{{.slot = 6, .id = "leader", .more = tough}, {.slot = 3, .id = "2_card", .more = tough}}}},
               [] { return make<RivalLayer>(); });
    BaseSoldier &hero = stage.unit(theirs, "2_card"), &leader = stage.unit(theirs, "leader");
    EXPECT_EQ(hero.anger, 300);
    EXPECT_EQ(leader.anger, 0);
    // The enemy's columns are mirrored: slot 3 is {3, 3} on the player's side and 10 - 3 = 7 here.
    EXPECT_EQ(hero.cell(), (Cell{7, 3}));

    stage.playUntil(FightState::fight);
    stage.playUntil([&] { return leader.getState() == SoldierState::skill4; }, 15);
    hero.addAnger(hero.maxAnger);
    EXPECT_THAT(hero.getState(), testing::AnyOf(SoldierState::skill3, SoldierState::skill6));

    leader.addAnger(leader.maxAnger);
    // The leader's anger stays full, which shows that nothing has spent it.
    EXPECT_EQ(leader.anger, leader.maxAnger) << "without crystals he changes no shape";
}
