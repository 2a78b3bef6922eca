// The god palace: its hall, the courts with their guards and boxes, and what the server makes of them.
// PALACE='^1_' has the army of each court's level fight all guards of the courts that match, and prints how it went.

#include <gmock/gmock.h>

#include <cstdlib>
#include <regex>

#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Days.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/FieldArmy.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceBattleWin.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceLayer.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceAlleyNode.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceFloorNode.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceRoomNode.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/ShowGodWeaponNode.h"
#include "engine/base/Settings.h"
#include "server/Call.h"
#include "server/Content.h"
#include "server/families/battles/GodPalace.h"
#include "server/families/leader/Leader.h"

namespace {

// Fetches the palace's data without opening a screen. Tests that open a room or a floor directly
// call this first, since they skip the hall; `settle` has the reply handled before the screen is
// built.
void askForPalace(TestStage& stage) {
    RequestTarget sender;
    sender.send(Req::GodPalceInfo);
    stage.settle();
}

// Past the guide that shows the way in.
void enterPalace(TestStage& stage) {
    // The mark is kept per player and must be set before the hall is pushed, or the guide would
    // start there. Tests of the guide itself therefore push the hall on their own.
    the<Settings>().set("GodWeapon" + stage.savedAccount().uid, true);
    askForPalace(stage);
    the<Director>().push(FromCity::godWeaponPalace());
    stage.settle();
}

// Gives the leader the level itself and his decorations and four heroes two less: for level 29
// they stand at 27.
TestAccount::Change armyOf(int level) {
    // Captures by value, because the account is built after `armyOf` has returned and `level` is
    // gone.
    return [=](Account& player, const Content& content) {
        player.property.lv = level;
        for (Leader::Decoration& decoration : player.state<Leader>().decorations) decoration.lv = level - 2;
        FieldArmy::raise(player, content, {"21_card", "20_card", "17_card", "23_card"}, level - 2);
    };
}

}  // namespace

SCREENS(Palace) {
    // Wraps an opener so that the palace's data is there before it runs. The opener is copied into
    // the result, which is called long after this function has ended.
    const auto screen = [](auto open) {
        return [open](TestStage& stage) {
            askForPalace(stage);
            open(stage);
        };
    };
    // Shared by three of the rows; the lists of floors and courts use players of level 50 and 36
    // instead.
    const TestAccount veteran = account().full();
    return {
        {.name = "Palace",
         .reach = enterPalace,
         .wayOut = "closeNode",
         .lookAfter = 3,
         .player = veteran,
         .meant = {"overlaps", "leaves its panel"}},
        {.name = "PalaceWeapon",
         .reach = screen([](TestStage& stage) { stage.open<ShowGodWeaponNode>(2); }),
         .player = veteran},
        {.name = "PalaceFloors",
         .reach = screen([](TestStage& stage) { stage.open<GodWeaponPlaceAlleyNode>(WeakCallback<>{}); }),
         .wayOut = "backBtn",
         .player = account().lv(50)},
        {.name = "PalaceCourts",
         .reach = screen([](TestStage& stage) { stage.open<GodWeaponPlaceFloorNode>(1, WeakCallback<>{}); }),
         .player = account().lv(36)},
        {.name = "PalaceRoom",
         .reach = screen([](TestStage& stage) { stage.open<GodWeaponPlaceRoomNode>("1_1", WeakCallback<>{}); }),
         .wayOut = "closeNode",
         .player = veteran},
    };
}

// With PALACE in the environment: whether the courts suit the level that opens them.
TEST(GodPalace, AnArmyBeatsTheGuardsAndOpensTheBox) {
    // Null when the variable isn't set. Then just court 1_1 is played, and the test is strict
    // about its result.
    const char* pattern = std::getenv("PALACE");
    for (const auto& [key, level] : std::vector<std::pair<std::string, int>>{{"1_1", 29},
                                                                             {"1_2", 38},
                                                                             {"1_3", 44},
                                                                             {"2_1", 49},
                                                                             {"2_2", 54},
                                                                             {"2_3", 59},
                                                                             {"3_1", 69},
                                                                             {"3_2", 79},
                                                                             {"3_3", 89}}) {
        // The pattern may match anywhere in the key: "1" alone also picks 2_1 and 3_1, while "^1_"
        // keeps to the first floor.
        if (!std::regex_search(key, std::regex(pattern ? pattern : "1_1"))) continue;
        TestStage stage{account().with(armyOf(level)).stuff("StarStamina", 0).coin(1000)};
        enterPalace(stage);
        // The key is split into floor and court: "2_3" taps floor2 here and Node_3 below.
        stage.tap("goToBtNode").settle().tap("floor" + key.substr(0, 1)).settle();
        stage.tap("Node_" + key.substr(2)).tap("goToNode").settle();
        ASSERT_TRUE(stage.isOpen<GodWeaponPlaceRoomNode>());
        for (int guard = 1; guard <= 6; ++guard) {
            stage.tap("GodAminRoomBtn" + std::to_string(guard)).settle();
            // The heroes are picked before the first guard; the later fights find them still in
            // the team, and another tap is not made.
            for (const char* hero : {"21_card", "20_card", "17_card", "23_card"})
                if (guard == 1) stage.tap("list_" + std::string(hero));
            stage.tap("fightBtn").settle();
            const bool won =
                FieldArmy::fightOut(stage, Req::GodPalceFightEnd, "palace" + key + "_" + std::to_string(guard));
            // With a pattern a defeat is a finding and ends this court's run. Without one it falls
            // through to the assertion and fails the test.
            if (pattern && !won) break;
            ASSERT_TRUE(won);
            stage.waitUntil([&] { return stage.isOpen<GodWeaponPalaceBattleWin>(); });
            if (guard == 1) stage.wait(1).shot("PalaceWin");
            stage.wait(1).tap("btnSure").settle().wait(0.5);
            // The room's own text must follow each victory, so a win that was not counted shows at
            // once and not just at the box.
            EXPECT_EQ(stage.text("cleared"), "Guards beaten: " + std::to_string(guard) + " of 6");
        }
        // A measured army may have lost on the way, and then there is no box to open.
        if (pattern) continue;
        // Taken before the box is opened, so that the check measures the gain of 30 and not the
        // stock the player began with.
        const int64_t iron = stage.savedCount("8_item");
        stage.tap("box").wait(3).shot("PalaceBox");
        EXPECT_EQ(stage.savedCount("8_item"), iron + 30);
        // Confirming the reward must also close the room, without a tap on its closeNode.
        stage.tap("btnSure").settle();
        EXPECT_FALSE(stage.isOpen<GodWeaponPlaceRoomNode>());
        EXPECT_TRUE(the<GodPlaceData>().isPassed("1_1"));
    }
}

// The guide leads from the hall to the first guard, and ends there.
TEST(GodPalace, ItsGuideEndsBeforeAGuardWhomTheNewcomerBeats) {
    // Raises three heroes to two levels below whatever level the account has, so the army keeps up
    // if that level is changed.
    TestStage stage{account().room("5_5").with([](Account& player, const Content& content) {
        FieldArmy::raise(player, content, {"21_card", "20_card", "17_card"}, player.property.lv - 2);
    })};
    askForPalace(stage);
    the<Director>().push(FromCity::godWeaponPalace());
    // The pupil follows the pointer up to the choice of the team. From there the test picks the
    // heroes itself, since no guide may be open any more.
    Pupil{stage}.followUntil([&] { return stage.isOpen<FightChooseLayer>(); }, 60);
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    for (const char* hero : {"21_card", "20_card", "17_card"}) stage.tap("list_" + std::string(hero));
    stage.tap("fightBtn").settle();
    EXPECT_TRUE(FieldArmy::fightOut(stage, Req::GodPalceFightEnd, "1_1"));
}

// A notice of the event hub opens the palaces by itself, and its hand would lie over them.
TEST(GodPalace, ItsGuideWaitsForAVisitThroughTheHall) {
    TestStage stage{account().room("5_5")};
    // Both visits share one stage, in this order: the led one must leave the guide unused, so that
    // the visit through the hall still gets it.
    for (const bool isLed : {true, false}) {
        // Set for the first round alone. If the hall didn't use it up, the second visit would open
        // the floors again and fail.
        if (isLed) the<JumpFunc>().KindDoGo = "god_wep_room";
        askForPalace(stage);
        the<Director>().push(FromCity::godWeaponPalace());
        stage.settle().wait(1);
        EXPECT_EQ(stage.isOpen<GodWeaponPlaceAlleyNode>(), isLed);
        EXPECT_EQ(stage.shows("guidePointer"), !isLed);
        // Back to the city, so that the next round pushes a fresh hall; the frame lets the change
        // of scene happen.
        the<Director>().popToRoot();
        stage.frame();
    }
}

// Out of the room, of a battle that is broken off, and of one that is won.
TEST(GodPalace, LeavingACourtLeadsToItsHall) {
    // One guard is beaten beforehand, which makes the second the next to fight.
    TestStage stage{account().full().with([](Account& player) {
        player.state<PalaceCourts>() = {.beaten = {{"1_1", {"1"}}}};
    })};
    enterPalace(stage);
    // Puts a team in place beforehand, so the fights below start without picking heroes.
    the<DungeonData>().initMyDeck(Deck::of(
        {{"pos_5", "leader"}, {"pos_1", "21_card"}, {"pos_3", "20_card"}, {"pos_7", "1_card"}, {"pos_9", "2_card"}}));
    // The victory has to come last: it raises the count to 2, and the rounds before it rely on the
    // second guard still standing.
    for (const std::string from : {"room", "pause", "victory"}) {
        SCOPED_TRACE(from);
        stage.tap("goToBtNode").settle().tap("floor1").settle().tap("Node_1").tap("goToNode").settle();
        ASSERT_TRUE(stage.isOpen<GodWeaponPlaceRoomNode>());
        if (from != "room") {
            stage.tap("GodAminRoomBtn2").settle().tap("fightBtn");
            stage.waitUntil([&] { return stage.isOpen<FightLayer>(); });
            const auto fights = [] { return the<FightDirector>().getIsFightState(); };
            // Gives the battle up to 30 seconds to begin and taps once a second to get past what
            // is shown before it.
            for (int second = 0; second < 30 && !fights(); ++second)
                stage.wait(1).tap(Point{667, 420});  // past the foe
            ASSERT_TRUE(fights());
        }
        if (from == "victory") {
            // Ends the battle in the player's favour at once, so the result doesn't depend on the
            // strength of the team.
            for (BaseSoldier* guard : the<FightDirector>().getLiveEnemyArr()) guard->kill();
            stage.waitUntil([&] { return stage.isOpen<GodWeaponPalaceBattleWin>(); }).wait(1);
        }
        // Each place has its own way out. The room and the result need one button, while the pause
        // menu needs btnLeave as well; all three then meet at the question that rightBtnNode
        // answers.
        stage.tap(from == "room" ? "closeNode" : from == "pause" ? "pauseBtn" : "Btn1").settle();
        if (from == "pause") stage.tap("btnLeave").settle();
        stage.tap("rightBtnNode").settle().wait(1);
        EXPECT_TRUE(stage.isOpen<GodWeaponPalaceLayer>());
        // The floors were opened on the way in and must be gone too, not merely covered by the
        // hall.
        EXPECT_FALSE(stage.isOpen<GodWeaponPlaceAlleyNode>());
        // Leaving the room or breaking off a battle must not count the guard as beaten.
        EXPECT_EQ(the<GodPlaceData>().beatenGuards("1_1"), from == "victory" ? 2 : 1);
    }
}

TEST(GodPalace, AVictoryWhoseAnswerWasLostShowsOnceTheNextFightIsRefused) {
    TestStage stage{account().full().with([](Account& player) {
        player.state<PalaceCourts>() = {.beaten = {{"1_1", {"1"}}}};
    })};
    askForPalace(stage);
    stage.open<GodWeaponPlaceRoomNode>("1_1", WeakCallback<>{});
    the<DungeonData>().initMyDeck(Deck::of(
        {{"pos_5", "leader"}, {"pos_1", "21_card"}, {"pos_3", "20_card"}, {"pos_7", "1_card"}, {"pos_9", "2_card"}}));
    // Used twice for the same guard: first for the real battle, then for the attempt that the
    // server refuses.
    const auto fight = [&] { stage.tap("GodAminRoomBtn2").settle().tap("fightBtn").settle(); };
    fight();
    stage.waitUntil([&] { return stage.isOpen<FightLayer>(); });
    for (int second = 0; second < 30 && !the<FightDirector>().getIsFightState(); ++second)
        stage.wait(1).tap(Point{667, 420});  // past the foe
    // Three replies are lost in a row, after which the game offers netClose. The server has
    // counted the victory all the same.
    stage.fail(Req::GodPalceFightEnd, Fault::lostReply(), 3);
    for (BaseSoldier* guard : the<FightDirector>().getLiveEnemyArr()) guard->kill();
    stage.waitUntil([&] { return stage.shows("netClose"); }).settle().tap("netClose");
    stage.waitUntil([&] { return stage.isOpen<GodWeaponPlaceRoomNode>(); }).settle();
    // The room still shows the old number, because the news of the second guard never reached the
    // game.
    EXPECT_EQ(stage.text("cleared"), "Guards beaten: 1 of 6");

    fight();
    // The refusal brings the room up to date: the count rises from 1 to 2 without a second battle.
    EXPECT_EQ(stage.wait(1).text("cleared"), "Guards beaten: 2 of 6");
    EXPECT_FALSE(stage.isOpen<FightChooseLayer>() || stage.shows("btnSure")) << "no box has been opened";
    // The third guard can be fought now, which shows that the room has really moved on and not
    // just changed its text.
    stage.tap("GodAminRoomBtn3").settle();
    EXPECT_TRUE(stage.isOpen<FightChooseLayer>());
}

TEST(GodPalaceOnABadLine, ABoxIsOpenedOnceAndClosesItsRoom) {
    walkOnABadLine(
        {.player = account().with([](Account& player) {
             // A court whose box is waiting needs both entries: all six guards beaten, and the
             // court named as earned.
             player.state<PalaceCourts>().beaten["1_1"] = {"1", "2", "3", "4", "5", "6"};
             player.state<PalaceCourts>().earned = "1_1";
         }),
         .steps = {{.take = askForPalace},
                   {.take = [](TestStage& stage) { stage.open<GodWeaponPlaceRoomNode>("1_1", WeakCallback<>{}); }},
                   {.take = [](TestStage& stage) { stage.tap("box").wait(1.2); }}},
         .arrived = [](TestStage& stage) {
             // Whatever went wrong on the way, the reward must be there to confirm, and the court
             // must end up passed.
             stage.wait(1).tap("btnSure").settle();
             EXPECT_FALSE(stage.isOpen<GodWeaponPlaceRoomNode>());
             EXPECT_TRUE(the<GodPlaceData>().isPassed("1_1"));
         }});
}

TEST(GodPalace, ACourtCannotBeLeftWhileItsBoxOpens) {
    TestStage stage{account().with([](Account& player) {
        player.state<PalaceCourts>().beaten["1_1"] = {"1", "2", "3", "4", "5", "6"};
        player.state<PalaceCourts>().earned = "1_1";
    })};
    askForPalace(stage);
    stage.open<GodWeaponPlaceRoomNode>("1_1", WeakCallback<>{});
    // Holds the answer back for a second, so that the opening is still going on when closeNode is
    // tapped.
    stage.fail(Req::GodPalceOpenBox, Fault::late(1));
    stage.tap("box").wait(1.2).tap("closeNode").wait(0.3);
    // The tap must not even raise the question, since a yes would take the room away from under
    // the reward.
    EXPECT_FALSE(stage.shows("rightBtnNode")) << "it would ask whether to leave";
    EXPECT_TRUE(stage.wait(2).shows("btnSure"));
}

// Six guards beaten today leave no court for the day. The new day makes one available again,
// although the old box has not been opened yet.
TEST(GodPalace, AtMidnightAWaitingBoxGoesByMailAndGuardsAreFreeAgain) {
    TestStage stage{account().lv(60).with([](Account& player) {
        player.state<PalaceCourts>().beaten["1_1"] = {"1", "2", "3", "4", "5", "6"};
        player.state<PalaceCourts>().earned = "1_1";
        player.today["palace_guards"] = 6;
    })};
    askForPalace(stage);
    stage.open<GodWeaponPlaceRoomNode>("1_1", WeakCallback<>{});
    EXPECT_EQ(the<GodPlaceData>().getLeft(), 0);
    Days night(stage);
    // The request must follow the sleep: it is what tells the game of the new day.
    night.sleepUntil(0);
    night.send(Req::NewDayInfo);  // as the day's first touch does
    stage.settle();
    EXPECT_EQ(the<GodPlaceData>().getLeft(), 1);
    stage.tap("box").wait(3);
    // No btnSure is tapped here, unlike in the other tests of the box: the room closes by itself
    // once the box is tapped.
    EXPECT_FALSE(stage.isOpen<GodWeaponPlaceRoomNode>());
    EXPECT_TRUE(the<GodPlaceData>().isPassed("1_1"));
}

// The list sent by the server has one entry, but the game's has two places: 0 for 1_leader and 1
// for 2_leader. With the weapon of 2_leader the levels must read 1 and 9, so the entry may not
// simply land in front.
TEST(GodPalace, ASingleBestWeaponStandsWhereItsOwnersLeaderDoes) {
    for (const auto& [leader, first, second] :
         std::vector<std::tuple<std::string, int, int>>{{"1_leader", 9, 1}, {"2_leader", 1, 9}}) {
        TestStage stage;
        // The two levels differ on purpose: the 9 of lv_system is the one expected below, not the
        // 50 beside it.
        const Json weapon{{"lgw_id", "7_lgweapon"}, {"lv_system", {{"lv", 9}}}, {"lv", 50}, {"leader", leader}};
        stage.merge(Json{{"best_god_weapon", Json::array({weapon})}}.dump(), Req::GodPalceInfo);
        const auto& best = the<GodPlaceData>().getGodWepaonInfo();
        EXPECT_EQ(best.at(0).lv_, first);
        EXPECT_EQ(best.at(1).lv_, second);
    }
}
