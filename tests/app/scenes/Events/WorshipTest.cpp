/*
 * Tests the worship page and the week plan of the lord who heads its order. An ordinary account
 * kneels for its daily gold, while lord() makes a player strong enough to come first and plan the
 * awards. Both pages are also left open over a change of day, which passMidnight brings about with
 * the clock and a request.
 */
#include "app/Data/Events/WorshipData.h"
#include "app/Language/Language.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/MainCity/Worship/WorshipLayer.h"
#include "app/scenes/UI/MainCity/Worship/WorshopAwardNode.h"
#include "app/scenes/UI/MainCity/Worship/WorshopTipNode.h"
#include "rules/Calendar.h"
#include "server/families/heroes/Army.h"

namespace {

// Stronger than anybody made up.
TestAccount lord() {
    return account().full().coin(1000).with([](Account& player) {
        for (auto& [cid, hero] : player.state<Army>().heroes) hero.potential.attack_know = 1'000'000;
    });
}

void openWorship(TestStage& stage) {
    stage.open<WorshipLayer>();
}

void openWeek(TestStage& stage) {
    // Opens the week of whoever heads the order: the player himself with lord(), somebody else
    // with the default account.
    stage.open<WorshopAwardNode>(the<WorshipData>().getOrderInfo().at(0)["uid"].toText());
}

void passMidnight(TestStage& stage) {
    // A whole day is added, so the hour stays the same and only the date moves. The clock alone
    // changes nothing on screen until a request is answered.
    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.2).settle();
}

}  // namespace

SCREENS(Worship) {
    return {{.name = "Worship", .reach = openWorship, .wayOut = "closeNode"},
            {.name = "WorshipWeek", .reach = openWeek},
            {.name = "WorshipPlan", .reach = openWeek, .player = lord()},
            {.name = "WorshipBox", .reach = [](TestStage& stage) { stage.open<WorshopTipNode>("1012_box", 50); }}};
}

ACTIONS(Worship) {
    return {{.name = "Box",
             .player = lord(),
             .reach = openWeek,
             .promise =
                 [](TestStage& stage) {
                     // The price is read from the second level's row before the box is bought, and
                     // negated as it is spent.
                     return Amounts{{"coin", -shownNumber(stage, "level2/price")}, {"1011_box", 1}};
                 },
             .act = [](TestStage& stage) { stage.tap("level2/btnBox").settle().tap("btnNode"); },
             .request = Req::WorshipSetWeekAward}};
}

TEST(Worship, IsPaidOnceADayAndMeansNothingToTheLordHimself) {
    // Starting from no gold, whatever is saved afterwards must come from kneeling.
    walkOnABadLine({.player = account().lv(30).gold(0),
                    .steps = {{.take = openWorship}, {.take = [](TestStage& stage) { stage.tap("btnKneel"); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_GT(stage.savedCount("gold"), 0);
                        EXPECT_FALSE(stage.shows("btnKneel"));
                        EXPECT_FALSE(the<WorshipData>().redTip());
                    }});
    TestStage stage{lord()};
    openWorship(stage);
    EXPECT_FALSE(stage.shows("btnKneel"));
}

TEST(Worship, TheLordPlansHisWeekDayByDay) {
    TestStage stage{lord()};
    openWeek(stage);
    int planned = 0;
    // Each round has to plan one day, as the loop ends only when the button has gone. On day 4
    // that makes 3 rounds and 1000 - 20 * 3 = 940 coin.
    while (stage.shows("level2/btnBox")) {
        stage.tap("level2/btnBox").settle().tap("btnNode").settle().tap("btnSure").settle();
        ++planned;
    }
    const int64_t today = the<WorshipData>().getWorshipDayData().day;
    EXPECT_EQ(planned, 7 - today);
    EXPECT_EQ(stage.savedCount("coin"), 1000 - 20 * planned);
    EXPECT_TRUE(stage.shows("day7"));
}

TEST(Worship, GoesOnWithTheNewDayWhenMidnightFindsItOpen) {
    {
        // The block ends this stage before the next one is made.
        TestStage stage{account().lv(30)};
        openWorship(stage);
        stage.tap("btnKneel").settle();
        ASSERT_FALSE(stage.shows("btnKneel"));
        passMidnight(stage);
        EXPECT_TRUE(stage.shows("btnKneel"));
    }
    TestStage stage{lord()};
    openWeek(stage);
    // The page is not opened again in between, so the step from 5/7 to 6/7 shows that it has
    // redrawn itself.
    ASSERT_EQ(stage.text("setStep"), "5/7");
    passMidnight(stage);
    EXPECT_EQ(stage.text("setStep"), "6/7");
}
