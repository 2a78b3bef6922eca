/*
 * Follows crystals from their source through the store to the tray: when they join, which are
 * drawn, what a full tray or a hero's death removes, and how the enemy's store differs. Changes
 * reach the store and the tray at different moments, so the tests wait between steps and compare
 * crystals(), the store, with tray(), the picture. In the tray's text 1 is blue, 2 yellow, 3 red,
 * 4 colourful and a dash an empty slot.
 */
#include <gmock/gmock.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/HudStage.h"
#include "engine/draw/Sprite.h"

using enum enumCrystalType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct CrystalStore : testing::Test, HudStage {
    // What the tray shows, from the left.
    std::string tray() {
        // Sorted by x, so the text doesn't depend on the order in which the slots are stored as
        // children.
        std::vector<Node*> slots = get("CrystalBoard/slots").children();
        std::ranges::sort(slots, {}, [](Node* slot) { return slot->pos.x; });
        std::string shown;
        for (Node* slot : slots) {
            const auto* crystal = dynamic_cast<Sprite*>(slot->childByName("crystal"));
            shown += crystal ? crystal->file().substr(crystal->file().size() - 5, 1) : "-";
        }
        return shown;
    }
};

}  // namespace

TEST_F(CrystalStore, ACrystalJoinsAfterItsAnimationAndLeavesBeforeIt) {
    startFrozen(planWith({blue, red}));
    the<EnergyData>().addEnergyBySkill(yellow, enumEnergyAddType::Gift);
    wait(0.4);
    EXPECT_THAT(crystals(), IsEmpty());
    give({colorful, red});
    EXPECT_EQ(tray(), "243--");

    the<EnergyData>().removeEnergy(blue);
    EXPECT_THAT(crystals(), ElementsAre(yellow, red)) << "the colourful one pays";
    // Neither a blue nor a colourful crystal is left to pay, so this second call must leave yellow
    // and red alone.
    the<EnergyData>().removeEnergy(blue);
    wait(1.2);
    EXPECT_EQ(tray(), "23---");
}

TEST_F(CrystalStore, OneComesEveryTwelveSecondsAndASixthPushesTheOldestOut) {
    // Red has the only weight, which makes the crystal due at twelve seconds certain to be red.
    setTable("crystalcolorconfig", R"({"1": {"red": 1}})");
    startFrozen(planWith({blue, red}));
    board().initInheritEnergy({yellow, blue, blue, colorful, blue});
    EXPECT_TRUE(shows("CrystalBoard/full"));
    wait(11.9);
    EXPECT_EQ(tray(), "21141");
    wait(0.2);
    // At 12.1 s the oldest, the yellow one, has left the store while the red one is still on its
    // way: four, not five.
    EXPECT_EQ(crystals().size(), 4u);
    EXPECT_FALSE(shows("CrystalBoard/full"));
    wait(1.2);
    EXPECT_THAT(crystals(), ElementsAre(blue, blue, colorful, blue, red));
    EXPECT_EQ(tray(), "11413");
}

TEST_F(CrystalStore, ColoursAreDrawnByTheirWeightsAmongThoseThatTheHeroesCanUse) {
    setTable("crystalcolorconfig", R"({"1": {"blue": 1}, "2": {"blue": 0, "yellow": 50, "red": 5, "colorful": 1}})");
    startFrozen(planWith({blue, red}));
    the<DungeonData>().setCrystalType(2);
    std::map<enumCrystalType, int> drawn;
    for (int kill = 0; kill < 12'000; ++kill) {
        // A fresh store for each draw, so earlier crystals can't fill it or push others out.
        ComCrystalData store{SoldierGroupType::Army};
        store.addEnergyRandom();
        for (const enumCrystalType colour : store.getEnergyArr()) ++drawn[colour];
    }
    EXPECT_EQ(drawn.size(), 2u);
    // Blue weighs 0 and no hero uses yellow, so red and colourful share the draws 5 to 1. The
    // expected 990 and 198 make 1188 of 12,000, so about one kill in ten gives a crystal.
    EXPECT_NEAR(drawn[red], 990, 90);
    EXPECT_NEAR(drawn[colorful], 198, 45);
}

TEST_F(CrystalStore, AHerosDeathTakesTheCrystalsThatOnlyItCouldUse) {
    startFrozen(planWith({blue, red}));
    give({red, colorful, red, blue});
    army(2).kill();
    wait(1.5);
    EXPECT_THAT(crystals(), ElementsAre(colorful, blue));

    army(1).kill();
    give({blue, colorful});
    EXPECT_THAT(crystals(), ElementsAre(colorful)) << "the leader alone gathers none";
    leave();
    startFrozen(planWith({blue}));
    EXPECT_THAT(crystals(), IsEmpty());
}

TEST_F(CrystalStore, TheEnemysChangesTakeHalfASecondEach) {
    BattlePlan plan = planWith({});
    plan.waves[0].enemies[0].id = heroOf(yellow);
    startFrozen(plan);
    EXPECT_FALSE(shows("CrystalBoard"));
    ComCrystalData store{SoldierGroupType::Enemy};
    store.setTarget(*all<CrystalTarget>().at(0));
    store.addEnergyBySkill(yellow, enumEnergyAddType::Time);
    store.addEnergyBySkill(red, enumEnergyAddType::Time);
    // The two changes queue up: after 0.7 s only the first is in the store, after 1.2 s both are.
    wait(0.7);
    EXPECT_THAT(store.getEnergyArr(), ElementsAre(yellow));
    wait(0.5);
    EXPECT_TRUE(store.getContainCrystal(red));
    EXPECT_EQ(tray(), "-----");
}

TEST_F(CrystalStore, TheSecondBattlesFirstKillBringsAYellowOne) {
    merge(R"({"dungeon": {"dungeon_info": {"1_1": {"star": 3}}}})", Req::DungeonEnd);
    the<DungeonData>().setCurRoomId("1_2");
    BattlePlan plan = planWith({blue});
    // With a second enemy, one still stands after the kill.
    plan.waves[0].enemies.push_back({{9, 1}});
    startFrozen(plan);
    enemy(0).kill();
    wait(0.6);
    // Yellow comes although the team's only hero is a blue one.
    EXPECT_THAT(crystals(), ElementsAre(yellow));
}
