/*
 * Checks the top-up screen, its VIP pages and the server's rules behind both, mostly in the
 * default edition, where the game itself asks whether to buy and the order is credited without a
 * store. The tests tap as a player would, then compare what the screen shows with what the server
 * has saved. walkOnABadLine repeats a walk over a failing connection to show that nothing is paid
 * or credited twice. One test goes round the screen and sends the requests directly, so the
 * server's own refusals are seen as well.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Data/TopUp/ReplacementOrder.h"
#include "app/Language/Language.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/MainCity/Charge/ChargeLayer.h"
#include "engine/widgets/TableView.h"
#include "server/Call.h"
#include "server/families/awards/Rewards.h"

using namespace testing;
using Language::getLanText;

namespace {

const std::string smallPack = "com.example.threekingdoms.rd.199", pack = "com.example.threekingdoms.rd.999",
                  monthCard = "com.example.threekingdoms.rd.499";

void openScreen(TestStage& stage) {
    // Returns before the server has answered, so a caller can look at the state in between and
    // settle afterwards.
    open<ChargeLayer>(stage.scene());
}

// Where nobody takes money, the game itself asks.
Stage& buy(TestStage& stage, const std::string& product) {
    // The first tap brings up the question and the right button agrees; the left one would
    // decline. The result is not settled, so the caller decides how much time passes after the
    // purchase.
    return stage.tap(product).settle().tap("rightBtnNode");
}

}  // namespace

SCREENS(TopUp) {
    const auto withChannels = [](TestStage& stage) {
        // Platform and switch have to be set before the layer is opened, as it builds its channels
        // from them.
        the<MyApp>().MYPlatform = "android_qx";
        the<UserData>().setShowMorePayment(1);
        openScreen(stage);
    };
    return {{.name = "TopUp", .reach = openScreen, .player = account().vip(3)},
            {.name = "TopUpChannels", .reach = withChannels, .player = account().vip(16)},
            {.name = "TopUpPrivileges",
             .reach = [](TestStage& stage) { open<ChargeLayer>(stage.scene(), 5); },
             .player = ScreenRow::wellOff().vip(5)}};
}

TEST(TopUp, TheDefaultEditionIsCreditedOnceByItsOrder) {
    walkOnABadLine({.player = account().coin(0),
                    .steps = {{openScreen}, {[](TestStage& stage) { buy(stage, pack); }}},
                    .arrived = [](TestStage& stage) {
                        // 600 diamonds and, for the first purchase, 600 more. A repeated request
                        // after a lost reply must not make this 2400.
                        EXPECT_EQ(stage.savedCount("coin"), 1200);
                        EXPECT_EQ(stage.text("vipFigure"), "100/500");  // 600 less 60, 240 and 200: no bonus counts
                        EXPECT_EQ(the<UserData>().getUserInfo().viplv_, 3);
                        EXPECT_EQ(the<UserData>().getUserInfo().has_charged_, 1);
                        // The first-purchase offer is used up, so the description now names the
                        // bonus of 30 for the next one.
                        EXPECT_EQ(stage.text(pack + "/description"), getLanText("ChargeTip3", 30));
                    }});
}

TEST(TopUp, TheListRestsAfterATapAndARunningCardIsNotSoldAgain) {
    // The player has charged before, yet the first purchase of this pack still counts double
    // below. That bonus goes by product, not by this property.
    TestStage stage{account().coin(0).with([](Account& player) { player.property.has_charged = 2; })};
    stage.open<ChargeLayer>();
    stage.tap(smallPack).settle();
    EXPECT_THAT(stage.text("myContent"), HasSubstr("120 Diamonds for $1.99"));
    stage.tap("leftBtnNode").settle();
    EXPECT_FALSE(stage.lastSent(Req::MainCreate_Order).exists());
    // The second tap comes one second after the purchase and is ignored, so no question appears.
    // After 1 + 1.1 seconds the list answers again.
    buy(stage, smallPack).wait(1).tap(smallPack).wait(1.1);
    EXPECT_EQ(stage.savedCount("coin"), 240);
    EXPECT_FALSE(stage.shows("rightBtnNode"));
    buy(stage, smallPack).wait(2.1);
    buy(stage, monthCard).wait(2.1);
    // 240 for the first small pack, a plain 120 for the second, and 300 for the card.
    EXPECT_EQ(stage.savedCount("coin"), 240 + 120 + 300);
    EXPECT_EQ(stage.text(monthCard + "/description"), getLanText("ChargeTip6", 29));
    EXPECT_EQ(stage.savedAccount().property.has_charged, 2);

    // Empties the list of sent requests, so the check below speaks only of this tap: a running
    // card is turned down without asking the server.
    stage.takeSent();
    stage.tap(monthCard).settle();
    EXPECT_TRUE(stage.toasted(getLanText("haveBuy")));
    EXPECT_THAT(stage.takeSent(), IsEmpty());
}

TEST(TopUp, WhatRestsWhileItIsOpenGoesOnAfterARefusedStart) {
    TestStage stage{account()};
    stage.fail(Req::MainGetChargeInfo, Fault::refuse(5));
    openScreen(stage);
    // Opening the layer holds back broadcasts and product saving at once, before any reply. When
    // the refused start closes the layer, both must be released, or they would stay off for the
    // rest of the game.
    EXPECT_TRUE(the<TeamHttpComm>().broadcastDisable.held());
    EXPECT_FALSE(the<ReplacementOrder>().getOpenSaveProduct());
    stage.settle();
    EXPECT_FALSE(stage.isOpen<ChargeLayer>());
    EXPECT_FALSE(the<TeamHttpComm>().broadcastDisable.held());
    EXPECT_TRUE(the<ReplacementOrder>().getOpenSaveProduct());
}

TEST(TopUp, AChosenChannelIsPricedAndOrderedButNotCredited) {
    TestStage stage{account().coin(0)};
    the<MyApp>().MYPlatform = "android_qx";
    stage.open<ChargeLayer>();
    EXPECT_EQ(stage.text(pack + "/price"), "NT$300");
    // With a channel chosen, the tap orders at once without the game's own question. Price and
    // order both follow the channel, and no diamonds come until somebody reports a payment.
    stage.tap("alipay").settle().tap(pack).settle();
    EXPECT_EQ(stage.text(pack + "/price"), "¥65");
    EXPECT_EQ(stage.lastSent(Req::MainCreate_Order)["channel"], "alipay");
    EXPECT_EQ(stage.savedCount("coin"), 0);
}

TEST(TopUp, ProductsAreFiledByChannelAndAnUnsaidPurchaseCountsBothWays) {
    TestStage stage{account()};
    stage.server().serve(Req::MainGetChargeInfo, [](Call& call) {
        // None of the products says whether it was bought before. For the bonus that counts as
        // bought, so the text offers 2 and not 9. For the card it counts as not bought, so it can
        // still be ordered. The unknown channel "barter" is dropped, and a next level of -1 means
        // that the top is reached.
        call.data = Json::parse(R"({"charge_info": {"next_viplv": -1, "charge_item_info": [
            {"id": "pack", "channel": "appstore", "first_extra_coin": 9, "nonfirst_extra_coin": 2},
            {"id": "stray", "channel": "barter"},
            {"id": "card", "channel": "appstore", "reward_type": "year"}]}})");
    });
    stage.open<ChargeLayer>();
    EXPECT_THAT(the<ChargeData>().getChargeItemInfo("barter"), IsEmpty());
    EXPECT_TRUE(stage.shows("topLevel") && !stage.shows("vipFigure"));
    EXPECT_EQ(stage.text("pack/description"), getLanText("ChargeTip3", 2));
    stage.tap("card").settle();
    EXPECT_EQ(stage.lastSent(Req::MainCreate_Order)["item_id"], "card");
}

TEST(VipPages, StartAtTheFirstLevelAndWrapRound) {
    TestStage stage{account()};
    stage.setTable("vipdescconfig", R"({"1": {"0": "a", "1": ["b", "c"], "3": "d"}})");
    stage.open<ChargeLayer>();
    stage.tap("btnToggle").settle();
    EXPECT_EQ(stage.text("vipHeader"), "VIP1");
    EXPECT_THAT(stage.all<TableView>(), Contains(testing::Property(&TableView::rows, 2)));
    // Left from the first page wraps to the last. The drag to the left then wraps forward to VIP1,
    // and the right button goes on to VIP2. Toggling away and back keeps that page.
    stage.tap("btnLeft").wait(0.5);
    EXPECT_EQ(stage.text("vipHeader"), "SVIP");
    stage.drag({800, 350}, {500, 350}).wait(0.5).tap("btnRight").wait(0.5);
    stage.tap("btnToggle").settle().tap("btnToggle").settle();
    EXPECT_EQ(stage.text("vipHeader"), "VIP2");
}

TEST(VipPages, APackNeedsItsLevelAndItsPrice) {
    // Level 3 is above the player's 2, and the level 2 pack costs 40, one more than the 39 in
    // hand. Both are stopped in the game before a request is sent.
    for (const auto& [level, toast] : {std::pair{3, "noPowerGet"}, {2, "T_noCoin"}}) {
        TestStage stage{account().vip(2).coin(39)};
        stage.open<ChargeLayer>(level);
        stage.tap("btnBuyPack").settle();
        EXPECT_TRUE(stage.toasted(getLanText(toast)));
        EXPECT_FALSE(stage.lastSent(Req::MainBuy_VipPack).exists());
    }
}

TEST(VipPages, APackIsBoughtOnceAtThePriceShown) {
    walkOnABadLine({.player = account().vip(2).coin(40).gold(0),
                    .steps = {{[](TestStage& stage) { open<ChargeLayer>(stage.scene(), 2); }},
                              {[](TestStage& stage) { stage.tap("btnBuyPack"); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_EQ(stage.text("packPrice"), "40");
                        EXPECT_EQ(stage.savedCount("coin"), 0);
                        EXPECT_EQ(stage.savedCount("gold"), 30000);
                        EXPECT_TRUE(stage.shows("boughtMark") && !stage.shows("btnBuyPack"));
                        // A new login fetches the pack's state from the server, which shows that
                        // the purchase was saved and not only marked on the screen.
                        stage.logInAgain();
                        EXPECT_EQ(the<ChargeData>().getVipPackInfo()["2"]["can_buy"], 2);
                    }});
}

TEST(TopUp, TheServerRefusesWhatTheScreenWouldNotSend) {
    struct Sender final : RequestTarget {
        void cbRefused(Request) override { ++refusals; }
        size_t refusals = 0;
    } sender;
    TestStage stage{account().vip(1).coin(1000).with(
        [](Account& player, const Content& content) { startCard(player, content, "month"); })};
    // This purchase is allowed and costs 20, which leaves 980 of the 1000. It also makes the first
    // case below a second purchase of the same pack.
    sender.send(Req::MainBuy_VipPack, {{"vip", 1}}, anyPrice);
    // In order: a pack already bought, one above the player's level, a level without a pack, an
    // unknown product, a known product in an unknown channel, and a card that is still running.
    const std::pair<Request, Json> cases[]{
        {Req::MainBuy_VipPack, {{"vip", 1}}},
        {Req::MainBuy_VipPack, {{"vip", 2}}},
        {Req::MainBuy_VipPack, {{"vip", 0}}},
        {Req::MainCreate_Order, {{"item_id", "nothing"}, {"channel", "appstore"}}},
        {Req::MainCreate_Order, {{"item_id", pack}, {"channel", "barter"}}},
        {Req::MainCreate_Order, {{"item_id", monthCard}, {"channel", "appstore"}}},
    };
    // Settling before each send lets the previous reply arrive first, so that each refusal is
    // counted by itself.
    for (const auto& [request, fields] : cases) stage.settle(), sender.send(request, fields, anyPrice);
    stage.settle();
    EXPECT_EQ(sender.refusals, std::size(cases));
    EXPECT_EQ(stage.savedCount("coin"), 980);
}

TEST(TopUp, OpensFromTheCity) {
    CityStage stage;
    stage.tap("btnCoin").settle();
    EXPECT_TRUE(stage.shows(pack));
}
