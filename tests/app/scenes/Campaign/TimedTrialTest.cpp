// The timed trial: its screens, and real battles.
// ROOMS='^time_2' fights in the rooms that match, and prints how each went. TRIALS=1000 plays so many short ones in a
// row, from the screen and back to it.

#include <gmock/gmock.h>

#include <cstdlib>
#include <regex>

#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Campaign/FieldArmy.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Fight/Result/TimeComeBattleWin.h"
#include "app/scenes/UI/Leader/LeaderLevelUp.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeComeFightChooseLayer.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeComeLayer.h"
#include "rules/Calendar.h"
#include "server/families/battles/SpecialDungeons.h"

namespace {

TestAccount veteran() {
    return account().full().with([](Account& player, const Content&) {
        auto& course = player.state<SpecialDungeons>().worlds["time"];
        course.has_play = {{"time_1_1", 3}, {"time_1_2", 3}, {"time_1_3", 2}, {"time_1_4", 1}};
        course.deck = {{"pos_6", "21_card"}, {"pos_4", "20_card"}};
    });
}

// To its first noon. The first touch of a new day asks for the calendar.
void sleepUntilCycle(TestStage& stage, int number) {
    const auto runs = [number] {
        return the<UserData>().checkShowTimeCome() && the<UserData>().getActiveTime()["time"]["now_cycle"] == number;
    };
    for (RequestTarget touch; !runs(); stage.settle()) {
        stage.clock().played += double(Calendar::day);
        touch.send(Req::NewDayInfo);
    }
}

void openTrial(TestStage& stage) {
    sleepUntilCycle(stage, 1);
    stage.open<TimeComeLayer>();
}

void openDifficulties(TestStage& stage) {
    openTrial(stage);
    stage.tap("btnChallenge").settle();
}

bool wins(const std::string& room, const std::vector<std::string>& heroes, int levelsBehind) {
    TestStage stage{account().with([&](Account& player, const Content& content) {
        player.property.lv = int(content.table("sepcialroomsconfig")[room]["need_lv"].toInt());
        FieldArmy::raise(player, content, heroes, player.property.lv - levelsBehind);
        std::vector<Json::Member> deck;
        constexpr std::array places{6, 3, 4, 9, 1};
        for (size_t i = 0; i < heroes.size(); ++i) deck.push_back({"pos_" + std::to_string(places[i]), heroes[i]});
        player.state<SpecialDungeons>().worlds["time"].deck = Json::object(deck);
    })};
    const std::string cycle = room.substr(5, 1);
    sleepUntilCycle(stage, std::stoi(cycle));
    stage.open<TimeComeLayer>();
    stage.open<TimeComeFightChooseLayer>(the<DICT>().getSepcialRoomsCfgById(room),
                                         the<DICT>().serverTimeDungeonCfg[cycle]);
    stage.tap("fightBtn");
    return FieldArmy::fightOut(stage, Req::TimeDungeonEnd, room);
}

// The heroes whom a cycle favours, in the order in which a player gets them, and those of a player who has none.
const std::vector<std::string> favoured[]{{"21_card", "34_card", "36_card", "35_card", "14_card"},
                                          {"20_card", "22_card", "19_card", "46_card", "42_card"},
                                          {"48_card", "39_card", "43_card", "18_card", "14_card"}};
const std::vector<std::string> motley{"17_card", "40_card", "23_card", "41_card", "30_card"};

}  // namespace

SCREENS(TimedTrial) {
    return {
        {.name = "TimedTrial", .reach = openTrial, .player = veteran()},
        {.name = "TimedTrialOfDiaoChan",
         .reach =
             [](TestStage& stage) {
                 sleepUntilCycle(stage, 2);
                 stage.open<TimeComeLayer>();
             },
         .player = account().lv(25)},
        {.name = "TimedTrialDifficulties", .reach = openDifficulties, .player = veteran()},
        {.name = "TimedTrialAtLevel25", .reach = openDifficulties, .player = account().lv(25)},
        {.name = "TimedTrialTeam",
         .reach =
             [](TestStage& stage) {
                 stage.open<TimeComeFightChooseLayer>(the<DICT>().getSepcialRoomsCfgById("time_1_1"),
                                                      the<DICT>().serverTimeDungeonCfg["1"]);
             },
         .wayOut = "backBtn",
         .player = veteran()},
        {.name = "TimedTrialSwept",
         .reach =
             [](TestStage& stage) {
                 stage.merge(R"({"api_return": {"extra": {"1_card_patch": 2, "12_item": 3}, "star": 3,
                             "stamina_bonus": {"gold": 1400, "leader_exp": 42, "card_exp": 280}}})",
                             Req::DungeonTimeClear);
                 stage.open<TimeComeBattleWin>(AwardWindow::Of::sweep);
             },
         .wayOut = "btnSure"},
    };
}

TEST(TimedTrial, SellsNoStaminaToWhomItIsStillClosed) {
    TestStage stage{account().lv(19)};
    openTrial(stage);
    the<UserData>().getUserInfo().stamina_ = 0;
    stage.settle().tap("btnChallenge").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("TimeComeTip2", 20)));
}

TEST(TimedTrial, WeakensThoseWhomItsCycleDoesNotFavour) {
    const TestStage stage;
    const Json heroes = the<DICT>().getAllBaseCard();
    for (const auto& [rule, expected] :
         {std::pair<Json, std::string>{{{"limit_type", 1}, {"limit_param", 4}}, "101"},  // Shu
          {{{"limit_type", 2}, {"limit_param", 2}}, "110"},                              // ladies
          {{{"limit_type", 3}, {"limit_param", 6}}, "110"},                              // staffs
          {{{"limit_type", 9}, {"limit_param", 6}}, "000"},
          {Json::object(), "000"}}) {
        std::string limited;
        for (const char* cid : {"1_card", "21_card", "20_card"})
            limited += TimeCome::isLimited(rule, heroes[cid]) ? '1' : '0';
        EXPECT_EQ(limited, expected) << rule;
    }
}

TEST(TimedTrial, CountsDownToItsEndAndStaysOpen) {
    TestStage stage{account().lv(25)};
    openTrial(stage);
    const int64_t end = the<UserData>().getActiveTime()["time"]["end_time"].toInt();
    stage.clock().played += double(end - 90061) - stage.clock().now();
    stage.wait(1);
    EXPECT_EQ(stage.text("leftDay") + " " + stage.text("leftTime"), "1 01:01:01");
    stage.tap("btnChallenge").settle().tap("difficulty1/door").settle().tap("list_21_card").settle();
    stage.clock().played += 90061;
    stage.tap("fightBtn").settle();
    EXPECT_TRUE(stage.isOpen<TimeComeFightChooseLayer>()) << "it is refused";
    stage.wait(3).tap("backBtn").settle();
    EXPECT_EQ(stage.text("leftDay") + " " + stage.text("leftTime"), "0 00:00:00");
}

TEST(TimedTrial, ASweepTakesATryAndShowsItsSpoils) {
    TestStage stage{veteran()};
    openDifficulties(stage);
    stage.tap("btnClear3").settle();
    EXPECT_FALSE(stage.lastSent(Req::DungeonTimeClear).exists()) << "it has two stars";
    stage.tap("btnClear1").settle().tap("btnSure").settle();
    EXPECT_EQ(stage.text("challengeTimes"), "2");
}

TEST(TimedTrial, ShowsTheSpoilsOfASweepWhosePopupWasClosedBeforeTheReply) {
    TestStage stage{veteran()};
    openDifficulties(stage);
    stage.fail(Req::DungeonTimeClear, Fault::late(2));
    stage.tap("btnClear1").tap("closeBtnNode").wait(2.5).settle();
    EXPECT_TRUE(stage.isOpen<TimeComeBattleWin>());
}

TEST(TimedTrial, EachBattleLeadsBackToItsScreenWonOrLost) {
    const char* setting = std::getenv("TRIALS");
    const int trials = setting ? std::atoi(setting) : 3;
    TestStage stage{account().lv(30)};
    openTrial(stage);
    for (int trial = 0; trial < trials; ++trial) {
        SCOPED_TRACE(trial);
        if (trial > 0 && trial % 3 == 0) {
            stage.tap("closeBtnNode").settle();
            stage.clock().played += double(Calendar::day);
            RequestTarget touch;
            touch.send(Req::NewDayInfo);
            stage.settle();
            openTrial(stage);
        }
        const bool won = trial % 3 != 1;
        stage.tap("btnChallenge").settle().tap("difficulty1/door").settle();
        if (trial == 0) stage.tap("list_21_card").settle();
        stage.tap("fightBtn").waitUntil([&] { return stage.isOpen<FightLayer>(); });
        for (int step = 0; step < 400 && !stage.isOpen<TimeComeBattleWin>() && !stage.isOpen<StrengthenWay>(); ++step) {
            for (FightLayer* battle : stage.all<FightLayer>())
                if (battle->getIsFightState()) battle->doEvent(won ? FightEvent::towin : FightEvent::tofail);
            stage.frame(0.25);
            if (stage.isOpen<LeaderLevelUp>()) stage.settle().tap("btnConfirm");
        }
        ASSERT_EQ(stage.isOpen<TimeComeBattleWin>(), won);
        stage.wait(1);
        ASSERT_FALSE(stage.isOpen<LeaderLevelUp>()) << "covers the result";
        stage.tap(won ? "btnSure" : "Btn5").settle().wait(0.3);
        ASSERT_FALSE(stage.isOpen<TimeComeFightChooseLayer>());
        ASSERT_TRUE(stage.isOpen<TimeComeLayer>());
    }
    EXPECT_EQ(the<AcheronData>().getInfoById("time").has_play["time_1_1"], 3);
}

TEST(TimedTrial, AFavouredArmyWinsAndAMotleyOneOnlyTheFirst) {
    if (const char* pattern = std::getenv("ROOMS")) {
        const std::regex rooms(pattern);
        for (int cycle = 1; cycle <= 3; ++cycle)
            for (int difficulty = 1; difficulty <= 5; ++difficulty) {
                const std::string room = "time_" + std::to_string(cycle) + "_" + std::to_string(difficulty);
                if (!std::regex_search(room, rooms)) continue;
                std::vector<std::string> team = favoured[cycle - 1], others = motley;
                team.resize(size_t(std::min(5, 3 + difficulty)));
                others.resize(team.size());
                EXPECT_TRUE(wins(room, team, 0)) << room;
                EXPECT_EQ(wins(room, others, 0), difficulty == 1) << room;
            }
        return;
    }
    EXPECT_TRUE(wins("time_1_1", {"17_card", "40_card", "23_card", "41_card"}, 0));
    EXPECT_TRUE(wins("time_2_3", favoured[1], 0));
    EXPECT_FALSE(wins("time_2_3", motley, 0));
}
