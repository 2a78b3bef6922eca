/*
 * Checks the hub of activities through its real screens, with a local server behind them. A player
 * is given a running event, the hub is opened on an entry, a button is tapped, and the outcome is
 * read from the page's title, from the requests sent or from the account as the server has saved
 * it. The screen rows and promised actions at the top are tables that shared runners walk through,
 * and the tests below cover what depends on timing, such as late replies and double taps.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Player/UserData.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Activity/Running.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"

using namespace testing;

SCREENS(ActivityHub) {
    ScreenRows rows;
    for (const char* id :
         {"first_7_award", "firest_30_award", "login", "continue_7_login", "cir_8_award", "growth_fund", "placeholder",
          "concern_gift", "charge", "vip_week", "variant_sale", "iron_ore_sale", "festival_sale", "pure_text_1"})
        rows.push_back({.name = std::string("Activity-") + id,
                        .reach =
                            [id](TestStage& stage) {
                                stage.open<ActivityLayer>(id);
                                stage.wait(0.3);
                            },
                        .wayOut = "closeNode",
                        .player = ScreenRow::wellOff().vip(4).with(running(id))});
    return rows;
}

namespace {

// The button of a row that is in view.
Node& buttonOf(TestStage& stage, int row, const char* name = "btnNode") {
    Node* cell = stage.all<GridView>().front()->cellAt(row);
    if (!cell) throw Stage::NotThere("that row is out of view");
    return static_cast<UiNode*>(cell)->ui().get(name);
}

// What the rows in the store promise for a purchase or a claim.
std::function<Amounts(TestStage&)> promiseOf(const std::string& id, size_t row) {
    return [id, row](TestStage&) {
        const ClaimRow& offer = the<ActivityData>().getAllActivityInfoById(id)->myData[row];
        Amounts promise;
        for (const auto& [stuffId, count] : offer["cost"].members()) promise[stuffId] -= count.toInt();
        for (const StuffInfo& award : offer.awardList) promise[award.myId_] += award.num_;
        return promise;
    };
}

// The same row picks the store's entry for the promise and the grid's cell for the tap, so the
// page has to list its offers in the store's order.
PromisedAction offerOf(std::string name, const std::string& id, int row, TestAccount player) {
    return {.name = std::move(name),
            .player = player.with(running(id)),
            .reach =
                [id](TestStage& stage) {
                    stage.open<ActivityLayer>(id);
                    stage.wait(0.3);
                },
            .promise = promiseOf(id, size_t(row)),
            .act = [row](TestStage& stage) { stage.tap(buttonOf(stage, row)).settle(); },
            .request = Req::ActiveGetAward};
}

std::string shownTitle(TestStage& stage) {
    return stage.shows("titleBar") ? stage.text("titleBar/title") : stage.text("activityName");
}

// The row is the server's key, which counts from "1", while buttonOf counts from 0: the hub's
// first offer is "1" here.
TestAccount::Change hasBought(const std::string& id, const std::string& row, int64_t times) {
    return [=](Account& account, const Content&) { account.state<Participations>().running[id].taken[row] = times; };
}

}  // namespace

ACTIONS(Activity) {
    PromisedAction sale = offerOf("BuyWithDiamonds", "half_sale", 0, account().coin(500));
    // Three purchases use up the first offer, whose key is "1".
    sale.hindrances = {{"SoldOut", hasBought("half_sale", "1", 3)}};
    PromisedAction pack = offerOf("BuyAVipPack", "vip_week", 1, account().coin(500).vip(1));
    pack.hindrances = {{"LowVip", [](Account& player, const Content&) { player.vipLv = 0; }, "vipNotEnough"}};
    return {sale, pack, offerOf("BuyWithIron", "iron_ore_sale", 0, account().stuff("7_item", 50)),
            offerOf("BuyWithThings", "festival_sale", 1, account().stuff("30_item", 5).stuff("31_item", 5))};
}

TEST(ActivityHub, OpensOnThePendingEntryOrElseTheFirst) {
    const struct {
        const char *pending, *look, *title;
    } cases[] = {{"", "first_7_award", "First Seven Days"},
                 {"half_sale", "half_sale", "Half-Price Days"},
                 {"not_there", "not_there", "First Seven Days"}};
    // In the last case the two differ: the look is reported under the unknown name just as it was
    // passed in, while the page falls back to the first entry.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.pending);
        TestStage stage{account().with(running("half_sale"))};
        stage.open<ActivityLayer>(c.pending);
        stage.wait(0.3);
        EXPECT_EQ(stage.lastSent(Req::ActiveHaveALook)["award_type"], c.look);
        EXPECT_EQ(shownTitle(stage), c.title);
    }
}

TEST(ActivityHub, ShowsATappedEntryOnceTheServerHasHeardOfTheLook) {
    TestStage stage{account()};
    stage.open<ActivityLayer>();
    stage.wait(0.3);
    // The reply takes a second, so after five frames and half a second more the old title must
    // still be there. The tap on the sale falls into that wait and must not count later either.
    stage.fail(Req::ActiveHaveALook, Fault::late(1));
    stage.tap("firest_30_award").frames(5).tap("open_discount_sale").wait(0.5);
    EXPECT_EQ(shownTitle(stage), "First Seven Days");
    stage.settle().wait(0.3);
    EXPECT_EQ(shownTitle(stage), "First Thirty Days") << "the second tap came while the list rested";

    // A fault covers one request unless told otherwise, so the first tap is refused and the same
    // tap right after it goes through.
    stage.fail(Req::ActiveHaveALook, Fault::refuse(5));
    stage.tap("first_7_award").settle().wait(0.5);
    EXPECT_EQ(shownTitle(stage), "First Thirty Days");
    stage.tap("first_7_award").settle().wait(0.3);
    EXPECT_EQ(shownTitle(stage), "First Seven Days") << "a refusal leaves the list usable";
}

TEST(ActivityHub, ATabWhoseEntryIsGoneDoesNothing) {
    TestStage stage{account()};
    stage.open<ActivityLayer>();
    stage.wait(0.3);
    stage.merge(R"({"active": [{"growth_fund": {}}], "active_type": ["normal"]})");  // any reply may bring it
    // Throws away the look that opening the hub has sent, so the check below sees only what the
    // tap causes.
    stage.takeSent();
    stage.tap("open_discount_sale").settle();
    EXPECT_THAT(stage.takeSent(), IsEmpty());
    EXPECT_EQ(shownTitle(stage), "First Seven Days");
}

TEST(ActivityHub, ShowsTheTutorialsPageAlone) {
    TestStage stage{account()};
    UserModule& user = the<UserData>().getUserInfo();
    // Set in the client's data after the login and before the hub opens, which then starts on the
    // second entry instead of the first and ignores taps on the others.
    user.first_newbie_ = true;
    user.newbie_step_ = 6;
    stage.open<ActivityLayer>();
    stage.wait(0.5);
    EXPECT_EQ(shownTitle(stage), "First Thirty Days");
    stage.tap("first_7_award").settle().wait(0.3);
    EXPECT_EQ(shownTitle(stage), "First Thirty Days");
}

// Whatever page shows by then, and also when the hub has been left.
TEST(ActivityHub, ShowsWhatADrawHasWon) {
    for (const bool leaves : {false, true}) {
        TestStage stage{account().with(running("half_sale"))};
        auto& hub = stage.open<ActivityLayer>("half_sale");
        stage.wait(0.3);
        // The scripted reply stands in for the server's, so no egg event has to be running for
        // this draw.
        stage.fail(Req::ActiveSmashEgg, Fault::answer(R"({"rc": 0, "data": {"award_show": [{"gold": 70}]}})"));
        EXPECT_TRUE(static_cast<ActivityHost&>(hub).requestSmashEgg(1));
        EXPECT_FALSE(static_cast<ActivityHost&>(hub).requestSmashEgg(2)) << "one at a time";
        // Comes before any frame is played, so the reply finds the hub already left. The reference
        // must not be used after this.
        if (leaves) hub.deleteMe();
        stage.settle().wait(0.5);
        EXPECT_EQ(AwardShowInstance::LISTNOTDO(), !leaves);
    }
}

TEST(ActivityHub, AClaimIsPaidOnceOnAnyLine) {
    walkOnABadLine({.player = account().coin(500).with(running("half_sale")),
                    .steps = {{[](TestStage& stage) {
                                  stage.open<ActivityLayer>("half_sale");
                                  stage.wait(0.3);
                              }},
                              {[](TestStage& stage) { stage.tap(buttonOf(stage, 0)); }}},
                    .arrived = [](TestStage& stage) {
                        // The offer costs 140, and 500 - 140 = 360. A resend that was paid again
                        // would leave 220 coins and two of the item.
                        EXPECT_EQ(stage.savedCount("coin"), 360);
                        EXPECT_EQ(stage.savedCount("96_item"), 1);
                    }});
}

// When an offer is used up, or the rest is too dear by now, the list moves another one under the finger.
TEST(ActivityHub, ADoubleTapBuysOnlyWhatItBeganWith) {
    // The iron offer may be bought five times: from 4 the second tap finds it used up, and from 3
    // both taps count.
    const struct {
        const char *event, *button;
        int row;
        int64_t before, after;  // how often he has bought it
    } cases[]{{"lucky_wheel_sale", "btnBuy", 0, 0, 1},
              {"iron_ore_sale", "btnNode", 0, 4, 5},
              {"iron_ore_sale", "btnNode", 0, 3, 5},
              {"smash_egg", "btnNode", 3, 0, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.event);
        const std::string id = std::to_string(c.row + 1);
        TestAccount player = account().full().stuff("7_item", 500).stuff("smashToken", 160);
        TestStage stage{player.with(running(c.event)).with(hasBought(c.event, id, c.before))};
        stage.open<ActivityLayer>(c.event);
        stage.wait(0.3);
        if (stage.shows("btnExchange")) stage.tap("btnExchange").settle();
        // Measured once, before the first tap, so the second hits the same spot whatever the list
        // has moved there by then.
        const Point button = Stage::middleOf(buttonOf(stage, c.row, c.button));
        stage.tap(button).wait(0.3).tap(button).settle();
        // Compares the whole map, so a second tap that bought a neighbouring offer would show up
        // as an extra key.
        EXPECT_EQ(stage.savedAccount().state<Participations>().running[c.event].taken, (Amounts{{id, c.after}}));
    }
}

TEST(ActivityHub, AChoiceIsMadeBeforeItIsPaidFor) {
    TestStage stage{account().coin(500).with(running("variant_sale"))};
    stage.open<ActivityLayer>("variant_sale");
    stage.wait(0.3);
    stage.tap(buttonOf(stage, 1)).settle().tap("closeBtnNode").settle();
    EXPECT_EQ(stage.savedCount("coin"), 500) << "closed without a choice";
    stage.tap(buttonOf(stage, 1)).settle();
    // The choice is drawn over the page, so its grid is the last one, while buttonOf takes the
    // first.
    stage.tap(static_cast<UiNode*>(stage.all<GridView>().back()->cellAt(1))->ui().get("check"));
    stage.tap("btnSure").settle();
    // The price of 105 is taken only after the choice: 500 - 105 = 395.
    EXPECT_EQ(stage.savedCount("coin"), 395);
    EXPECT_EQ(stage.savedCount("9_item"), 10);
}
