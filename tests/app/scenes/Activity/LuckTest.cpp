/*
 * Checks the events of chance, from their pages down to the light that runs round the wheel and
 * the table that prices draws. Most of it passes through reach, which first rewrites the server's
 * calendar, wheel price and random seed and only then opens the page, so that prices and draws
 * repeat. The tables of screens and actions use it through page and pageThen, and the tests call
 * it directly. Expected sums start from the amounts in player(), so a change there or in reach
 * shifts them. The last tests need no stage, only the rules themselves.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Language/Language.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"
#include "app/scenes/UI/MainCity/Activity/Luck/RunningLight.h"
#include "rules/trade/DrawTable.h"
#include "server/Call.h"

using namespace testing;
using Language::getLanText;

namespace {

// Serves as the list of screens and as the server's calendar, so an event tested here has to be in
// it to be running.
constexpr const char* events[]{"lucky_wheel", "lucky_wheel_sale", "lucky_grid", "smash_egg", "flash_sale"};

// These events alone, week after week, with a wheel that is never free. `seed` is that of the draws: it gives no
// diamonds.
void reach(TestStage& stage, const std::string& id, uint64_t seed = 1) {
    stage.server().withWorld([&](World& world) {
        Json calendar = Json::object();
        // Seven days out of every seven leave no gap, so the events run at whatever time the
        // stage's clock shows. A Json never changes, hence the assignment of the changed copy.
        for (const char* event : events) calendar = calendar.with(event, {{"days", 7}, {"every", 7}});
        world.content.replaceOwn("events", calendar);
        const Json luck = world.content.own("luck");
        // The key "0" prices draws that have no entry of their own. As the only entry it makes
        // each spin cost 100, the first one too.
        world.content.replaceOwn("luck", luck.with("wheel", luck["wheel"].with("cost_coin", {{"0", 100}})));
        // Seeded right before the page opens, so the draws don't depend on how many numbers the
        // server has used up before.
        world.random.seed(seed);
    });
    open<ActivityLayer>(stage.scene(), id);
    stage.settle();
}

auto page(const std::string& id, uint64_t seed = 1) {
    return [=](TestStage& stage) { reach(stage, id, seed); };
}

// Both arguments are captured by value, because the function runs long after the table that holds
// it was built.
auto pageThen(const std::string& id, const std::string& button) {
    return [=](TestStage& stage) {
        reach(stage, id);
        stage.tap(button).settle();
    };
}

// The exact amounts come on top of full(), and the tests subtract from them: one spin leaves 5000
// - 100 = 4900 coins.
TestAccount player() {
    return account().full().coin(5000).stuff("95_item", 20).stuff("smashToken", 500);
}

}  // namespace

SCREENS(Luck) {
    ScreenRows rows;
    const auto add = [&](const std::string& name, std::function<void(TestStage&)> reach) {
        rows.push_back({.name = "Luck" + name, .reach = std::move(reach), .wayOut = "btnClose", .player = player()});
    };
    for (const std::string id : events) add("_" + id, page(id));
    add("Spins", pageThen("lucky_wheel", "btnMany"));
    add("Ranking", pageThen("lucky_wheel", "btnRank"));
    add("EggPoints", pageThen("smash_egg", "btnExchange"));
    add("EggPrizes", pageThen("smash_egg", "btnPreview"));
    return rows;
}

ACTIONS(Luck) {
    // Reads the price off the label when the runner asks for the promise, so the player is held to
    // what he was shown, not to a number repeated here.
    const auto costs = [](std::string id, std::string path) {
        return [=](TestStage& stage) { return Amounts{{id, -shownNumber(stage, path)}}; };
    };
    const auto tap = [](std::string path) { return [=](TestStage& stage) { stage.tap(path); }; };
    return {
        {.name = "Spin",
         .player = player(),
         .reach = page("lucky_wheel"),
         .promise = costs("coin", "price"),
         .act = tap("btnOne"),
         .request = Req::ActiveRollLuckyWheel,
         .alsoWinsByChance = true},
        {.name = "SpinMany",
         .player = player(),
         .reach = pageThen("lucky_wheel", "btnMany"),
         .promise =
             [](TestStage& stage) {
                 // Besides reading, this promise sets the number of spins, so it must run before
                 // the act and only once. The total is read after both taps, since they raise it.
                 // `again` makes the same taps itself.
                 stage.tap("plus").tap("plus").settle();
                 return Amounts{{"coin", -shownNumber(stage, "coin")}};
             },
         .act = tap("sure"),
         .request = Req::ActiveRollLuckyWheel,
         .again = [](TestStage& stage) { stage.tap("btnMany").settle().tap("plus").tap("plus").tap("sure"); },
         .alsoWinsByChance = true},
        {.name = "Roll",
         .player = player(),
         .reach = page("lucky_grid", 3),
         .promise = costs("coin", "rollPrice"),
         .act = tap("btnRoll"),
         .request = Req::Active_RollLuckyGrid,
         .alsoWinsByChance = true},
        {.name = "NewGrid",
         .player = player(),
         .reach = page("lucky_grid"),
         .promise = costs("coin", "refreshPrice"),
         .act = [](TestStage& stage) { stage.tap("btnRefresh").settle().tap("rightBtnNode"); },
         .request = Req::Active_RefreshLuckyGrid},
        {.name = "Smash",
         .player = player(),
         .reach = page("smash_egg"),
         .promise =
             [](TestStage&) {
                 // Only the certain part: one hammer spent and ten tokens gained. What the egg
                 // holds is left to alsoWinsByChance.
                 return Amounts{{"95_item", -1}, {"smashToken", 10}};
             },
         .act = tap("egg2"),
         .request = Req::ActiveSmashEgg,
         .alsoWinsByChance = true},
        {.name = "NewEggs",
         .player = player(),
         .reach = page("smash_egg"),
         .promise = costs("coin", "refreshPrice"),
         .act = tap("btnRefresh"),
         .request = Req::ActiveRefreshSmashEgg},
        {.name = "Hammer",
         .player = player(),
         .reach = pageThen("smash_egg", "btnBuy"),
         .promise =
             [](TestStage& stage) {
                 // The one sum here with both sides fixed by a purchase: the shown price goes and
                 // a hammer comes.
                 return Amounts{{"coin", -shownNumber(stage, "price")}, {"95_item", 1}};
             },
         .act = tap("btnSure"),
         .request = Req::ActiveBuySmashHammer,
         .again = [](TestStage& stage) { stage.tap("btnBuy").settle().tap("btnSure"); }},
        {.name = "FlashSale",
         .player = player(),
         .reach = page("flash_sale"),
         .promise = costs("coin", "offer2/cost"),
         .act = tap("offer2/btnBuy"),
         .request = Req::KREQ_ActiveBuy_FlashSale,
         .alsoWinsByChance = true},
        {.name = "EggPoints",
         .player = player(),
         .reach = pageThen("smash_egg", "btnExchange"),
         .promise =
             [](TestStage&) {
                 return Amounts{{"smashToken", -150}, {"96_item", 1}};
             },
         .act = tap("offer2/btnNode"),
         .request = Req::ActiveGetAward},
        {.name = "WheelPoints",
         .player = player(),
         .reach = page("lucky_wheel_sale"),
         .promise =
             [](TestStage&) {
                 // The wheel's points are not among these amounts, so the promise names just the
                 // box. The outcome checks the points on the page: 2000 - 240 = 1760.
                 return Amounts{{"6_box", 1}};
             },
         .act = tap("offer2/btnBuy"),
         .request = Req::KREQ_ActiveExchange_LuckyWheel,
         .outcome = [](TestStage& stage) { EXPECT_EQ(shownNumber(stage, "points"), 2000 - 240); }},
    };
}

TEST(LuckPages, WhatIsPaidOnABadLineIsPaidAndWonOnce) {
    // Each `left` is what player() starts with less one payment: 100 for the wheel, 60 for the
    // grid, one hammer of 20, and 120 for the flash sale.
    const struct {
        const char *event, *button, *cost;
        int64_t left;
    } cases[]{{"lucky_wheel", "btnOne", "coin", 4900},
              {"lucky_grid", "btnRoll", "coin", 4940},
              {"smash_egg", "egg2", "95_item", 19},
              {"flash_sale", "offer2/btnBuy", "coin", 4880}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.event);
        walkOnABadLine({.player = player(),
                        .steps = {{.take = page(c.event, 3)}, {.take = [&](TestStage& stage) { stage.tap(c.button); }}},
                        .arrived = [&](TestStage& stage) {
                            EXPECT_EQ(stage.savedCount(c.cost), c.left);
                            // Counted apart from the cost, because a resend that drew a second
                            // time for nothing would leave the money right but the count at 2.
                            EXPECT_EQ(stage.savedAccount().deeds.today[c.event], 1);
                        }});
    }
}

TEST(LuckPages, WhoeverLeavesEarlyStillSeesWhatHeHasWon) {
    const std::tuple<const char*, const char*, Request> cases[]{
        {"lucky_wheel", "btnOne", Req::ActiveRollLuckyWheel},
        {"lucky_grid", "btnRoll", Req::Active_RollLuckyGrid},
        {"smash_egg", "egg2", Req::ActiveSmashEgg},
    };
    for (const auto& [event, button, request] : cases) {
        SCOPED_TRACE(event);
        TestStage stage{player()};
        reach(stage, event);
        stage.fail(request, Fault::late(1));
        // The reply is held back for a second. Half a second in, closing must be refused.
        stage.tap(button).wait(0.5).tap("closeNode").frame();
        ASSERT_TRUE(stage.isOpen<ActivityLayer>()) << "the prize isn't known yet";
        // Leaving through another tab is held up just the same: no new look is sent, so the latest
        // still names this event.
        stage.tap("open_discount_sale");
        EXPECT_EQ(stage.lastSent(Req::ActiveHaveALook)["award_type"], Json(event)) << "whose page may lead away";
        // Now about 1.2 seconds have passed since the tap, the prize is known, and the same button
        // closes the hub.
        stage.wait(0.7).tap("closeNode").frame();
        EXPECT_FALSE(stage.isOpen<ActivityLayer>());
        stage.wait(0.8);
        EXPECT_TRUE(AwardShowInstance::LISTNOTDO());
    }
}

TEST(SmashEgg, ASecondTapDoesNotThrowTheNewEggsAway) {
    TestStage stage{player()};
    reach(stage, "smash_egg");
    const int64_t price = shownNumber(stage, "refreshPrice");
    // The second tap comes ten frames after the first, while the button rests, so only one price
    // is paid. After a second's wait the button works again and the same price is taken once more.
    stage.tap("btnRefresh").frames(10).tap("btnRefresh").settle();
    EXPECT_EQ(stage.savedCount("coin"), 5000 - price);
    stage.wait(1).tap("btnRefresh").settle();
    EXPECT_EQ(stage.savedCount("coin"), 5000 - 2 * price);
}

TEST(FlashSale, WhoComesTooLateSeesWhatIsLeft) {
    TestStage stage{player()};
    reach(stage, "flash_sale");
    EXPECT_EQ(shownNumber(stage, "offer2/stock"), 35);
    // Moves the clock five days on without playing a frame, so the page still shows the old stock
    // of 35 when the tap comes. The refusal makes it show the current one, and nothing is paid.
    stage.clock().start = stage.clock().start + 5 * 86'400;
    stage.fail(Req::KREQ_ActiveBuy_FlashSale, Fault::refuse(5));
    stage.tap("offer2/btnBuy").settle();
    EXPECT_LT(shownNumber(stage, "offer2/stock"), 35);
    EXPECT_EQ(stage.savedCount("coin"), 5000);
}

TEST(LuckyWheel, LeadsToItsExchange) {
    TestStage stage{player()};
    reach(stage, "lucky_wheel");
    stage.tap("btnExchange").settle();
    EXPECT_EQ(shownNumber(stage, "points"), 2000);
    EXPECT_TRUE(stage.shows("offer1/btnBuy"));
}

TEST(LuckyWheel, TheLightStopsOnThePrizeAndOnlyThenItIsShown) {
    TestStage stage{player()};
    reach(stage, "lucky_wheel");
    // After two seconds the light is still running, so the prize stays hidden, and the tap that
    // follows must not start another spin.
    stage.tap("btnOne").wait(2);
    EXPECT_FALSE(stage.shows("btnSure"));
    stage.tap("btnOne");
    stage.wait(8);
    EXPECT_TRUE(stage.shows("btnSure"));
    EXPECT_EQ(stage.savedAccount().deeds.today["lucky_wheel"], 1) << "the buttons rest while it runs";
}

TEST(RunningLight, GoesRoundThriceAndOn) {
    // Three rounds of 12 make 36 hops, plus the way forward to the goal: from 4 to 5 is one more,
    // 37, and from 4 to 3 is eleven more, 47. Ending where it began still takes the full 36.
    const struct {
        int from, to;
        size_t steps;
    } cases[]{{4, 4, 36}, {4, 5, 37}, {4, 3, 47}, {0, 11, 47}};
    for (const auto& c : cases) {
        const LightPath path = LightPaths::spin(c.from, c.to, 12);
        EXPECT_EQ(path.size(), c.steps);
        EXPECT_EQ(path.back().place, c.to);
        // The 24th hop is equally quick and the last equally slow on paths of any of these
        // lengths.
        EXPECT_DOUBLE_EQ(path[23].wait, 0.02);
        EXPECT_DOUBLE_EQ(path.back().wait, 0.42);
    }
}

TEST(RunningLight, RoamsOverWhatIsLeft) {
    Random dice(5);
    // One generator with a fixed seed serves all rounds, so the paths vary but a failure can be
    // repeated.
    for (int round = 0; round < 200; ++round) {
        const LightPath path = LightPaths::roam({1, 4, 8}, 4, dice);
        EXPECT_THAT(path, SizeIs(AnyOf(11, 12)));
        EXPECT_EQ(path.back().place, 4);
        for (size_t hop = 0; hop < path.size(); ++hop) {
            EXPECT_THAT(path[hop].place, AnyOf(1, 4, 8));
            if (hop > 0) EXPECT_NE(path[hop].place, path[hop - 1].place);
        }
    }
    // With a single place left there is nowhere to roam, so the path is one hop without a wait.
    EXPECT_EQ(LightPaths::roam({4}, 4, dice), (LightPath{{4, 0}}));
}

TEST(DrawTable, PricesDrawsByTheirNumber) {
    // A key is the number of a draw, and "0" prices those without one. With "3" at 5, others at 10
    // and 30 to spend, three draws cost 10 + 10 + 5 = 25 and a fourth would make 35. A dear draw
    // stops the row: at 500 for the third, 100 buys only two. When the rest is free, the count
    // ends at 9999.
    const struct {
        const char* table;
        int64_t made, money, affordable, price;  // of so many
    } cases[]{
        {R"({"0": 100})", 7, 350, 3, 300},
        {R"({"1": 0, "2": 50, "0": 100})", 0, 120, 2, 50},
        {R"({"1": 0, "2": 50, "0": 100})", 1, 150, 2, 150},
        {R"({"1": 500, "0": 10})", 0, 100, 0, 0},
        {R"({"3": 500, "0": 10})", 0, 100, 2, 20},
        {R"({"3": 5, "0": 10})", 0, 30, 3, 25},
        {R"({"1": 5, "0": 0})", 0, 5, 9999, 5},
    };
    for (const auto& c : cases) {
        const DrawTable prices(Json::parse(c.table));
        EXPECT_EQ(prices.affordable(c.money, c.made), c.affordable) << c.table;
        // Prices just as many draws as the line above found affordable, beginning after those
        // already made. None affordable costs 0.
        EXPECT_EQ(prices.ofNext(c.affordable, c.made), c.price) << c.table;
    }
}
