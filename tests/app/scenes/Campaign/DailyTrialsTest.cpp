// The daily trials: their screens, and real battles in each.
// ROOMS='^sky_' fights in the rooms that match, and prints how each went.

#include <gmock/gmock.h>

#include <cstdlib>
#include <regex>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/FieldArmy.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActFightChooseLayer.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonDifficulty.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonResult.h"
#include "rules/Calendar.h"
#include "rules/battles/DailyTrials.h"
#include "server/families/battles/SpecialDungeons.h"

namespace {

// Returns a change that is applied later, when the account is made, so the room and the stars are
// captured by value.
TestAccount::Change wonStars(std::string room, int stars) {
    return [=](Account& player, const Content&) {
        // The part before the underscore names the world: "fly_1" is entered under "fly". Changes
        // for several rooms of one world add up, since each sets only its own room's entry.
        auto& course = player.state<SpecialDungeons>().worlds[room.substr(0, room.find('_'))];
        course.has_play[room] = stars;
        // With a hero already in the deck, a test can tap the fight button without choosing anyone
        // first.
        course.deck = {{"pos_6", "21_card"}};
    };
}

TestAccount veteran() {
    return account().full().with(wonStars("fly_1", 3)).with(wonStars("fly_2", 2)).with(wonStars("fly_3", 3));
}

void openTrials(TestStage& stage) {
    stage.open<ActivityDungeonLayer>();
}

// Those whom a player is likely to have when the trial opens, the best for it first.
std::vector<std::string> teamFor(const std::string& room) {
    const std::string kind = room.substr(0, room.find('_'));
    // Reads only the last character, so the number must be a single digit: "food_4" gives 4.
    const int number = room.back() - '0';
    std::vector<std::string> heroes;
    if (kind == "fly") heroes = {"21_card", "17_card", "23_card", "41_card", "40_card"};
    if (kind == "sky") heroes = {"21_card", "17_card", "23_card", "30_card", "40_card"};
    if (kind == "party") heroes = {"20_card", "22_card", "46_card", "19_card", "42_card"};
    if (kind == "food") heroes = {"20_card", "30_card", "39_card", "22_card", "42_card"};
    // Later rooms get larger teams, up to five. "party_1" gets 1 + 1 = 2 heroes and "fly_1" gets 3
    // + 1 = 4, while "food_4" would get 7 and is held to 5. The cut drops the last of the list,
    // which is why the order above matters.
    heroes.resize(size_t(std::min(5, kind == "party" ? 1 + number : 3 + number)));
    return heroes;
}

// Fights one real battle with an account of exactly the level the room asks for and heroes the
// given number of levels below it. Each call makes its own account, so an earlier fight can't
// affect the tries or the strength of the next.
bool wins(const std::string& room, int levelsBehind) {
    const std::string kind = room.substr(0, room.find('_'));
    const std::vector<std::string> heroes = teamFor(room);
    TestStage stage{account().with([&](Account& player, const Content& content) {
        player.property.lv = int(content.table("sepcialroomsconfig")[room]["need_lv"].toInt());
        FieldArmy::raise(player, content, heroes, player.property.lv - levelsBehind);
        std::vector<Json::Member> deck;
        // Five places for the five heroes that teamFor gives at most. They are filled in this
        // order, so for "party_1" the 20_card goes to pos_6 and the 22_card to pos_3, and the rest
        // stay empty.
        constexpr std::array places{6, 3, 4, 9, 1};
        for (size_t i = 0; i < heroes.size(); ++i) deck.push_back({"pos_" + std::to_string(places[i]), heroes[i]});
        player.state<SpecialDungeons>().worlds[kind].deck = Json::object(deck);
    })};
    openTrials(stage);
    // The layer counts kinds from 1, while the search gives a distance from 0, so the first kind
    // becomes 1.
    const auto index = std::ranges::find(DailyTrials::kinds, kind) - DailyTrials::kinds.begin() + 1;
    stage.open<ActFightChooseLayer>(int(index), room.back() - '0');
    stage.tap("fightBtn");
    return FieldArmy::fightOut(stage, Req::DungeonSpecialEnd, room);
}

}  // namespace

SCREENS(DailyTrials) {
    const auto difficulties = [](TestStage& stage) {
        openTrials(stage);
        stage.tap("trial1/door").settle();
    };
    const auto sweep = [](TestStage& stage) {
        openTrials(stage);
        stage.tap("trial1/btnClear").settle();
    };
    return {
        {.name = "DailyTrials",
         .reach =
             [](TestStage& stage) {
                 // Merged before the layer opens, so that it opens with the double award for "fly"
                 // already running. The end time is far enough ahead never to run out during a
                 // test.
                 stage.merge(
                     R"({"active_time": {"all_doule_award": {"fly": {"end_time": 99999999999, "tip_icon": 2}}}})",
                     Req::MainActivesTime);
                 openTrials(stage);
             },
         .player = veteran()},
        {.name = "DailyTrialsAtFirst", .reach = openTrials, .player = account().room("3_9")},
        {.name = "DailyTrialDifficulties", .reach = difficulties, .player = veteran()},
        {.name = "DailyTrialTeam",
         .reach = [](TestStage& stage) { stage.open<ActFightChooseLayer>(1, 1); },
         .wayOut = "backBtn",
         .player = veteran()},
        {.name = "DailyTrialSweep", .reach = sweep, .player = veteran()},
        {.name = "DailyTrialSwept",
         .reach =
             [](TestStage& stage) {
                 // Stands in for the reply to a finished trial, so that the result can be shown
                 // without a battle. It must be there before the result layer opens.
                 stage.merge(R"({"api_return": {"extra": {"11_item": 100, "123_item": 8}, "vip_extra": 1.15, "star": 2,
                             "stamina_bonus": {"gold": 1400, "leader_exp": 42, "card_exp": 280}}})",
                             Req::DungeonSpecialEnd);
                 stage.open<ActivityDungeonResult>(AwardWindow::Of::sweep);
             },
         .wayOut = "btnSure",
         .lookAfter = 2},
    };
}

TEST(DailyTrials, AnArmyOfItsLevelWinsAndOneTenLevelsBelowDoesNot) {
    // One room of each kind by default, as every room costs two whole battles.
    std::vector<std::string> rooms{"fly_1", "sky_2", "party_1", "food_4"};
    if (const char* pattern = std::getenv("ROOMS")) {
        rooms.clear();
        const TestStage stage;
        // The pattern may match anywhere in an id, so "sky_1" needs a leading ^ to be tied to the
        // start. Matching rooms replace the default ones rather than adding to them.
        for (const auto& [id, row] : the<DICT>().sepcialRoomsConfig.members())
            if (std::regex_search(id, std::regex(pattern))) rooms.push_back(id);
    }
    for (const std::string& room : rooms) {
        EXPECT_TRUE(wins(room, 0)) << room;
        EXPECT_FALSE(wins(room, 10)) << room;
    }
}

TEST(DailyTrials, AWonFightLeadsBackToItsStarsAndARest) {
    TestStage stage{account().lv(30).stuff("stamina", 0)};
    NewbieDialog::setOpenStep("3_8");  // its guide takes no stamina
    NewbieDialog::setMyOpenStep(4);
    openTrials(stage);
    // This account has no deck for the trial, so a hero must be picked from the list before the
    // fight button is tapped.
    stage.tap("trial1/door").settle().tap("difficulty1/door").settle().tap("list_21_card").settle().tap("fightBtn");
    stage.waitUntil([&] { return stage.isOpen<FightLayer>(); });
    // At most 400 steps of 0.25, which is 100 in all. If the result never opens, the checks below
    // fail.
    for (int step = 0; step < 400 && !stage.isOpen<ActivityDungeonResult>(); ++step) {
        // The win is forced, so this test depends on the way back and not on the team's strength.
        // The event is sent only while the battle is in its fighting state, and again at each step
        // for as long as that lasts.
        for (FightLayer* battle : stage.all<FightLayer>())
            if (battle->getIsFightState()) battle->doEvent(FightEvent::towin);
        stage.frame(0.25);
    }
    stage.wait(1).tap("btnSure").settle().wait(0.3);
    EXPECT_FALSE(stage.isOpen<ActFightChooseLayer>());
    EXPECT_THAT(stage.text("trial1/times"), testing::StartsWith("Resting"));
    EXPECT_EQ(the<AcheronData>().getInfoById("fly").has_play["fly_1"], 3);
    // One of the two tries is spent, but the count shows only after the rest is over, which 61
    // must outlast.
    stage.wait(61);
    EXPECT_EQ(stage.text("trial1/times"), "Tries left: 1/2");
}

// Whoever leaves to change his team has spent the try.
TEST(DailyTrials, LeavingABattleAsksFirst) {
    TestStage stage{account().lv(30).stuff("stamina", 100).with(wonStars("fly_1", 3))};
    openTrials(stage);
    stage.tap("trial1/door").settle().tap("difficulty1/door").settle().tap("fightBtn");
    stage.waitUntil([&] { return stage.isOpen<FightLayer>(); });
    stage.wait(4).tap("pauseBtn").settle().tap("btnLeave").settle().shot("TrialLeave");
    // The question lies over a battle that is still there; only the tap on the right button ends
    // it.
    EXPECT_TRUE(stage.isOpen<TipNode>() && stage.isOpen<FightLayer>());
    stage.tap("rightBtnNode").settle();
    EXPECT_FALSE(stage.isOpen<FightLayer>());
    // The try is counted in the saved account although the battle had no result.
    EXPECT_EQ(stage.savedAccount().state<SpecialDungeons>().worlds["fly"].today_times, 1);
}

TEST(DailyTrials, TriesComeBackAtMidnightOnTheOpenScreen) {
    // Two tries used today out of two leave none, which the label shows as 0/2 and which keeps the
    // door shut.
    TestStage stage{
        account().lv(30).with([](Account& player) { player.state<SpecialDungeons>().worlds["fly"].today_times = 2; })};
    openTrials(stage);
    EXPECT_EQ(stage.text("trial1/times"), "Tries left: 0/2");
    stage.tap("trial1/door").settle();
    EXPECT_FALSE(stage.isOpen<ActivityDungeonDifficulty>());
    // Whole days keep the time of day, and seven of them keep the weekday too, so only the date
    // changes for the open screen.
    stage.clock().played += double(7 * Calendar::day);
    // The request comes from a sender that has nothing to do with the layer, so the layer has to
    // pick up the new day although it didn't ask.
    RequestTarget other;  // the first touch of the new day asks
    other.send(Req::NewDayInfo);
    stage.settle().wait(0.1);
    EXPECT_EQ(stage.text("trial1/times"), "Tries left: 2/2");
}

TEST(DailyTrials, ShowTheSpoilsOfASweepWhosePopupWasClosedBeforeTheReply) {
    TestStage stage{account().lv(30).coin(100).with(wonStars("fly_1", 3))};
    openTrials(stage);
    stage.tap("trial1/btnClear").settle();
    // Set after the popup has opened and just before the sweep is started, so that the delay of 2
    // falls on the sweep's own reply. The wait of 2.5 below then outlasts it, with the popup
    // already closed.
    stage.fail(Req::DungeonSpecialClear, Fault::late(2));
    stage.tap("btnStart").tap("closeBtnNode").wait(2.5).settle();
    EXPECT_TRUE(stage.isOpen<ActivityDungeonResult>());
}

TEST(DailyTrialsOnABadLine, ASweepIsPaidOnce) {
    // Starting with no gold lets the saved amount be compared directly with the award on the
    // screen. On a repeat the popup is still open, so only its start button is tapped.
    walkOnABadLine({.player = account().lv(30).gold(0).coin(100).with(wonStars("fly_1", 3)),
                    .steps = {{.take = openTrials},
                              {.take = [](TestStage& stage) { stage.tap("trial1/btnClear").settle().tap("btnStart"); },
                               .again = [](TestStage& stage) { stage.tap("btnStart"); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_TRUE(stage.isOpen<ActivityDungeonResult>());
                        // One sweep costs 20, so 100 becomes 80; paying twice would leave 60.
                        EXPECT_EQ(stage.savedCount("coin"), 80);
                        // If the award were given twice, the account would hold more than the
                        // screen shows.
                        EXPECT_EQ(std::to_string(stage.savedCount("gold")), stage.text("item1/awardNum"));
                    }});
}
