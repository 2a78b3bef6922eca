/*
 * Tests the draws of the tavern, the weapon chest and the featured hero, from the price on the
 * button to the saved account. Some tests go through the screens with taps; others call ask(),
 * which sends a request directly and waits, so that the client's data holds the reply before a
 * screen opens or a result is read. The clock is moved by adding seconds to its played time, which
 * brings back free draws, new days and the end of a week. Where a double payment matters, the
 * request log is emptied first and the draw requests in it are counted, or the balance is
 * compared.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/KillGeneralBoxInfo.h"
#include "app/Common/Awards/PrayGodShowLayer.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/Draws/PrayGodOrderData.h"
#include "app/Data/Draws/WeaponGachaData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/PrayGod/DrawSequence.h"
#include "app/scenes/UI/MainCity/PrayGod/PayGodAwardListLayer.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayGodLayer.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayGodOrderLayer.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayOrderShow.h"
#include "app/scenes/UI/MainCity/PrayGod/WeaponGachaLayer.h"
#include "rules/Calendar.h"
#include "server/Account.h"
#include "server/GameServer.h"

using Language::getLanText;
using testing::ElementsAre;

namespace {

// The sender is local, so the reply has to arrive during settle(), before it goes out of scope. If
// its callback is not called, the result is an empty Json. Passing anyPrice means that no shown
// price is needed.
Json ask(TestStage& stage, Request request, const Json& fields = {}) {
    struct Sender : RequestTarget {
        Json reply;
        void cbRequest(Request, const Json& result) override { reply = result; }
    } sender;
    sender.send(request, fields, anyPrice);
    stage.settle();
    return sender.reply;
}

// Boxes are numbered 1 for gold, 2 for diamonds and 3 for the week's draw. In the later node names
// a second digit follows: "21" is one draw from box 2 and "22" is ten. The wait lets the box
// finish opening before its buttons are tapped.
void openBox(TestStage& stage, int box) {
    stage.open<PrayGodLayer>();
    stage.tap("gachaBtnNode" + std::to_string(box)).wait(1.7);
}

// Taps through the sequence and its reveals, until that node shows.
void watchUntil(TestStage& stage, std::string_view name) {
    // Gives up after 200 taps, about a minute of stage time. The ASSERT below leaves just this
    // helper, so after a failure the calling test still runs on.
    for (int i = 0; i < 200 && !stage.shows(name); ++i) stage.tap(Point{100, 300}).wait(0.3);
    stage.wait(0.3);
    ASSERT_TRUE(stage.shows(name));
}

// The info is asked for first, so that the screen has the current hero and ranking when it is
// built.
void openFeatured(TestStage& stage) {
    ask(stage, Req::gachaLimitGachaInfo);
    stage.open<PrayGodOrderLayer>();
}

std::vector<std::string> idsOf(const PoolTab& tab) {
    std::vector<std::string> ids;
    for (const StuffInfo& stuff : tab.entries) ids.push_back(stuff.myId_);
    return ids;
}

}  // namespace

SCREENS(Draws) {
    const auto pool = [](DrawPool which) {
        return [which](TestStage& stage) { open<PayGodAwardListLayer>(stage.scene(), which); };
    };
    // A tenfold draw beforehand gives the featured screens points and a rank to show.
    const auto ranked = [](TestStage& stage) { ask(stage, Req::gachaLimitGacha, {{"is_ten", true}}); };
    return {
        {.name = "Tavern", .reach = [](TestStage& stage) { open<PrayGodLayer>(stage.scene()); }},
        {.name = "TavernBoxes",
         .reach = [](TestStage& stage) { openBox(stage, 1), stage.tap("gachaBtnNode2").tap("gachaBtnNode3"); },
         .player = ScreenRow::wellOff().vip(6)},
        {.name = "TavernOrders",
         .reach = [](TestStage& stage) { openBox(stage, 2), stage.tap("gachaBtnNodeAfter22"); },
         .player = ScreenRow::wellOff().stuff("97_item", 2)},
        {.name = "TavernTen",
         .reach =
             [](TestStage& stage) {
                 // Gold and diamond draws take 9 for ten and 0 for one, while weapon and featured
                 // draws take true or false.
                 ask(stage, Req::GachaCoinGacha, {{"is_ten", 9}});
                 open<PrayOrderShow>(stage.scene());
                 watchUntil(stage, "surBtnNode");
             },
         .wayOut = "surBtnNode",
         .lookAfter = 4},
        {.name = "HeroPool", .reach = pool(DrawPool::coin)},
        {.name = "WeaponPool", .reach = pool(DrawPool::weapon)},
        {.name = "FeaturedDraw",
         .reach = [=](TestStage& stage) { ranked(stage), open<PrayGodOrderLayer>(stage.scene()); }},
        {.name = "FeaturedRewards",
         .reach =
             [=](TestStage& stage) {
                 ranked(stage);
                 stage.open<PrayGodOrderLayer>();
                 stage.tap("Image_3");
             }},
        {.name = "FeaturedRanking",
         .reach = [=](TestStage& stage) { ranked(stage), open<PrayOrderJiFenNode>(stage.scene()); }},
        {.name = "ChestBubble",
         .reach =
             [](TestStage& stage) {
                 open<KillGeneralBoxInfo>(stage.scene(), Json{{"gold", 5000}, {"5_item", 3}});
             },
         .wayOut = ScreenRow::outside,
         .player = account().vip(12)},
        {.name = "WeaponDraw", .reach = [](TestStage& stage) { open<WeaponGachaLayer>(stage.scene()); }},
        {.name = "WeaponDrawTen",
         .reach =
             [](TestStage& stage) {
                 ask(stage, Req::WeaponGacha, {{"is_ten", true}});
                 open<WeaponGachaShow>(stage.scene());
             },
         .wayOut = "btnSure",
         .lookAfter = 4},
    };
}

TEST(Tavern, ATenfoldDrawIsPaidOnceAndAllOfItIsShown) {
    const auto watch = [](TestStage& stage) { watchUntil(stage, "againNode"); };
    // A step's "again" is the way to repeat it when the line has failed. It taps only while
    // proNode shows, so that a draw already under way is not ordered a second time. Ten draws cost
    // 90'000 of the 100'000 gold.
    walkOnABadLine({.player = account().gold(100'000),
                    .steps = {{[](TestStage& stage) { openBox(stage, 1); }},
                              {.take = [](TestStage& stage) { stage.tap("gachaBtnNodeAfter12"); },
                               .again =
                                   [](TestStage& stage) {
                                       if (stage.shows("proNode")) stage.tap("gachaBtnNodeAfter12");
                                   }},
                              {watch}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_EQ(stage.savedCount("gold"), 10'000);
                        EXPECT_EQ(stage.get("results").children().size(), 10u);
                        EXPECT_TRUE(stage.shows("closeBtnNode"));
                    }});
}

TEST(Tavern, ADiamondDrawTakesWhatItHasShownOnce) {
    int64_t price = 0;
    // Reads the price off the button right before each tap. The variable is captured by reference,
    // also through the copy in "again", so the final check sees the price of the last tap.
    const auto draw = [&](TestStage& stage) {
        price = Json(stage.text("moneyNumAfter22")).toInt();
        stage.tap("gachaBtnNodeAfter22");
    };
    walkOnABadLine({.player = account().coin(10'000),
                    .steps = {{[](TestStage& stage) { openBox(stage, 2); }},
                              {.take = draw,
                               .again =
                                   [=](TestStage& stage) {
                                       if (stage.shows("proNode")) draw(stage);
                                   }}},
                    .arrived = [&](TestStage& stage) { EXPECT_EQ(stage.savedCount("coin"), 10'000 - price); }});
}

TEST(Tavern, TakesNoDiamondUnaskedWhileAnOrderIsAsGood) {
    // The columns are the button, the Recruit Orders, the Grand Recruit Orders and the offer
    // expected. One draw accepts a Recruit Order but not a grand one. Ten draws prefer a single
    // grand order, then ten plain ones; nine are too few and lead to no question.
    const std::tuple<const char*, int, int, const char*> cases[] = {{"21", 2, 0, "Recruit Order x2"},
                                                                    {"21", 0, 1, ""},
                                                                    {"22", 10, 1, "Grand Recruit Order x1"},
                                                                    {"22", 10, 0, "Recruit Order x10"},
                                                                    {"22", 9, 0, ""}};
    for (const auto& [draw, orders, grandOrders, offered] : cases) {
        SCOPED_TRACE(testing::Message() << draw << " with " << orders << " and " << grandOrders);
        TestStage stage{account().coin(10'000).stuff("96_item", orders).stuff("97_item", grandOrders)};
        ask(stage, Req::GachaCoinGacha, {{"is_ten", 0}});  // the free one
        // Fetches the state after the free draw, so that the box opens with a price on its button.
        ask(stage, Req::GachaGetGachaInfo);
        openBox(stage, 2);
        const std::string button = std::string("gachaBtnNodeAfter") + draw,
                          price = stage.text(std::string("moneyNumAfter") + draw);
        if (*offered) {
            const int64_t before = stage.savedCount("coin");
            stage.tap(button).settle();
            EXPECT_EQ(stage.text("myContent"), formatText("In your bag: %s.\nDraw without diamonds?", offered));
            // Closing the question is no answer: nothing is paid, and the next tap has to ask
            // again.
            stage.tap("TipNode/closeBtnNode").settle().tap(button).settle();
            EXPECT_EQ(stage.savedCount("coin"), before);
            EXPECT_EQ(stage.text("leftBtnNode"), "Pay " + price);
            // Empties the log, so that the count at the end covers just the tap that pays.
            stage.takeSent();
            stage.tap("leftBtnNode").settle();
        } else {
            stage.takeSent();
            stage.tap(button).settle();
        }
        EXPECT_EQ(std::ranges::count(stage.takeSent(), Req::GachaCoinGacha, &TestStage::Sent::request), 1);
    }
}

TEST(Tavern, OrdersDrawInPlaceOfDiamondsAtOneTapOnUse) {
    // One draw uses one of the ten orders. Ten draws use all ten Recruit Orders, or a single grand
    // one, which leaves 9.
    for (const auto& [draw, order, left] :
         {std::tuple{"21", "96_item", 9}, {"22", "96_item", 0}, {"22", "97_item", 9}}) {
        SCOPED_TRACE(std::string(draw) + " for " + order);
        TestStage stage{account().coin(0).stuff(order, 10)};
        ask(stage, Req::GachaCoinGacha, {{"is_ten", 0}});  // the free one
        ask(stage, Req::GachaGetGachaInfo);
        openBox(stage, 2);
        const std::string toGo = stage.text("timeTextAfter21");
        // The first of the two tries is refused and must cost no order; the second goes through.
        // With no diamonds in the account, nothing else could pay for it.
        stage.fail(Req::GachaCoinGacha, Fault::refuse(5));
        for (int tries = 0; tries < 2; ++tries)
            stage.settle().tap(std::string("gachaBtnNodeAfter") + draw).settle().tap("rightBtnNode").wait(0.5);
        watchUntil(stage, "surBtnNode");
        stage.tap("surBtnNode").settle().wait(1);
        EXPECT_EQ(stage.savedCount(order), left);
        // One draw moves the countdown to the rare hero, while ten go once round and leave the
        // same text. The button is compared as a string because two char pointers would compare
        // addresses.
        EXPECT_EQ(stage.text("timeTextAfter21") == toGo, draw == std::string("22")) << "a rare hero comes every ten";
    }
}

TEST(Tavern, ATapThatHurriesADrawBuysNoOther) {
    TestStage stage{account().coin(10'000)};
    openBox(stage, 2);
    stage.takeSent();
    stage.tap("gachaBtnNodeAfter21");
    watchUntil(stage, "againNode");
    // The button has just appeared under a finger that was still hurrying the sequence, so this
    // tap must not count as an order.
    stage.tap("againBtnNode").settle();
    EXPECT_EQ(std::ranges::count(stage.takeSent(), Req::GachaCoinGacha, &TestStage::Sent::request), 1);
}

// "Draw 10" comes to lie where "View" was.
TEST(Tavern, MoreTapsOnViewBuyNothingButDrawOneIsReady) {
    for (const Request request : {Req::GachaGoldGacha, Req::GachaCoinGacha, Req::GachaVipGacha})
        for (const auto& [taps, pause] : {std::pair{5, 0.25}, {2, 0.35}, {2, 0.5}, {2, 0.85}}) {
            SCOPED_TRACE(testing::Message() << int(request) << ": " << taps << " taps, each after " << pause);
            TestStage stage{account().vip(6).gold(1'000'000).coin(10'000)};
            stage.open<PrayGodLayer>();
            const std::string box = request == Req::GachaGoldGacha ? "1" : request == Req::GachaCoinGacha ? "2" : "3";
            // The point is taken before the first tap, because the later taps must hit the same
            // place whatever lies there by then.
            const Point view = Stage::middleOf(stage.get("gachaBtnNode" + box));
            // Each call empties the log, so the second count does not include what the first has
            // seen.
            const auto draws = [&] { return std::ranges::count(stage.takeSent(), request, &TestStage::Sent::request); };
            for (int tap = 0; tap < taps; ++tap) stage.tap(view).wait(pause);
            EXPECT_EQ(draws(), 0);
            // The week's box is checked just for the stray taps. For the others, the single draw
            // must answer soon after them: with two taps 0.35 apart, 0.7 seconds after the first
            // one.
            if (box == "3") continue;
            stage.tap("gachaBtnNodeAfter" + box + "1").settle();
            EXPECT_EQ(draws(), 1);
        }
}

TEST(Tavern, TheWeeksDrawBringsSomethingOfEachOfItsHeroes) {
    TestStage stage{account().vip(6).coin(400)};
    openBox(stage, 3);
    EXPECT_EQ(stage.text("moneyNumAfter32"), "400");
    stage.tap("gachaBtnNodeAfter32");
    watchUntil(stage, "againNode");
    EXPECT_EQ(stage.savedCount("coin"), 0);
    // A set, since a hero may come more than once among the results. Both lists of the week must
    // be covered by it.
    std::set<std::string> drawn;
    for (const StuffInfo& got : the<BarGachaData>().getResultInfo()) drawn.insert(got.id_);
    const VipDrawInfo& week = the<BarGachaData>().getVipGachaInfo();
    for (const std::vector<StuffInfo>& heroes : {week.weekData, week.pathData})
        for (const StuffInfo& hero : heroes) EXPECT_TRUE(drawn.contains(hero.id_)) << hero.id_;
}

TEST(Tavern, FreeGoldDrawsComeBackWithTimeAndCoverNoTenfoldDraw) {
    TestStage stage{account().gold(0)};
    openBox(stage, 1);
    EXPECT_EQ(stage.text("timeTextAfter11"), getLanText("isFree") + ": 5/5");
    // Five free draws are left, yet ten at once ask for gold, and there is none.
    stage.tap("gachaBtnNodeAfter12").settle();
    EXPECT_TRUE(stage.toasted(getLanText("T_noGold")));

    stage.tap("gachaBtnNodeAfter11");
    watchUntil(stage, "againNode");
    EXPECT_EQ(stage.text("againNeed"), "10000");
    // Ten minutes later the next draw is free again. The stage then runs for a little over a
    // second, so that the open screen can notice; one of the five is used up, hence 4/5.
    stage.clock().played += 600;
    stage.wait(1.1);
    EXPECT_EQ(stage.text("againNeed"), getLanText("isFree"));
    EXPECT_EQ(stage.text("timeTextAfter11"), getLanText("isFree") + ": 4/5");
}

TEST(Tavern, ThePriceShownIsTakenWithAndWithoutTheSaleAndEveryTenthIsARareHero) {
    TestStage stage{account().coin(100'000)};
    std::set<int64_t> prices;
    // A whole week is played, one tenfold draw a day, so that days with and without the sale both
    // occur.
    for (int day = 0; day < 7; ++day, stage.clock().played += 86'400) {
        // The day has changed since the last reply; without asking again the screen would be built
        // from the old price.
        ask(stage, Req::GachaGetGachaInfo);
        auto& tavern = stage.open<PrayGodLayer>();
        const int64_t shown = std::stoll(stage.text("moneyNumAfter22")), before = stage.savedCount("coin");
        tavern.deleteMe();
        ask(stage, Req::GachaCoinGacha, {{"is_ten", 9}});
        EXPECT_EQ(before - stage.savedCount("coin"), shown);
        prices.insert(shown);
        const StuffInfo& tenth = the<BarGachaData>().getResultInfo().at(9);
        // The tenth result has index 9. It must be a whole hero with at least three stars, not
        // patches of one.
        EXPECT_TRUE(tenth.isCard() && !tenth.exPatch_ && tenth.init_star_ >= 3) << tenth.myId_;
    }
    // The set is sorted and must hold exactly these two: 2064 is 2580 less a fifth.
    EXPECT_THAT(prices, ElementsAre(2064, 2580));
}

TEST(Draws, AreFreeAgainWhenMidnightFindsThemOpen) {
    TestStage stage{account().lv(30).with([](Account& player) {
        player.today = {{"free_gold_draws", 5}, {"free_weapon_draws", 1}};
    })};
    // Moves the clock by a day while the screen stays open, then sends one request and gives the
    // screen time to show what it brought.
    const auto sleep = [&] {
        stage.clock().played += double(Calendar::day);
        RequestTarget touch;  // the first one of the new day asks
        touch.send(Req::NewDayInfo);
        stage.settle().wait(1.1).settle();
    };
    auto& forge = stage.open<WeaponGachaLayer>();
    EXPECT_NE(stage.text("one/price"), getLanText("isFree"));
    sleep();
    EXPECT_EQ(stage.text("one/price"), getLanText("isFree"));
    forge.deleteMe();

    // Each free draw is followed by 600 seconds, the time after which the next is free. After five
    // the day's number is used up, and waiting no longer helps.
    for (int draw = 0; draw < 5; ++draw, stage.clock().played += 600) ask(stage, Req::GachaGoldGacha, {{"is_ten", 0}});
    ask(stage, Req::GachaGetGachaInfo);
    openBox(stage, 1);
    EXPECT_EQ(stage.text("timeTextAfter11"), getLanText("Text_PrayGodLayer1"));
    sleep();
    EXPECT_EQ(stage.text("timeTextAfter11"), getLanText("isFree") + ": 5/5");
}

TEST(FeaturedDraw, BeginsAnewAtMidnightWhenTheClientAsksForTheCalendar) {
    TestStage stage{account()};
    const auto hero = [&] {
        ask(stage, Req::gachaLimitGachaInfo);
        return the<PrayGodOrderData>().getInfo()->current_card;
    };
    ask(stage, Req::MainActivesTime);
    const int64_t end = the<UserData>().getActiveTime()["limit_gacha_open"]["end_time"].toInt();
    EXPECT_EQ(end, Calendar::startOf(Calendar::dayOf(end)));
    // Sets the clock to one minute before the end: the difference to now is added, because played
    // time is an offset. The 60 seconds added below then reach the end itself.
    stage.clock().played += double(end - 60) - stage.clock().now();
    const std::string last = hero();
    stage.clock().played += 60;
    EXPECT_NE(hero(), last);
}

TEST(Draws, BringOnlyWhatTheirPreviewsList) {
    TestStage stage{account().lv(60).gold(9'000'000).coin(900'000)};
    // Gold and diamond draws name ten as 9, weapons as true. Eight rounds of ten make 80 results
    // for each pool.
    const std::tuple<const char*, Request, Json> draws[] = {
        {"gold", Req::GachaGoldGacha, 9}, {"coin", Req::GachaCoinGacha, 9}, {"weapon", Req::WeaponGacha, true}};
    for (const auto& [type, request, ten] : draws) {
        const std::vector<Json> listed = ask(stage, Req::gachaPreview, {{"gacha_type", type}}).items();
        for (int i = 0; i < 8; ++i) {
            ask(stage, request, {{"is_ten", ten}});
            // Weapon results are kept as raw awards and have to be turned into StuffInfo; the
            // tavern's are stored in that form.
            const auto results = request == Req::WeaponGacha
                                     ? ComFunc::getAwardData(the<WeaponGachaData>().getAwardShow())
                                     : the<BarGachaData>().getResultInfo();
            ASSERT_EQ(results.size(), 10u);
            for (const StuffInfo& got : results) {
                EXPECT_TRUE(got.exists()) << got.myId_;
                // A result with exMessage_ set is looked up by its plain id_, the others by myId_.
                EXPECT_TRUE(std::ranges::count(listed, Json(got.exMessage_ ? got.id_ : got.myId_))) << got.myId_;
            }
        }
    }
}

TEST(Draws, ResultsStandInRowsAroundTheMiddle) {
    // Places are 150 apart and each row is centred on x = 667. Ten stand in two rows of five, from
    // 367 to 967. Seven are split into three and four: index 2 ends the first row at 817, and
    // index 3 begins the second at 442. A single result has a height of its own, 603.
    const std::tuple<int, int, Point> cases[] = {{0, 1, {667, 603}}, {0, 10, {367, 615}}, {9, 10, {967, 451}},
                                                 {2, 7, {817, 615}}, {3, 7, {442, 451}},  {0, 2, {592, 615}}};
    for (const auto& [index, count, place] : cases) EXPECT_EQ(DrawSequence::placeOf(index, count), place);
}

TEST(Draws, AHurriedSequenceStillWaitsAtEachHero) {
    TestStage stage{account()};
    // No draw is sent here: the two merges supply the rewards that the sequence plays, with a hero
    // as the third of four.
    stage.merge(R"({"extra_give": {"1_item": 1}})", Req::GachaCoinGacha);
    stage.merge(R"({"award_show": [{"gold": 1}, {"6_card_patch": 2}, {"6_card_message": 1}, {"coin": 1}]})",
                Req::GachaCoinGacha);
    open<PrayOrderShow>(stage.scene());
    stage.wait(0.8).tap(Point{100, 300}).wait(1.2);
    EXPECT_EQ(stage.text("tip"), "");
    EXPECT_TRUE(stage.isOpen<PrayGodShowLayer>());
    // Five seconds without a tap must not carry the sequence past the hero; the next tap does.
    stage.wait(5);
    EXPECT_FALSE(stage.shows("surBtnNode"));
    stage.tap(Point{100, 300}).wait(2);
    EXPECT_EQ(stage.get("figures").children().size(), 1u);
    EXPECT_TRUE(stage.toasted(getLanText("YHAwardShow1", "Zhao Yun", "Zhao Yun")));
    stage.tap("surBtnNode").settle();
    EXPECT_FALSE(stage.isOpen<PrayOrderShow>());
}

TEST(Draws, PoolsAreSortedIntoTabs) {
    TestStage stage{account()};
    const Json ids = Json::array({"5_item", "13_card", "9_card", "21_card", "6_card_patch", "gold", "13_weapon",
                                  "7_weapon", "7_weapon_patch", "coin"});
    const std::vector<PoolTab> heroes = sortIntoTabs(DrawPool::coin, ids),
                               weapons = sortIntoTabs(DrawPool::weapon, ids);
    ASSERT_EQ(heroes.size(), 6u);
    EXPECT_THAT(idsOf(heroes[1]), ElementsAre("9_card", "13_card", "21_card"));
    // Gold and coin come first although they stand sixth and last in the input. The two whole
    // weapons are not in this tab, which leaves five of the ten ids.
    EXPECT_THAT(idsOf(heroes[5]), ElementsAre("gold", "coin", "6_card_patch", "5_item", "7_weapon_patch"));
    EXPECT_THAT(idsOf(weapons[0]), ElementsAre("13_weapon", "7_weapon"));
    // In the weapon pool the last tab takes whatever is not a whole weapon: ten ids less two.
    EXPECT_THAT(std::vector(idsOf(weapons[5])), testing::SizeIs(8));
    EXPECT_EQ(idsOf(weapons[5])[0], "coin");
}

TEST(FeaturedDraw, TokensPayForSingleDrawsAndPointsOpenABoxOnce) {
    walkOnABadLine({.player = account().coin(0).gold(0).stuff("gachaToken", 1),
                    .steps = {{[](TestStage& stage) { ask(stage, Req::gachaLimitGachaInfo); }},
                              {[](TestStage& stage) { stage.open<PrayGodOrderLayer>(); }},
                              {[](TestStage& stage) { stage.tap("oneNode"); }},
                              {[](TestStage& stage) {
                                  // Taps until the sequence has closed, not until a button shows,
                                  // because the chest to be tapped next lies on the screen below.
                                  for (int i = 0; i < 50 && stage.isOpen<PrayOrderShow>(); ++i)
                                      stage.tap(Point{667, 65}).wait(0.4);
                              }},
                              {[](TestStage& stage) { stage.tap("box1/chest"); }}},
                    .arrived = [](TestStage& stage) {
                        // The one token has paid, as there were neither diamonds nor gold. The
                        // gold now present comes to 20'000 even if a step was repeated, and one
                        // draw has brought 10 points.
                        EXPECT_EQ(stage.savedCount("gachaToken"), 0);
                        EXPECT_EQ(stage.savedCount("gold"), 20'000);
                        EXPECT_EQ(stage.text("myNum"), "10");
                    }});
}

// The area's other lords draw too. The boxes for the points, which hold five caskets, come beside the rank's six.
TEST(FeaturedDraw, ARankIsPaidOnceWhenItsWeekIsOverButNotForASingleDraw) {
    for (const auto& [draws, ten, caskets] : {std::tuple{1, false, 0}, {25, true, 11}}) {
        // The diamonds cover 25 tenfold draws at 2580 each, enough for the first rank.
        TestStage stage{account().coin(2580 * 25).stuff("6_box", 0)};
        for (int i = 0; i < draws; ++i) ask(stage, Req::gachaLimitGacha, {{"is_ten", ten}});
        // Six days later the ranking still stands: 30 lords, with the player on top in the second
        // case and elsewhere in the first.
        stage.clock().played += 6 * 86'400;
        openFeatured(stage);
        EXPECT_EQ(the<PrayGodOrderData>().getInfo()->limit_gacha_top.size(), 30u);
        EXPECT_EQ(stage.text("myOrder") == "1", ten);

        stage.clock().played += 86'400;
        // The mail is collected twice, and the second time must add nothing: the caskets stay at 5
        // + 6 = 11, or at none after a single draw.
        for (int i = 0; i < 2; ++i) ask(stage, Req::MailGetAllAward);
        EXPECT_EQ(stage.savedCount("6_box"), caskets);
        openFeatured(stage);
        EXPECT_EQ(stage.text("myOrder"), getLanText("PrayOrderTip3"));
    }
}

TEST(FeaturedDraw, ABoxWaitsForItsPoints) {
    TestStage stage{account().coin(280)};
    ask(stage, Req::gachaLimitGacha, {{"is_ten", false}});
    // Asks for the box directly, past the screen, so it is the server that has to refuse. One draw
    // brings 10 points and this box needs 50.
    ask(stage, Req::gachaGetjifenAward, {{"jifen_id", 50}});
    EXPECT_EQ(stage.savedCount("gachaToken"), 0);
}

TEST(WeaponDraw, TakesTheFreeDrawThenAnOrderThenDiamonds) {
    TestStage stage{account().lv(30).coin(200).stuff("99_item", 1).stuff("7_item", 0)};
    stage.open<WeaponGachaLayer>();
    // Each round checks the price first and then taps twice in a row; the second tap must not buy
    // another draw, or the next price would be wrong.
    for (const auto price : {"Free", "1/1", "200"}) {
        EXPECT_EQ(stage.text("one/price"), price);
        stage.wait(0.3).tap("one/btnDraw").tap("one/btnDraw");
        watchUntil(stage, "btnSure");
        stage.tap("btnAgain").wait(1).tap("btnSure").settle();  // the first tap was to hurry the chest
    }
    // Three draws at 50 ore each make 150, and the last one took the 200 diamonds.
    EXPECT_EQ(stage.text("oreNum") + "/" + stage.text("coinNum"), "150/0");
    stage.takeSent();
    // With nothing left to pay with, the button must not even send a request.
    stage.tap("one/btnDraw").settle();
    EXPECT_TRUE(stage.takeSent().empty());
}

TEST(Draws, CannotBeClosedBetweenPayingAndSeeingTheResult) {
    TestStage stage{account().lv(30).coin(1000)};
    const auto drawAndClose = [&](Request request, std::string_view button) {
        // The reply comes a second late and the close button is tapped in between. The wait of 1.5
        // seconds outlasts the reply, so the result has to be open by then.
        stage.fail(request, Fault::late(1));
        stage.wait(0.5).tap(button).tap("closeBtnNode").wait(1.5);
    };
    auto& forge = stage.open<WeaponGachaLayer>();
    drawAndClose(Req::WeaponGacha, "one/btnDraw");
    ASSERT_TRUE(stage.isOpen<WeaponGachaShow>());
    forge.deleteMe();

    openFeatured(stage);
    drawAndClose(Req::gachaLimitGacha, "oneNode");
    EXPECT_TRUE(stage.isOpen<PrayOrderShow>());
}

TEST(WeaponDraw, ATenfoldDrawIsPaidOnceOnAnyLine) {
    walkOnABadLine(
        {.player = account().lv(30).coin(4000).stuff("7_item", 0).stuff("98_item", 1),
         .steps = {{.take = [](TestStage& stage) { stage.open<WeaponGachaLayer>(); },
                    .again =
                        [](TestStage& stage) { stage.tap("closeBtnNode").settle(), stage.open<WeaponGachaLayer>(); }},
                   {[](TestStage& stage) { stage.wait(0.3).tap("ten/btnDraw"); }},
                   {[](TestStage& stage) { watchUntil(stage, "btnAgain"); }},
                   {[](TestStage& stage) { stage.wait(1).tap("btnAgain"); }}},
         .arrived = [](TestStage& stage) {
             // The order pays for the first ten and diamonds for the second: 4000 - 1800 = 2200.
             // Twenty draws at 50 ore each give the 1000.
             EXPECT_EQ(stage.savedCount("98_item"), 0);
             EXPECT_EQ(stage.savedCount("coin"), 2200);
             EXPECT_EQ(stage.savedCount("7_item"), 1000);
             EXPECT_TRUE(stage.isOpen<WeaponGachaShow>());
         }});
}

TEST(WeaponDraw, AReplyWithoutResultsStillEnds) {
    TestStage stage{account()};
    // Opened without any draw before it, so there is nothing to reveal. The button must still
    // appear, or the player could not leave.
    stage.open<WeaponGachaShow>();
    EXPECT_TRUE(stage.wait(1).shows("btnSure"));
}
