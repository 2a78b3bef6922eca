/*
 * Drives the screens that sell gold, tickets and stamina, and checks the price and yield sums
 * beneath them. The screen list gives named ways to reach each layer. The tests seed an account,
 * open a layer on a TestStage, tap its buttons and compare the saved account with what the screen
 * said. Shown figures are read before the confirming tap, and purchases are settled before saved
 * counts are looked at.
 */
#include <gtest/gtest.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Prompts/NoCoinLayer.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/Buy/BuyGoldLayer.h"
#include "app/scenes/UI/MainCity/Buy/BuyStaminaLayer.h"
#include "app/scenes/UI/MainCity/Buy/BuyTicketLayer.h"
#include "app/scenes/UI/MainCity/Shop/ShopItemInfo.h"
#include "rules/Calendar.h"
#include "rules/trade/GoldYield.h"
#include "server/Account.h"

using Language::getLanText;

namespace {

// Turns the opening of a layer into a plain function of the stage, so that reach<T> fits both a
// screen row and a step of a walk.
template <class T>
void reach(TestStage& stage) {
    open<T>(stage.scene());
}

}  // namespace

SCREENS(Refills) {
    const TestAccount tired = ScreenRow::wellOff().vip(3).stuff("statima", 5).stuff("ticket", 1).stuff("21_item", 4);
    // The returned function runs after this call has ended, so it holds its own copy of the
    // button's name.
    const auto tapping = [](std::string button) {
        return [=](TestStage& stage) {
            stage.open<BuyStaminaLayer>();
            stage.tap(button);
        };
    };
    return {{.name = "BuyGold", .reach = reach<BuyGoldLayer>, .player = tired},
            {.name = "BuyTicket", .reach = reach<BuyTicketLayer>, .player = tired},
            {.name = "BuyStamina", .reach = reach<BuyStaminaLayer>, .player = tired},
            {.name = "BuyStarStamina", .reach = reach<BuySStaminaLayer>},
            {.name = "BuyStaminaQuantity", .reach = tapping("btnBuy"), .player = tired}};
}

TEST(RisingPrice, SumsAndCapsByTier) {
    // With 2 already bought, the next one is the third. The next four cost 20 + 20 + 20 + 50 =
    // 110, as the sixth starts a new tier.
    const RisingPrice price{{{1, 10}, {3, 20}, {6, 50}}, 0, 2};
    EXPECT_EQ(price.ofNext(4), 110);
    // Each sum sits on or just under an edge: 19 misses the first 20, 109 misses the fourth by
    // one, and 560 is 60 for three plus ten at 50.
    for (const auto& [money, count] : {std::pair{19, 0}, {65, 3}, {109, 3}, {110, 4}, {560, 13}})
        EXPECT_EQ(price.affordable(money), count) << money;

    // A tier may cost nothing. In the first list 10 pays for the first purchase and the free
    // second to fourth. In the second list 20 pays for the first two, and as all later ones are
    // free there is no greatest count, which is told by nullopt.
    const RisingPrice freeInBetween{{{1, 10}, {2, 0}, {5, 10}}}, freeAtLast{{{1, 10}, {3, 0}}};
    EXPECT_EQ(freeInBetween.affordable(10), 4);
    EXPECT_EQ(freeAtLast.affordable(19), 1);
    EXPECT_EQ(freeAtLast.affordable(20), std::nullopt);
}

TEST(BuyGold, EachPurchaseYieldsAStepMore) {
    // Two were bought before, so the third purchase yields 100 + 2 * 7 = 114 and the following
    // ones 7 more each.
    EXPECT_EQ(goldYield({{"base_gold", 100}, {"tiems_add_gold", 7}}, 2, 3), 114 + 121 + 128);
}

TEST(BuyGold, TakesThePriceShownAndGivesTheGoldShown) {
    TestStage stage{account().vip(1).gold(0).coin(1000)};
    stage.open<BuyGoldLayer>();
    stage.tap("plus").tap("plus");
    // Read before the purchase, as these are the figures that the player agrees to. The picker
    // starts at 1, so two taps on plus make it 3.
    const int64_t price = std::stoll(stage.text("coinNum")), gold = std::stoll(stage.text("goldNum"));
    stage.tap("btnUse").settle();
    EXPECT_EQ(stage.savedCount("coin"), 1000 - price);
    // A purchase may pay out double. The toast then doesn't name the plain amount, so its absence
    // decides which sum to expect.
    const bool wasLucky = !stage.toasted("Gold received: " + std::to_string(gold));
    EXPECT_EQ(stage.savedCount("gold"), wasLucky ? 2 * gold : gold);
    EXPECT_EQ(stage.text("leftTimes"), "Left today: 1/4");
    EXPECT_EQ(stage.savedAccount().deeds.today["buy_gold"], 3);
}

TEST(BuyGold, StopsAtACapSilentlyAndThenSaysWhich) {
    // The same jump of ten is stopped by the day's limit in the first case and by the diamonds in
    // the second.
    for (const auto& [diamonds, cap, isLimit] : {std::tuple{1000, "4", true}, {20, "2", false}}) {
        TestStage stage{account().vip(1).coin(diamonds)};
        stage.open<BuyGoldLayer>();
        stage.tap("plusTen");
        EXPECT_EQ(stage.text("num"), cap);
        // A jump past the cap only lands on it. The single step beyond it is what brings up the
        // reason.
        EXPECT_FALSE(stage.isOpen<TipNode>() || stage.isOpen<NoCoinLayer>());
        stage.tap("plus");
        EXPECT_EQ(stage.text("btnNum/num"), cap);
        EXPECT_EQ(stage.isOpen<TipNode>(), isLimit);
        EXPECT_EQ(stage.isOpen<NoCoinLayer>(), !isLimit);
    }
}

TEST(BuyTicket, SellsNoneBeyondALoweredLimit) {
    TestStage stage{account().coin(1000).with([](Account& player) { player.today["buy_ticket_times"] = 5; })};
    stage.open<BuyTicketLayer>();
    EXPECT_EQ(stage.text("numNode/num"), "0");
    stage.tap("btnBuy").settle();
    EXPECT_TRUE(stage.toasted(getLanText("PackBatchUseTip2")));
    // The refusal happens on the screen: no purchase request has gone out at all.
    EXPECT_FALSE(stage.lastSent(Req::BuyBuyTicket).exists());
}

TEST(BuyTicket, SellsAgainWhenMidnightFindsItOpen) {
    TestStage stage{account().with([](Account& player) { player.today["buy_ticket_times"] = 99; })};
    stage.open<BuyTicketLayer>();
    // The screen stays open while the day passes, so the count must come back through the reply to
    // the request below, not by opening the layer anew.
    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1);
    EXPECT_EQ(stage.text("numNode/num"), "1");
}

TEST(BuyTicket, IsPaidForOnce) {
    walkOnABadLine({.player = account().vip(1).coin(100).stuff("ticket", 60),
                    .steps = {{.take = reach<BuyTicketLayer>}, {.take = [](TestStage& stage) { stage.tap("btnBuy"); }}},
                    .arrived = [](TestStage& stage) {
                        // One purchase costs 20 and brings 3 tickets. Charged twice at that price,
                        // the account would hold 60 coin and 66 tickets.
                        EXPECT_EQ(stage.savedCount("coin"), 80);
                        EXPECT_EQ(stage.savedCount("ticket"), 63);
                    }});
}

TEST(BuyStamina, RefillsUntilTheDaysLimit) {
    TestStage stage{account().coin(1000).stuff("statima", 0).stuff("21_item", 0)};
    stage.open<BuyStaminaLayer>();
    stage.tap("btnUse").settle();
    EXPECT_TRUE(stage.toasted(getLanText("notEnoughItem")));
    // The jump of ten is cut to what the day still allows, which spends 100 coin and brings 120
    // stamina.
    stage.tap("btnBuy").settle().tap("plusTen").tap("btnSure").settle();
    EXPECT_EQ(stage.savedCount("coin"), 900);
    EXPECT_EQ(stage.savedCount("statima"), 120);
    EXPECT_EQ(stage.text("timeLb"), "");

    // With the day's limit used up, the picker no longer opens and a tip takes its place.
    stage.tap("btnBuy").settle();
    EXPECT_FALSE(stage.isOpen<ShopItemInfo>());
    EXPECT_TRUE(stage.isOpen<TipNode>());
}

TEST(BuyStamina, SellsStarStaminaAtTheRisingPriceThatItShows) {
    TestStage stage{account().vip(3).coin(1000).stuff("StarStamina", 0)};
    stage.open<BuySStaminaLayer>();
    stage.tap("btnBuy").settle().tap("plusTen");
    const int64_t count = std::stoll(stage.text("picker/num")), price = std::stoll(stage.text("cost"));
    // With a single one the cost would not show whether rising prices are summed.
    EXPECT_GT(count, 1);
    stage.tap("btnSure").settle();
    EXPECT_EQ(stage.savedCount("StarStamina"), 10 * count);
    EXPECT_EQ(stage.savedCount("coin"), 1000 - price);
}

TEST(BuyStamina, UsesStarDewFromTheBag) {
    TestStage stage{account().stuff("22_item", 2).stuff("StarStamina", 0)};
    stage.open<BuySStaminaLayer>();
    stage.tap("btnUse").settle().tap("btnUse").settle();
    // Each use turns one item into 10, so two uses empty the bag and give 20.
    EXPECT_EQ(stage.savedCount("StarStamina"), 20);
    EXPECT_EQ(stage.savedCount("22_item"), 0);
}
