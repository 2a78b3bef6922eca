/*
 * Drives the lottery screens through a staged game, from the buying popup to the details of a
 * cycle, the bought numbers and the wins. The helpers build on each other: lottery data is asked
 * for first, then a layer is opened, then a button leads on to the popup. The screen table, the
 * promised purchase and the tests start from these helpers. Purchases are checked in the saved
 * account and in the texts on screen, with a bad line, a late reply and a refusal thrown in.
 */
#include <gmock/gmock.h>

#include "app/Data/Events/SnatchData.h"
#include "app/Language/Language.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Events/During.h"
#include "app/scenes/UI/MainCity/Snatch/MyAwardsLayer.h"
#include "app/scenes/UI/MainCity/Snatch/MySnatchInfoLayer.h"
#include "app/scenes/UI/MainCity/Snatch/MySnatchNumberLayer.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchAwardInfoLayer.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchBuyLayer.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchMianLayer.h"
#include "server/GameServer.h"

using Language::getLanText;

namespace {

TestAccount gambler() {
    return account().lv(60).coin(5000).stuff("lotteryToken", 500);
}

void openLottery(TestStage& stage) {
    askDuring(stage, "lottery", Req::Active_LotteryInfo);
    stage.open<SnatchMianLayer>();
}

void joinFirst(TestStage& stage) {
    openLottery(stage);
    stage.tap("btnJoin").settle();
}

// The layer is given neither good nor cycle when it opens, so both requests must have been made
// before it; the cycle named here is the one it starts on.
void openDetails(TestStage& stage, int64_t cycle) {
    askDuring(stage, "lottery", Req::Active_LotteryInfo);
    askDuring(stage, "lottery", Req::Active_LotteryDetail, {{"good_id", 7}, {"cycle", cycle}});
    stage.open<SnatchAwardInfoLayer>();
}

// One win pays coin and the other an item, and the later end_time stands first.
const std::vector<Json> wins{
    {{"cycle", 12}, {"name", "River of Diamonds"}, {"award", {{"coin", 1000}}}, {"end_time", 1'767'300'000}},
    {{"cycle", 3}, {"name", "Call to Arms"}, {"award", {{"97_item", 1}}}, {"end_time", 1'767'200'000}}};

}  // namespace

SCREENS(Lottery) {
    return {{.name = "Lottery", .reach = openLottery, .player = gambler()},
            {.name = "LotteryBuy", .reach = joinFirst, .player = gambler()},
            {.name = "LotteryDetails", .reach = [](TestStage& stage) { openDetails(stage, 1); }, .player = gambler()},
            {.name = "LotteryMine",
             .reach =
                 [](TestStage& stage) {
                     joinFirst(stage);
                     stage.tap("plusTen").tap("btnUse").settle().tap("btnMine").settle();
                 },
             .player = gambler()},
            {.name = "LotteryNumbers",
             .reach =
                 [](TestStage& stage) {
                     // The numbers are handed straight to the layer, so this row needs neither a
                     // purchase nor a player of its own.
                     stage.open<MySnatchNumberLayer>(
                         std::vector<int64_t>{10'004, 10'005, 10'006, 10'007, 10'008, 10'009, 10'010});
                 }},
            {.name = "LotteryWins", .reach = [](TestStage& stage) {
                 // The log has to be in place before the layer opens, since the layer is passed
                 // nothing.
                 the<SnatchData>().setMyHitLog(Json::array(wins));
                 stage.open<MyAwardsLayer>();
             }}};
}

ACTIONS(Lottery) {
    return {{.name = "Join",
             .player = account().coin(5000).stuff("lotteryToken", 10),
             .reach = joinFirst,
             .promise =
                 [](TestStage& stage) {
                     // Reads the promise off the popup once ten shares are picked, negated because
                     // both amounts are spent. The act only confirms, so the picker must stay
                     // where this leaves it.
                     stage.tap("plusTen");
                     return Amounts{{"coin", -shownNumber(stage, "coinNum")},
                                    {"lotteryToken", -shownNumber(stage, "tokenNum")}};
                 },
             .act = [](TestStage& stage) { stage.tap("btnUse"); },
             .request = Req::Active_BuyLottery,
             .outcome = [](TestStage& stage) { EXPECT_FALSE(stage.isOpen<SnatchBuyLayer>()); },
             .alsoWinsByChance = true}};
}

TEST(Lottery, SharesAreBoughtOnceOnAnyLine) {
    walkOnABadLine({.player = account().coin(300).stuff("lotteryToken", 30),
                    .steps = {{[](TestStage& stage) { askDuring(stage, "lottery", Req::Active_LotteryInfo); }},
                              {[](TestStage& stage) {
                                  stage.open<SnatchMianLayer>();
                                  stage.tap("btnJoin").settle().tap("plusTen");
                              }},
                              {[](TestStage& stage) { stage.tap("btnUse"); }}},
                    .arrived = [](TestStage& stage) {
                        // Ten shares take 10 tokens and 100 coin, so 30 becomes 20 and 300 becomes
                        // 200. Were a repeated request paid twice, 10 tokens and 100 coin would be
                        // left.
                        EXPECT_EQ(stage.savedCount("lotteryToken"), 20);
                        EXPECT_EQ(stage.text("token"), "20");
                        EXPECT_EQ(stage.text("coin"), "200");
                    }});
}

TEST(Lottery, TheGoodsFollowAPurchaseWhosePopupWasClosedBeforeItsReply) {
    TestStage stage{account().coin(300).stuff("lotteryToken", 30)};
    joinFirst(stage);
    // The reply is held back by 1 and the popup closed meanwhile; the wait of 2 outlasts the
    // delay, so the new count must reach the screen without the popup's help.
    stage.fail(Req::Active_BuyLottery, Fault::late(1));
    stage.tap("plusTen").tap("btnUse").tap("closeBtnNode").settle().wait(2);
    EXPECT_EQ(stage.text("token"), "20");
}

// The limit is the smallest of coin / 10, tokens and shares left. The rows give min(99, 99, 7) =
// 7, min(99, 4, 7) = 4, min(3, 5, 10) = 3 and min(0, 9, 5) = 0.
TEST(Lottery, APickerStopsAtItsLimitAndThenSaysWhichItIs) {
    const struct {
        int coin, tokens, left;
        const char *count, *prompt;
    } cases[] = {{999, 99, 7, "7", "SnatchBuyLayerTip3"},
                 {999, 4, 7, "4", "SnatchBuyLayerTip2"},
                 {30, 5, 10, "3", nullptr},
                 {0, 9, 5, "0", nullptr}};
    for (const auto& [coin, tokens, left, count, prompt] : cases) {
        TestStage stage{account().coin(coin).stuff("lotteryToken", tokens)};
        SnatchGood good;
        good.pledge_goal = 20;
        // Of 20 shares just as many are pledged as leave the wanted rest: 13 for a rest of 7.
        good.now_pledged = 20 - left;
        good.cost_coin = 10;
        good.cost_token = 1;
        auto& popup = stage.open<SnatchBuyLayer>(good);
        // A step down comes first, so the lower end is tried too; the ten that follow must be cut
        // to the limit.
        stage.tap("minus").tap("plusTen");
        EXPECT_EQ(stage.text("num"), count);
        stage.tap("plus").settle();
        EXPECT_EQ(stage.text("num"), count);
        // A null prompt marks the rows where coin runs out first: instead of a toast, a second
        // layer opens over the popup, which itself has to stay.
        if (prompt)
            EXPECT_TRUE(stage.toasted(getLanText(prompt))) << prompt;
        else
            EXPECT_EQ(stage.all<CLayerBase>().size(), 2u) << "the way to more diamonds";
        EXPECT_FALSE(popup.closing());
    }
}

TEST(LotteryDetails, LeadFromTheWinnersButtonToHisRowAndThroughTheCycles) {
    SnatchDetails details;
    // The result is the row counted from one, or 0 where no row holds the number: 5 is in the
    // second list, hence 2.
    details.hit_num = 5;
    EXPECT_EQ(SnatchAwardInfoLayer::isHitPledged(details), 0);
    details.tips = {{{"buy_nums", Json::array({1, 2})}}, {{"buy_nums", Json::array({3, 5})}}};
    EXPECT_EQ(SnatchAwardInfoLayer::isHitPledged(details), 2);

    TestStage stage{gambler()};
    openDetails(stage, 1);
    ASSERT_GT(the<SnatchData>().getLotteryDetails().latest_cycle, 1);
    // Empties the record of requests, so that the check after btnLeft sees only what that tap
    // sent. Before cycle 1 there is nothing to ask for.
    stage.takeSent();
    stage.tap("btnLeft").settle();
    EXPECT_TRUE(stage.takeSent().empty());
    // Two taps to the right follow, yet the text must read 2 and not 3: the refused one may not
    // count as a step.
    stage.fail(Req::Active_LotteryDetail, Fault::refuse(5));
    for (int i = 0; i < 2; ++i) stage.tap("btnRight").settle();
    EXPECT_EQ(stage.text("cycle"), getLanText("SnatchAwardInfoLayerTip6", 2));
}
