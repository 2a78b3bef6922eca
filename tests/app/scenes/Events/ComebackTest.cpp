/*
 * Tests the gifts for a player who returns after a week or more. awayFor dates his last visit
 * back, and openOn yields a function that opens BackAwardLayer on one entry, for use as a screen's
 * reach or a step. On the return_award entry a free present comes first and a pack for sale
 * second, both behind a button called btnNode, so the tests take care which one a tap meets.
 */
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Days.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/BackAward/BackAwardLayer.h"
#include "server/families/awards/Rewards.h"

namespace {

// He was last there so many days ago.
TestAccount awayFor(int days) {
    return account().gold(0).coin(500).with([days](Account& player) {
        Rewards& rewards = player.state<Rewards>();
        rewards.firstDay = player.day - 60;
        rewards.lastDay = player.day - days;
        rewards.days = 20;
    });
}

auto openOn(const std::string& entry) {
    // Keeps its own copy of entry, since the function is called long after openOn has returned.
    return [entry](TestStage& stage) {
        stage.open<BackAwardLayer>(entry);
        stage.wait(0.3);
    };
}

}  // namespace

SCREENS(Comeback) {
    return {{.name = "ComebackPacks", .reach = openOn("return_award"), .wayOut = "closeNode", .player = awayFor(9)},
            {.name = "ComebackDays", .reach = openOn("login_award"), .wayOut = "closeNode", .player = awayFor(9)},
            {.name = "ComebackTopUps", .reach = openOn("charge_award"), .wayOut = "closeNode", .player = awayFor(9)}};
}

ACTIONS(Comeback) {
    return {{.name = "Pack",
             .player = awayFor(7),
             .reach =
                 [](TestStage& stage) {
                     openOn("return_award")(stage);
                     // Takes the free present first and waits, so that the tap in act meets the
                     // pack. Without this the promised amounts would be those of the wrong offer.
                     stage.tap("btnNode").settle().wait(4);
                 },
             .promise =
                 [](TestStage& stage) {
                     // The price is read from the screen before the purchase; the goods are fixed
                     // amounts.
                     return Amounts{{"coin", -shownNumber(stage, "newPrice")},
                                    {"97_item", 1},
                                    {"12_item", 30},
                                    {"24_item", 10},
                                    {"gold", 200'000}};
                 },
             .act = [](TestStage& stage) { stage.tap("btnNode"); },
             .request = Req::ActiveGetReturnAward}};
}

TEST(Comeback, FollowsAWeeksAbsence) {
    // 6 and 7 stand on either side of the limit: six days away give nothing, seven are enough.
    for (const int days : {1, 6, 7, 40}) {
        TestStage stage{awayFor(days)};
        EXPECT_EQ(the<UserData>().checkBackAward(), days >= 7) << days;
        EXPECT_EQ(the<BackAwardData>().getRedTip("return_award"), days >= 7) << days;
    }
}

TEST(Comeback, IsNoticedInAGameThatWasKeptOpen) {
    TestStage stage{awayFor(1)};
    Days days(stage);
    // He is never logged in again here, so the new day's request alone has to reveal the absence.
    days.sleep(8 * Calendar::day);
    ASSERT_TRUE(days.ask(Req::NewDayInfo));
    EXPECT_TRUE(the<UserData>().checkBackAward());
    ASSERT_TRUE(days.ask(Req::ActiveGetReturnInfo));
    EXPECT_FALSE(the<BackAwardData>().getAllActivityInfo().empty());
}

TEST(Comeback, ThePresentComesFirstAndThenThePackForSale) {
    walkOnABadLine({.player = awayFor(7),
                    .steps = {{.take = openOn("return_award")},
                              {.take = [](TestStage& stage) { stage.tap("btnNode"); }},
                              {.take = [](TestStage& stage) { stage.wait(4).tap("btnNode"); }}},
                    .arrived = [](TestStage& stage) {
                        // The present gives 100,000 gold and the pack 200,000. The pack costs 300
                        // of the 500 coins, which leaves 200.
                        EXPECT_EQ(stage.savedCount("gold"), 300'000);
                        EXPECT_EQ(stage.savedCount("coin"), 200);
                    }});
}

TEST(Comeback, ASecondTapWhereThePresentWasBuysNothing) {
    TestStage stage{awayFor(7)};
    openOn("return_award")(stage);
    // The place is noted while the present is on offer. Tapping by name would find the pack's
    // button later and buy it.
    const Point present = Stage::middleOf(stage.get("btnNode"));
    stage.tap(present).settle().wait(4).tap(present).settle();
    EXPECT_EQ(stage.savedCount("gold"), 100'000);
    EXPECT_EQ(stage.savedCount("coin"), 500);
}

TEST(Comeback, WhatWasFreeComesByMailInTheEnd) {
    TestStage stage{awayFor(7)};
    Days days(stage);
    // Eight nights pass without the present being taken. Its 21_item then arrives by mail, while
    // 97_item, which belongs to the pack for sale, must not.
    for (int day = 0; day < 8; ++day) days.sleepUntil(0);
    days.logIn();
    ASSERT_TRUE(days.ask(Req::MailGetMails));
    const std::string mails = stage.savedAccount().savedStates()["mailbox"].dump();
    EXPECT_NE(mails.find("21_item"), std::string::npos);
    EXPECT_EQ(mails.find("97_item"), std::string::npos);
}
