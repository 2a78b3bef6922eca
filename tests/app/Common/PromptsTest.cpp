/*
 * Tests what a player meets when something is lacking: the top-up prompts, paid actions, the
 * resource check, jumps to features and the power banner. Most tests open the bare Vendor screen
 * as host, call the function on it, and read the prompt or toast that appears. Payments run
 * against the stage's server, whose saved diamond count decides whether one was made. The table at
 * the end lists the same prompts as screens to be reached.
 */
#include <gmock/gmock.h>

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/PowerBanners.h"
#include "app/Common/Prompts/JumpFunction.h"
#include "app/Common/Prompts/NoCoinLayer.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Openers.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "server/Purchases.h"

using namespace ComFunc;
using testing::ElementsAre;

namespace {

constexpr int topVip = 16;

// An empty screen that serves as the host which prompts and requests need.
struct Vendor final : CLayerBase {};

// Leaves the top-up screen, or whatever else has opened, as its close button would.
void closeAllBut(TestStage& stage, const CLayerBase& host) {
    stage.settle();
    for (CLayerBase* screen : stage.all<CLayerBase>())
        if (screen != &host) screen->deleteMe();
    stage.settle();
}

// Names the open prompt: "vip" or "plain" for the two top-up layers, the text itself for a tip,
// and an empty string when none of them is open.
std::string promptOn(TestStage& stage) {
    if (stage.isOpen<NoCoinVipLayer>()) return "vip";
    if (stage.isOpen<NoCoinLayer>()) return "plain";
    return stage.isOpen<TipNode>() ? stage.text("myContent") : "";
}

// Tickets cost 20, 20 and 40 diamonds; VIP level 2 may buy three times a day.
PaidAction tickets() {
    return {.kind = "ticket", .question = "Pay %d? %d left", .request = Req::BuyBuyTicket, .data = {{"num", 1}}};
}

// Has to run before a ticket is bought, as it gives the stage's server its answer to the request.
// One call may ask for 1 to 9 tickets.
void sellTickets(TestStage& stage) {
    stage.server().serve(Req::BuyBuyTicket,
                         [](Call& call) { buyDaily(call, PurchaseKind::of("ticket"), call.count("num", 1, 9)); });
}

// A screen whose button "buy" sells a ticket at one tap.
void openVendor(TestStage& stage, Callback<Shown> then = {}) {
    sellTickets(stage);
    auto& host = stage.open<Vendor>();
    auto& button = host.add<UIButtonEx>(anniu(2));
    button.name = "buy";
    button.pos = GS_SCREEN_CENTER;
    button.onClick = [&host, then] {  // what is sent twice is no equal request
        // A tap made while the first request is still under way carries different data. It
        // therefore cannot be dropped merely for being equal to the first, and pay itself has to
        // hold it back.
        const bool again = host.isSending(Req::BuyBuyTicket);
        pay(host,
            {.kind = "ticket", .request = Req::BuyBuyTicket, .data = {{"num", 1}, {"again", again}}, .then = then});
    };
}

// The number already bought today sets both the next price and what is left: after two, the third
// costs 40 and is the last at VIP 2.
TestAccount whoHasBought(int times, int64_t diamonds) {
    return account().vip(2).coin(diamonds).with([times](Account& player) { player.today["buy_ticket_times"] = times; });
}

}  // namespace

TEST(TopUpPrompt, FollowsTheLackAndTheVipLevel) {
    struct Case {
        int vip;
        Lack lack;
        // Default arguments do not work through a function pointer, so the loop passes all four.
        bool (*jump)(Mortal&, Lack, Callback<>, Callback<>);
        std::string prompt, yes, no;
    };
    TestStage stage{account()};
    // At the top VIP level the plain prompt replaces the VIP one, and a lack of purchases with a
    // level asks with a text that names it. The last two strings are the nodes tapped to accept
    // and to refuse.
    const Case cases[]{
        {3, Lack::diamonds, jumpToCharge, "vip", "node_coin", "closeBtnNode"},
        {topVip, Lack::diamonds, jumpToCharge, "plain", "node_coin", "closeBtnNode"},
        {3, {Lack::purchases, 5}, jumpToCharge, getLanText("ComFuncVipUPTimes", 5), "rightBtnNode", "leftBtnNode"},
        {3, Lack::diamonds, jumpToChargeLoong, getLanText("T_noCoin"), "rightBtnNode", "closeBtnNode"},
    };
    auto& host = stage.open<Vendor>();
    for (const Case& c : cases)
        for (const bool topsUp : {true, false}) {
            the<UserData>().getUserInfo().viplv_ = c.vip;
            std::string heard;
            EXPECT_FALSE(c.jump(
                host, c.lack, [&] { heard += "done "; }, [&] { heard += "after"; }));
            EXPECT_EQ(promptOn(stage), c.prompt);
            stage.settle().tap(topsUp ? c.yes : c.no);
            closeAllBut(stage, host);
            EXPECT_EQ(heard, topsUp ? "done after" : "after") << c.prompt;
        }

    // Without a VIP level to name, a lack of purchases brings just a toast, and the jump returns
    // true, where the rows above return false.
    EXPECT_TRUE(jumpToChargeXuMing(host, Lack::purchases, {}, 2) && stage.toasted(getLanText("ComFuncDayTimeOver2")));
    EXPECT_TRUE(jumpToChargeLoong(host, Lack::purchases) && stage.toasted(getLanText("ComFuncDayTimeOver")));
    EXPECT_EQ(promptOn(stage), "");
}

TEST(TopUpPrompt, ShowsTheFirstGiftsOrTheNextPack) {
    TestStage stage{account().vip(3)};
    // Gives the title followed by the icons' ids, and closes the prompt so that the next call
    // finds no icons of this one.
    const auto offered = [&] {
        auto& prompt = stage.open<NoCoinVipLayer>();
        std::vector<std::string> texts{stage.text("text_title")};
        for (const ComStuffHead* icon : stage.all<ComStuffHead>()) texts.push_back(icon->stuffInfo().myId_);
        prompt.deleteMe();
        return texts;
    };
    UserModule& user = the<UserData>().getUserInfo();
    user.has_charged_ = 0;
    EXPECT_THAT(offered(),
                ElementsAre(getLanText("NoCoinVipLayerTips3"), "19_card_patch", "23_item", "statima", "gold"));
    user.has_charged_ = 2;
    // At VIP 3 the title names the next level, 4.
    EXPECT_THAT(offered(), ElementsAre(getLanText("NoCoinVipLayerTips4", 4), "gold", "ticket"));
}

TEST(TopUpPrompt, PromisesWhatTheFirstTopUpBrings) {
    TestStage stage{account()};
    stage.open<NoCoinVipLayer>();
    Amounts promised, given;
    // An icon has to show the full amount of its id, since the award side adds up an id that
    // occurs in several entries.
    for (const ComStuffHead* icon : stage.all<ComStuffHead>()) promised[icon->stuffInfo().myId_] = icon->num();
    stage.server().withWorld([&](World& world) {
        for (const Json& entry : world.content.own("first_charge").items())
            for (const auto& [id, count] : entry["award"].members()) given[id] += count.toInt();
    });
    EXPECT_EQ(promised, given);
}

TEST(PaidAction, AsksNobodyWhoMayBuyNoMore) {
    struct Case {
        int bought, diamonds;
        bool asksOnlyWhoCanPay;
        std::string question, prompt;
        int64_t paid;
    };
    const std::string noMore = "Your VIP level doesn't allow more of these a day. VIP 3 does.";
    // The third ticket costs 40: with 40 diamonds it is paid, with 39 the top-up prompt follows
    // the question or, if only those who can pay are asked, replaces it. After three tickets the
    // limit is reported first, even to a player with no diamonds.
    const Case cases[]{
        {2, 40, false, "Pay 40? 1 left", "", 40},
        {2, 39, false, "Pay 40? 1 left", "vip", 0},
        {2, 39, true, "", "vip", 0},
        {3, 0, false, "", noMore, 0},
        {3, 0, true, "", noMore, 0},
    };
    for (const Case& c : cases) {
        TestStage stage{whoHasBought(c.bought, c.diamonds)};
        sellTickets(stage);
        PaidAction action = tickets();
        bool wentOn = false;
        action.asksOnlyWhoCanPay = c.asksOnlyWhoCanPay;
        action.then = [&](Shown) { wentOn = true; };
        pay(stage.open<Vendor>(), action);
        if (!c.question.empty()) {
            EXPECT_EQ(promptOn(stage), c.question);
            stage.settle().tap("rightBtnNode");
        }
        stage.settle();
        EXPECT_EQ(promptOn(stage), c.prompt);
        EXPECT_EQ(stage.savedCount("coin"), c.diamonds - c.paid);
        // The callback runs exactly when something was paid, and then one request has gone out;
        // otherwise none has.
        EXPECT_TRUE(wentOn == (c.paid > 0) && stage.takeSent().size() == size_t(wentOn));
    }
}

TEST(PaidAction, PaysOnceOnABadLine) {
    walkOnABadLine(
        {.player = whoHasBought(0, 100),
         .steps = {{[](TestStage& stage) { openVendor(stage); }}, {[](TestStage& stage) { stage.tap("buy"); }}},
         .arrived = [](TestStage& stage) { EXPECT_EQ(stage.savedCount("coin"), 80); }});
}

TEST(PaidAction, QuickTapsPayOnceThoughTheFirstIsAnswered) {
    TestStage stage{whoHasBought(0, 100)};
    int paid = 0;
    openVendor(stage, [&](Shown) { ++paid; });
    // The taps come at 1.0, 1.35 and 1.55. The later two are too close to the one before to count,
    // even when the first purchase has been answered.
    for (const double since : {1.0, 0.35, 0.2}) stage.wait(since).tap("buy");
    stage.settle();
    EXPECT_TRUE(stage.savedCount("coin") == 80 && paid == 1);
    // After half a second's rest a tap counts as a new purchase, and the second ticket costs 20
    // again.
    stage.wait(0.5).tap("buy").settle();
    EXPECT_TRUE(stage.savedCount("coin") == 60 && paid == 2);
}

TEST(PaidAction, TheServerSumsThePricesAndKeepsTheLimit) {
    TestStage stage{whoHasBought(1, 500)};
    sellTickets(stage);
    auto& host = stage.open<Vendor>();
    // One of three is bought. Asking for 3 exceeds the two left and costs nothing, asking for 2
    // takes 20+40=60 and leaves 440, and one more is over the limit.
    for (const auto& [count, left] : {std::pair{3, 500}, {2, 440}, {1, 440}}) {
        // The 1000 sent along as shown has no effect on what the server takes.
        host.send(Req::BuyBuyTicket, {{"num", count}}, Shown{1000});
        stage.settle();
        EXPECT_EQ(stage.savedCount("coin"), left);
    }
}

TEST(Shortfall, IsFoundAndLeavesTheWayToCloseTheScreens) {
    TestStage stage{account().gold(100).stuff("7_item", 2)};
    auto& host = stage.open<Vendor>();
    int closed = 0;
    // True means that something is lacking, here the third 7_item. Having exactly the required
    // amount is enough, as the next check shows.
    EXPECT_TRUE(checkRes(host, {{"gold", 100}, {"7_item", 3}}));
    closeAllBut(stage, host);
    EXPECT_FALSE(checkRes(host, {{"gold", 100}, {"7_item", 2}}, [&] { ++closed; }));
    // The check stored its callback as the way to close the screens. It runs while the host lives,
    // but not after deleteMe, so the count stays at 1.
    getClearCityFunc()();
    host.deleteMe();
    getClearCityFunc()();
    EXPECT_EQ(closed, 1);
}

TEST(JumpFunction, AClosedFeatureToastsAndIsNotDone) {
    TestStage stage{account().lv(20)};
    UserModule& user = the<UserData>().getUserInfo();
    // Tells whether the jump went through, judged by its callback and not by a return value.
    const auto jumps = [](std::string_view type) {
        bool done = false;
        jumpFunction(type, [&] { done = true; });
        return done;
    };
    const std::pair<std::string, std::string> refusals[]{
        {"warTime", getLanText("WPvp8", 45, 5)},
        {"chaosTime", getLanText("WPvp8", 60, 15)},
        {"unionItem", getLanText("ComFuncJoinGuild")},
        {"weapon_gacha", getLanText("ComFuncHeroLvOpen", 25)},
    };
    for (const auto& [type, toast] : refusals) EXPECT_TRUE(!jumps(type) && stage.toasted(toast)) << type;
    // An unknown type is simply not done.
    EXPECT_FALSE(jumps("moon"));
    // With the guide's next step set to pvp, the jump there does not happen, while the other jumps
    // below still do.
    user.next_guide_step_ = int(Feature::pvp);
    EXPECT_FALSE(jumps("pvp"));
    EXPECT_TRUE(jumps("buy_gold"));
    EXPECT_TRUE(jumps("elite_dungeon") && the<JumpFunc>().jumpElite);
}

TEST(PowerBanner, ShowsTheOldPowerAndTheChangeForAMoment) {
    TestStage stage;
    showFightPowerChange(1500, 1200, PowerOf::hero);
    EXPECT_EQ(powerBanners(stage), "1500-300");
    EXPECT_NEAR(stage.wait(0.6).get("powerBanner").pos.y, 680, 0.1);
    // After 1.3 in all the banner has removed itself.
    EXPECT_FALSE(stage.wait(0.7).find("powerBanner"));
}

SCREENS(Prompts) {
    const auto lacking = [](Lack lack) { return [lack](TestStage& stage) { jumpToCharge(stage.scene(), lack); }; };
    // Having charged before switches the VIP prompt from the first gifts to the next pack, so the
    // rows with and without patron show its two forms.
    const auto patron = [](Account& player) {
        player.property.has_charged = 2;
        player.property.this_viplv_now_coin = 180;
    };
    return {
        {.name = "NoCoin", .reach = lacking(Lack::diamonds), .player = account().vip(topVip)},
        {.name = "NoCoinVip-first", .reach = lacking(Lack::diamonds), .player = account()},
        {.name = "NoCoinVip", .reach = lacking(Lack::diamonds), .player = account().vip(3).with(patron)},
        {.name = "NoPurchases", .reach = lacking({Lack::purchases, 5})},
        {"TopUpOffer", [](TestStage&) { jumpToChargeWithContent("VIP 9 may skip this battle.", "Top up"); }},
        {"PowerBanner", [](TestStage&) { showFightPowerChange(128'450, 131'020, PowerOf::leader); },
         ScreenRow::byItself, 0.6},
    };
}
