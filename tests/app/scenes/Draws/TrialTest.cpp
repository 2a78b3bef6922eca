/*
 * Plays the god trial through its screens: picking a team, winning, losing, leaving midway,
 * following the guide and sweeping. Each test shapes its account with atFloor, which writes god,
 * floor and deck into the Temple state, and then drives the layers by taps. openTeamSetup leads to
 * the team choice, and fightUntil lets time run until the expected result layer opens. Outcomes
 * are read from the screen, the saved account and the requests sent.
 */
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/GaCha/GaChaLayer.h"
#include "app/scenes/UI/MainCity/GaCha/GachaFight.h"
#include "app/scenes/UI/MainCity/GaCha/GachaSaoDang.h"
#include "rules/Calendar.h"
#include "server/Account.h"
#include "server/families/heroes/Temple.h"

using Language::getLanText;

namespace {

// Deck keys count from 1, so team[0] goes to pos_1. An empty team writes no position and leaves
// the deck as earlier changes made it. The lambda copies its arguments because it runs after this
// function has returned.
TestAccount::Change atFloor(std::string god, int floor, std::vector<std::string> team = {}) {
    return [=](Account& account, const Content&) {
        Temple& temple = account.state<Temple>();
        temple.current_god = god;
        temple.current_lv = floor;
        for (size_t i = 0; i < team.size(); ++i) temple.deck["pos_" + std::to_string(i + 1)] = team[i];
    };
}

// Result is the layer expected at the end: GachaBattleWin for a win, StrengthenWay for a loss.
// Polling gives up after 200 seconds, so the other outcome ends in a failure and not in a hang.
// ASSERT_TRUE returns from this helper only; the calling test still goes on.
template <class Result>
void fightUntil(TestStage& stage) {
    for (int seconds = 0; seconds < 200 && !stage.isOpen<Result>(); ++seconds) stage.wait(1);
    ASSERT_TRUE(stage.isOpen<Result>());
    stage.wait(2);
}

void openTeamSetup(TestStage& stage) {
    stage.open<GaChaLayer>();
    stage.wait(0.3).tap("btnFight").settle();
}

}  // namespace

SCREENS(Trial) {
    // Handed straight to GachaSaoDang, so this screen needs no real sweep. The lambda below copies
    // the list, which is gone by the time the row is used.
    const Json chests = Json::parse(R"([{"1_gitem": 2}, {"25_gitem": 1}, {"3_gitem": 2}])");
    return {
        {.name = "Trial",
         .reach = [](TestStage& stage) { open<GaChaLayer>(stage.scene()); },
         .player = account().full().with(atFloor("3_god", 4))},
        {.name = "TrialSweep",
         .reach = [=](TestStage& stage) { open<GachaSaoDang>(stage.scene(), chests, true); },
         .wayOut = ScreenRow::outside,
         .lookAfter = 4},
    };
}

TEST(Trial, TheTenthFloorYieldsItsPrizeAndMakesTheNextGodCallable) {
    const auto noGodsYet = [](Account& account) { account.state<Temple>() = {}; };
    // Order matters: noGodsYet replaces the whole Temple and would wipe floor and team if it came
    // after atFloor. Starting with no 25_gitem makes the saved count of 2 the prize itself.
    TestStage stage{account()
                        .full()
                        .stuff("25_gitem", 0)
                        .with(noGodsYet)
                        .with(atFloor("1_god", 10, {"1_card", "2_card", "8_card", "9_card", "13_card"}))};
    openTeamSetup(stage);
    stage.shot("TrialTeam");
    EXPECT_EQ(the<TempleData>().getTempleNum(), 1);
    stage.tap("fightBtn");
    fightUntil<GachaBattleWin>(stage);
    stage.shot("TrialWin");
    stage.tap("btnSure").settle().wait(1);

    EXPECT_EQ(stage.savedCount("25_gitem"), 2);
    // Floor 10 of one god leads to floor 1 of the next, and the temple count goes from 1 to 2.
    EXPECT_EQ(stage.text("godName"), getLanText("TempleGacha4", "Wind God", 1));
    EXPECT_EQ(the<TempleData>().getTempleNum(), 2);
    EXPECT_FALSE(stage.isOpen<GachaFightChooseLayer>());
}

TEST(Trial, ALossLeavesThePlayerOnHisFloor) {
    TestStage stage{account().given("41_card").with(atFloor("8_god", 3, {"41_card"}))};
    openTeamSetup(stage);
    stage.tap("fightBtn");
    fightUntil<StrengthenWay>(stage);
    stage.tap("Btn5").settle().wait(1);
    // A loss is still reported to the server, with ret 0, and it counts as a deed of the day, but
    // god and floor stay as they were.
    EXPECT_EQ(stage.lastSent(Req::GodEnd)["ret"], Json(0));
    EXPECT_EQ(stage.text("godName"), getLanText("TempleGacha4", "Nuwa", 3));
    EXPECT_EQ(stage.savedAccount().deeds.today["god_trial"], 1) << "the daily task asks only to face the trial";
}

TEST(Trial, KeepsTheTeamOfOneThatIsLeft) {
    TestStage stage{account().full().with(atFloor("2_god", 1, {"1_card"}))};
    openTeamSetup(stage);
    // Looks up the layer on every call, so it reads the team choice open at that moment, before
    // the fight and again after it.
    const auto team = [&] { return stage.all<FightChooseLayer>().front()->lineUp(); };
    // 1_card is already in the saved deck, the other two are not, so the line-up has to differ
    // from the saved one before it is compared.
    for (const char* hero : {"list_1_card", "list_8_card", "list_13_card"}) stage.get<ComHeroHead>(hero).triggerTouch();
    const Deck chosen = team();
    stage.tap("fightBtn").wait(6).tap("pauseBtn").settle().tap("btnLeave").settle();
    stage.wait(0.3).tap("btnFight").settle();
    EXPECT_EQ(team(), chosen);
}

TEST(Trial, ItsGuideEndsInAClearedCityAfterAWinAndAfterALoss) {
    for (const bool wins : {true, false}) {
        CityStage stage{wins ? account().full().with(atFloor("1_god", 1, {"1_card", "2_card", "8_card"}))
                             : account().given("41_card").with(atFloor("8_god", 3, {"41_card"}))};
        stage.tap("templeBtn").settle();
        ASSERT_TRUE(stage.city().heroTempleList);
        // The layer is opened on the temple list, as the end of the guide has to clear both from
        // the city.
        open<GaChaLayer>(*stage.city().heroTempleList);
        stage.settle().wait(0.3).tap("btnFight").settle().tap("fightBtn");
        NewbieDialog::setOpenStep("2_2_2");
        wins ? fightUntil<GachaBattleWin>(stage) : fightUntil<StrengthenWay>(stage);
        // Taps the place of the button, so the touch goes to whatever lies on top there.
        stage.tap(Stage::middleOf(stage.get(wins ? "btnSure" : "Btn5"))).wait(1);
        EXPECT_TRUE(stage.city().running()) << wins;
        EXPECT_FALSE(stage.city().heroTempleList || stage.isOpen<GaChaLayer>()) << wins;
    }
}

TEST(Trial, LaterGodsLetMoreHeroesIn) {
    for (const auto& [god, limit] : {std::pair{"3_god", 5}, {"4_god", 6}, {"8_god", 7}}) {
        TestStage stage{account().full().with(atFloor(god, 1))};
        openTeamSetup(stage);
        const std::vector<ComHeroHead*> heads = stage.all<ComHeroHead>();
        // Eight touches exceed even the highest limit of 7, so the army's size shows the cap and
        // not the number of touches: 5 of 8 for 3_god.
        for (size_t i = 0; i < 8; ++i) heads.at(i)->triggerTouch();
        if (limit == 7) stage.wait(0.5).shot("TrialTeamOfSeven");
        stage.tap("fightBtn").wait(6);
        EXPECT_EQ(std::ssize(the<FightDirector>().getArmyArr()), limit);
        if (limit == 7) stage.shot("TrialBattleOfSeven");
    }
}

TEST(Trial, OffersTheNewDaysSweepWhenMidnightFindsItOpen) {
    TestStage stage{account().full().with(atFloor("2_god", 7)).with([](Account& player) {
        player.state<Temple>().clear_status = 2;
    })};
    stage.open<GaChaLayer>();
    EXPECT_FALSE(stage.shows("btnSweep/redTip"));
    // The layer stays open while a day passes on the clock; the red tip has to appear without
    // entering again.
    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1);
    EXPECT_TRUE(stage.shows("btnSweep/redTip"));
}

TEST(Trial, ASweepGivesAChestForEveryFiveFloorsOnceADay) {
    const auto enter = [](TestStage& stage) { open<GaChaLayer>(stage.scene()); };
    walkOnABadLine({.player = account().full().with(atFloor("2_god", 7)),
                    .steps = {{.take = enter,
                               .again = [=](TestStage& stage) { stage.tap("closeBtnNode").settle(), enter(stage); }},
                              {[](TestStage& stage) { stage.wait(0.3).tap("btnSweep"); }}},
                    .arrived = [](TestStage& stage) {
                        // With ten floors to a god, floor 7 of the second has 10 + 6 = 16 floors
                        // behind it, and 16 / 5 gives 3 chests.
                        EXPECT_EQ(stage.savedAccount().state<Temple>().clear_award.size(), 3u);
                        stage.wait(4).tap(Point{20, 375}).settle();
                        // Empties the record of requests, so the last check sees only the second
                        // tap, which opens the sweep without asking the server.
                        stage.takeSent();
                        stage.tap("btnSweep").settle();
                        EXPECT_TRUE(stage.isOpen<GachaSaoDang>());
                        EXPECT_TRUE(stage.takeSent().empty());
                    }});
}
