// The expedition's hub, last stand and monster lair.
// STAND=who_1 has armies of several levels hold out there, and prints how far each came.

#include <gmock/gmock.h>

#include <cstdlib>
#include <iostream>

#include "app/Data/Campaign/AcheronData.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/FieldArmy.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/UI/MainCity/Acheron/AcherBattleWin.h"
#include "app/scenes/UI/MainCity/Acheron/AcheroCellNode.h"
#include "app/scenes/UI/MainCity/Acheron/AcheroDifficulty.h"
#include "app/scenes/UI/MainCity/Acheron/AcheronLayer.h"
#include "app/scenes/UI/MainCity/Acheron/WarcraftBattleWin.h"
#include "app/scenes/UI/MainCity/Acheron/WarcraftComeLayer.h"
#include "server/families/battles/SpecialDungeons.h"

namespace {

// The edition in which the first and second doors can open; the door test below compares it with
// edition 1.
const TestStage::Options fourthEdition{.settings = {.featureLevel = 4}};

// The level is part of each room's id, so level 60 with one difficulty marks "mon_60_1" as won.
// The account gets the same level, since wins entered under another level would belong to other
// rooms.
TestAccount lairWon(int level, int difficulties) {
    return account().lv(level).with([=](Account& player) {
        for (int i = 1; i <= difficulties; ++i)
            player.state<SpecialDungeons>()
                .worlds["mon"]
                .has_play["mon_" + std::to_string(level) + "_" + std::to_string(i)] = 1;
    });
}

// Fetches the account's worlds before a layer that shows them is opened. The sender is local, so
// the stage settles before the function returns and the sender is gone.
void askForWorlds(TestStage& stage) {
    RequestTarget sender;
    sender.send(Req::DungeonInfo);
    stage.settle();
}

// Sends the whole team of a level into the battle that the team setup leads to.
TestAccount armyAt(int level, const std::string& world) {
    // The deck is stored under the given world, which must be the one the battle belongs to: "who"
    // for a last stand, "mon" for the lair. The leader fills the fifth place beside the four
    // heroes raised here.
    return account().with([=](Account& player, const Content& content) {
        player.property.lv = level;
        FieldArmy::raise(player, content, {"21_card", "20_card", "17_card", "23_card"}, level);
        player.state<SpecialDungeons>().worlds[world].deck = {{"pos_6", "leader"},
                                                              {"pos_3", "21_card"},
                                                              {"pos_4", "20_card"},
                                                              {"pos_9", "17_card"},
                                                              {"pos_1", "23_card"}};
    });
}

// Plays a whole last stand with a fresh account and returns the number of waves the client
// reported. It also checks the way back to the room, so it may only be called for rooms that allow
// two tries.
int64_t wavesHeldBy(int level, const std::string& room) {
    TestStage stage{armyAt(level, "who").with([](Account& player) {
                        player.state<SpecialDungeons>().worlds["who"].max_cross_step = 40;
                    }),
                    fourthEdition};
    askForWorlds(stage);
    // Takes the number from the last character, so "who_1" opens 1 and a room number must be a
    // single digit.
    stage.open<AcheroCellNode>(room.back() - '0');
    stage.tap("goToNode").settle().tap("fightBtn");
    FieldArmy::fightOut(stage, Req::DungeonSpecialEnd, room);
    stage.waitUntil([&] { return stage.isOpen<AcherBattleWin>(); });
    // Read from the request that the client sent when the battle ended, not from what the result
    // screen shows.
    const int64_t waves = stage.lastSent(Req::DungeonSpecialEnd)["cross_step"].toInt();
    if (std::getenv("STAND"))
        std::cout << room << " at level " << level << ": " << waves << " waves in "
                  << stage.lastSent(Req::DungeonSpecialEnd)["cost_time"].toText() << " s" << std::endl;
    stage.wait(1).tap("btnSure").settle().wait(0.3);
    EXPECT_TRUE(stage.isOpen<AcheroCellNode>());
    // The account is new in each call, so exactly one of two tries is gone, however often the
    // function has run.
    EXPECT_EQ(stage.text("timesTip"), "Tries left: 1/2");
    return waves;
}

}  // namespace

SCREENS(Expedition) {
    const auto hub = [](TestStage& stage) { stage.open<AcheronLayer>(); };
    const auto lair = [](TestStage& stage) {
        askForWorlds(stage);
        stage.open<WarcraftComeLayer>();
    };
    const auto spoils = [](TestStage& stage) {
        stage.merge(R"({"api_return": {"extra": {"13_item": 5, "20_item": 2}}})", Req::DungeonSpecialEnd);
    };
    // Level 49 in the second entry is one short of what the third door asks for, so that screen
    // shows the hub with a door still closed.
    return {
        {.name = "Expedition", .reach = hub, .featureLevel = 4},
        {.name = "ExpeditionAtFirst", .reach = hub, .player = account().lv(49), .featureLevel = 2},
        {.name = "LastStands",
         .reach = [](TestStage& stage) { stage.open<AcheroDifficulty>(WeakCallback<int>{}); },
         .featureLevel = 4},
        {.name = "LastStand", .reach = [](TestStage& stage) { stage.open<AcheroCellNode>(1); }, .featureLevel = 4},
        {.name = "MonsterLair", .reach = lair, .player = lairWon(60, 1), .featureLevel = 4},
        {.name = "MonsterLairSwept",
         .reach =
             [=](TestStage& stage) {
                 // The spoils must be merged before the result opens, as there is no battle or
                 // sweep here to bring them.
                 spoils(stage);
                 stage.open<WarcraftBattleWin>(AwardWindow::Of::sweep);
             },
         .wayOut = "btnSure",
         .featureLevel = 4},
    };
}

TEST(Expedition, ItsDoorsOpenWithLevelAndEdition) {
    for (const int edition : {1, 4}) {
        // Level 39 is one below what the second door needs and well below the 50 of the third, so
        // a tap on either can't lead further.
        TestStage stage{account().lv(39), {.settings = {.featureLevel = edition}}};
        stage.open<AcheronLayer>();
        stage.tap("AcherCell2/door").settle();
        // Compares two truths, so it also demands that edition 1 does not name the level: there
        // the level isn't what keeps the door shut.
        EXPECT_EQ(stage.toasted("Opens at level 40"), edition == 4);
        stage.tap("AcherCell3/door").settle();
        EXPECT_TRUE(stage.toasted("Opens at level 50"));
        stage.tap("AcherCell1/door").settle();
        EXPECT_EQ(stage.isOpen<AcheroDifficulty>(), edition == 4);
        // In edition 1 the first door didn't open either, so there are no difficulties to tap.
        if (edition != 4) continue;
        stage.tap("difficultyNode2/door").settle();
        EXPECT_TRUE(stage.isOpen<AcheroDifficulty>()) << "the second is closed";
        stage.tap("difficultyNode1/door").settle();
        EXPECT_TRUE(stage.isOpen<AcheroCellNode>());
        // The room takes the place of the list of difficulties instead of lying on top of it.
        EXPECT_FALSE(stage.isOpen<AcheroDifficulty>());
    }
}

TEST(Expedition, AStrongerArmyHoldsOutForLonger) {
    if (const char* room = std::getenv("STAND")) {
        // With STAND set, the six levels are only measured and the comparison below is skipped,
        // though the checks inside wavesHeldBy still count.
        for (const int level : {30, 40, 50, 60, 70, 80}) wavesHeldBy(level, room);
        return;
    }
    const int64_t weak = wavesHeldBy(30, "who_1"), strong = wavesHeldBy(45, "who_1");
    // The weak army must hold at least one wave, or the comparison would also pass for an army
    // that never really fought.
    EXPECT_GT(weak, 0);
    EXPECT_GT(strong, weak);
}

TEST(Expedition, AWonLairIsSweptAndOpensTheNext) {
    // Level 41 decides the room: its first difficulty is "mon_41_1", the id awaited below.
    TestStage stage{armyAt(41, "mon"), fourthEdition};
    askForWorlds(stage);
    stage.open<WarcraftComeLayer>();
    stage.tap("Node_2/door").settle();
    EXPECT_TRUE(stage.toasted("Win the previous difficulty first."));
    // The same button fights while the difficulty is not yet won and sweeps once it is, so the
    // second tap on it further down starts no battle.
    stage.tap("goToNode").settle().tap("fightBtn");
    ASSERT_TRUE(FieldArmy::fightOut(stage, Req::DungeonSpecialEnd, "mon_41_1"));
    stage.waitUntil([&] { return stage.isOpen<WarcraftBattleWin>(); });
    stage.wait(1).tap("btnSure").settle().wait(0.3);
    const int64_t jade = stage.savedCount("13_item");
    EXPECT_GT(jade, 0);
    stage.tap("goToNode").settle();
    // The sweep must pay as much as the win did: if the win brought 5, the account now holds 10.
    EXPECT_EQ(stage.savedCount("13_item"), 2 * jade);
    stage.wait(0.3).tap("btnSure").settle().tap("Node_2/door").settle();
    EXPECT_TRUE(stage.shows("Node_2/selected"));
    // The win and the sweep each used one of three fights. The second difficulty shows the same
    // count, so the tries are shared.
    EXPECT_EQ(stage.text("leftText"), "Fights left: 1/3");
}

TEST(ExpeditionOnABadLine, ASweepOfTheLairSpendsOneTry) {
    // The first difficulty is already won, so the button sweeps at once and the step sends no
    // battle.
    walkOnABadLine({.player = lairWon(60, 1),
                    .steps = {{.take =
                                   [](TestStage& stage) {
                                       askForWorlds(stage);
                                       stage.open<WarcraftComeLayer>();
                                   }},
                              {.take = [](TestStage& stage) { stage.tap("goToNode"); }}},
                    .arrived =
                        [](TestStage& stage) {
                            EXPECT_TRUE(stage.isOpen<WarcraftBattleWin>());
                            // However often the tap had to be repeated, the saved account may
                            // count one try only.
                            EXPECT_EQ(stage.savedAccount().state<SpecialDungeons>().worlds["mon"].today_times, 1);
                        },
                    .options = fourthEdition});
}
