/*
 * Tests the gem mine from its price rule and client data up to the played screens. The helpers
 * build a miner's account, fetch the mine's data, push the scene and, where wanted, open the
 * picker for several digs. From there the tests tap buttons, let stage time pass and compare what
 * is shown with what the server has saved. The waits matter, since several checks look at a moment
 * while the gems are still falling.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Awards/PackOpenResult.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Prompts/NoCoinLayer.h"
#include "app/Data/Leader/GemDigData.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/Leader/Gems/GemDigLayer.h"
#include "app/scenes/UI/Leader/Gems/GemDigScene.h"
#include "app/scenes/UI/Leader/Gems/GemDigSomeLayer.h"
#include "rules/StuffId.h"
#include "server/families/leader/GemMine.h"

using Language::getLanText;
using testing::ElementsAre;
using testing::Field;

namespace {

// The last field dates the stock of free digs to now, so the time until the next one runs from the
// start of the test.
TestAccount miner(int64_t freeDigs, int64_t diamonds, int level = 1, int64_t exp = 0) {
    return account().lv(50).coin(diamonds).with([=](Account& player) {
        player.state<Miner>() = {level, exp, freeDigs, int64_t(HandClock().now())};
    });
}

// The request is settled before the push, so the scene opens with the mine's data already in
// place.
void enterMine(TestStage& stage) {
    RequestTarget city;
    city.send(Req::GemMineInfo);
    stage.settle();
    the<Director>().push(make<GemDigScene>());
    stage.wait(0.6);
}

void openPicker(TestStage& stage) {
    enterMine(stage);
    stage.tap("btnDigSome").settle();
}

// Reads the saved account and not the screen. It adds up counts, so two gems of one kind count as
// two.
int64_t gemsOwned(TestStage& stage) {
    int64_t sum = 0;
    for (const auto& [id, count] : stage.savedAccount().stuff) sum += StuffId::typeWordOf(id) == "gem" ? count : 0;
    return sum;
}

}  // namespace

SCREENS(GemMine) {
    ScreenRows rows{{.name = "GemMine", .reach = enterMine, .wayOut = "btnBack", .player = miner(3, 100, 4, 250)},
                    {.name = "GemMineDigging",
                     .reach = [](TestStage& stage) { openPicker(stage), stage.tap("plusTen").tap("btnDigAll"); },
                     .wayOut = "btnBack",
                     .lookAfter = 2.1,
                     .player = miner(0, 500)},
                    {.name = "GemMinePicker", .reach = openPicker, .wayOut = "btnBack", .player = miner(2, 500)}};
    for (ScreenRow& row : rows) row.featureLevel = 2;
    return rows;
}

ACTIONS(GemMine) {
    return {{.name = "PaidDig",
             .player = miner(0, 100),
             .reach = enterMine,
             .promise =
                 [](TestStage& stage) {
                     // The price is read off the screen before the dig, so the label and the real
                     // charge are held against each other.
                     return Amounts{{"coin", -shownNumber(stage, "priceText")}};
                 },
             .act = [](TestStage& stage) { stage.tap("btnDig"); },
             .request = Req::DigGem,
             .outcome = [](TestStage& stage) { EXPECT_EQ(gemsOwned(stage), 1); },
             .alsoWinsByChance = true}};
}

TEST(GemDigs, CostWhatTheFreeOnesLeaveAndLessInNumbers) {
    const Gems::Digs terms({{"dig_cost", 20}, {"multi_discount", 0.2}});
    // Two digs are free here. A single paid one costs the full 20, but from two on each paid one
    // costs 20 x 0.8 = 16. So 4 digs cost 2 x 16 = 32 and 100 digs cost 98 x 16 = 1568.
    for (const auto [digs, price] : {std::pair{0, 0}, {2, 0}, {3, 20}, {4, 32}, {100, 1568}})
        EXPECT_EQ(terms.price(digs, 2), price) << digs;
    // The same rule backwards: 19 buys nothing beyond the two free digs, 40 buys two more at 16
    // and 48 buys three. However rich the player, the answer stops at 100.
    for (const auto [diamonds, digs] : {std::pair{0, 2}, {19, 2}, {20, 3}, {40, 4}, {48, 5}, {99'999, 100}})
        EXPECT_EQ(terms.affordable(diamonds, 2), digs) << diamonds;
}

TEST(GemDigData, FreeDigsGrowBackUpToTheCap) {
    TestStage stage;
    stage.setTable("gemcommonconfig", R"({"recover_gap": 3600, "max_mine_cnt": 5})");
    const auto freeDigs = [](int stored, int64_t secondsAgo) {
        the<GemDigData>().setMineInfo(
            {{"mine_cnt", stored}, {"last_recover_time", the<ServerClock>().getTimeStamp() - secondsAgo}});
        return the<GemDigData>().getCurFreeCount();
    };
    // Only whole gaps count: 7199 seconds hold one gap of 3600, and one second more makes it two.
    // After 99'999 seconds the cap of 5 holds the number down.
    EXPECT_EQ(freeDigs(2, 7199), 3);
    EXPECT_EQ(freeDigs(2, 7200), 4);
    EXPECT_EQ(freeDigs(2, 99'999), 5);
    // A recovery time that lies ahead of the server's clock must not push the count below zero.
    EXPECT_EQ(freeDigs(0, -9000), 0);
    // Without the table no free digs are reported, even though two are stored.
    stage.setTable("gemcommonconfig", "{}");
    EXPECT_EQ(freeDigs(2, 7200), 0);
}

TEST(GemDigData, SortsTheFindAndDressesTheVisitors) {
    TestStage stage{account()};
    stage.merge(R"({"award_show": [{"605_gem": 1, "105_gem": 2, "706_gem": 1}]})", Req::DigGem);
    const auto is = [](const char* id) { return Field(&StuffInfo::id_, id); };
    // 706_gem leads although it came last, and 105_gem stands before 605_gem. The two pieces of
    // 105_gem make one entry.
    EXPECT_THAT(the<GemDigData>().getShowAwardInfo(), ElementsAre(is("706_gem"), is("105_gem"), is("605_gem")));

    struct Case {
        std::string fashion, form, figure, weapon;
    };
    // Without a fashion the leader's own figure and weapon are used. With one, the fashion decides
    // both, even though use_fashion_lgw is false, and a shaper changes the result again.
    for (const Case& one : {Case{"-1", "", "a01", "2_lgweapon"},
                            {"3_fashion", "", "a11", "a11FB"},
                            {"3_fashion", "3_leader", "a05", "302_lgweapon"}}) {
        the<GemDigData>().setPlayerInfo(Json::array({Json{{"leader_id", "1_leader"},
                                                          {"lw_weapon", {{"lgw_id", "2_lgweapon"}}},
                                                          {"leader_fashion", one.fashion},
                                                          {"use_fashion_lgw", false},
                                                          {"shaper", one.form}}}));
        const MineVisitor visitor = the<GemDigData>().getPlayerInfo().at(0);
        EXPECT_EQ(visitor.armatureId, one.figure);
        EXPECT_EQ(visitor.lgwid, one.weapon);
    }
}

TEST(GemMine, OpensFromTheCityAndRemembersThatVisitorsAreHidden) {
    CityStage stage{account().full(), {.settings = {.featureLevel = 2}}};
    const auto shownFigures = [&] { return std::ranges::count_if(stage.all<ComHeroArmature>(), &Node::shown); };
    EXPECT_TRUE(stage.isRed("gemDigBtn"));
    stage.tap("gemDigBtn").settle().wait(0.6);
    EXPECT_EQ(shownFigures(), 5);
    EXPECT_THAT(stage.text("me/minerName"), testing::EndsWith(stage.savedAccount().property.username));
    std::vector<MineVisitor> others = the<GemDigData>().getPlayerInfo();
    // The first entry is left out so that the guild is looked for among the other visitors; one
    // with a guild name is enough.
    others.erase(others.begin());
    EXPECT_THAT(others, testing::Contains(Field(&MineVisitor::guild_name, testing::Not(""))));

    // Hiding leaves one figure standing, and leaving the mine and coming back must not bring the
    // others back.
    stage.tap("btnHide").tap("btnBack").wait(0.6).tap("gemDigBtn").settle().wait(0.6);
    EXPECT_EQ(shownFigures(), 1);
    stage.tap("btnShow");
    EXPECT_EQ(shownFigures(), 5);
}

TEST(GemMine, CountsDownToAFreeDigThatTheServerGrantsToo) {
    // With no coins and no free digs, the dig at the end can succeed only if the server also
    // counts the regrown one.
    TestStage stage{miner(0, 0)};
    enterMine(stage);
    // The last digit is left open, which allows for the seconds already gone since the account was
    // made.
    EXPECT_THAT(stage.wait(2).text("timeText"), testing::StartsWith("Free dig in 01:59:5"));
    // Moves the clock on by the two hours one dig takes to grow back, without playing through
    // them.
    stage.clock().start += 7200;
    stage.wait(1);
    EXPECT_EQ(stage.text("timeText"), "Free digs: 1/10");
    EXPECT_FALSE(stage.shows("price"));

    stage.tap("btnDig").wait(2.2);
    EXPECT_EQ(gemsOwned(stage), 1);
    EXPECT_TRUE(stage.shows("price"));
}

TEST(GemMine, ThePickerStopsAtThePurseAndAtAHundred) {
    {
        TestStage stage{miner(0, 40)};
        openPicker(stage);
        stage.tap("btnDigAll").frame();
        EXPECT_TRUE(stage.toasted(getLanText("PackBatchUseTip2")));
        // Ten more would cost too much, so the number is quietly cut to the two that 40 coins can
        // pay. A single plus at that limit opens NoCoinLayer instead and leaves the number alone.
        stage.tap("plusTen");
        EXPECT_EQ(stage.text("num"), "2");
        EXPECT_FALSE(stage.isOpen<NoCoinLayer>());
        stage.tap("plus").settle();
        EXPECT_TRUE(stage.isOpen<NoCoinLayer>());
        EXPECT_EQ(stage.text("picker/num"), "2");
    }
    TestStage stage{miner(5, 50'000)};
    openPicker(stage);
    // The picker starts at the five free digs, so nine taps make 95 and the tenth is cut to 100
    // without a toast. Only a further plus brings the message.
    for (int taps = 0; taps < 10; ++taps) stage.tap("plusTen");
    EXPECT_EQ(stage.text("num"), "100");
    EXPECT_FALSE(stage.toasted(getLanText("GemDigTips6")));
    stage.tap("plus").frame();
    EXPECT_TRUE(stage.toasted(getLanText("GemDigTips6")));
}

TEST(GemMine, SeveralDigsSpendTheFreeOnesFirstAndArePaidOnce) {
    int64_t price = 0;
    const auto pick = [&](TestStage& stage) {
        stage.tap("btnDigSome").settle().tap("plusTen");
        // Kept outside the lambda, because the check on arrival compares the price shown in the
        // picker with what was taken.
        price = Json(stage.text("totalPrice")).toInt();
        stage.tap("btnDigAll");
    };
    walkOnABadLine(
        {.player = miner(2, 200), .steps = {{.take = enterMine}, {.take = pick}}, .arrived = [&](TestStage& stage) {
             // Two free digs plus ten make 12, of which ten are paid: 200 - 180 leaves 20. A dig
             // charged or granted twice would break these sums.
             EXPECT_EQ(price, 180);
             EXPECT_EQ(stage.savedCount("coin"), 20);
             EXPECT_EQ(gemsOwned(stage), 12);
             EXPECT_EQ(the<GemDigData>().getCurFreeCount(), 0);
         }});
}

TEST(GemMine, ADigDropsEachGemAndThenListsThem) {
    TestStage stage{miner(5, 100)};
    openPicker(stage);
    stage.tap("btnDigAll").wait(1.9);
    std::vector<bool> onTheRight;
    // Other nodes may hang under "drops", so only sprites are counted. Five digs give five gems,
    // falling right and left in turn.
    for (const Node* node : stage.get("drops").children())
        if (dynamic_cast<const Sprite*>(node)) onTheRight.push_back(node->pos.x > designSize.width / 2);
    EXPECT_THAT(onTheRight, ElementsAre(true, false, true, false, true));
    EXPECT_FALSE(AwardShowInstance::LISTNOTDO());

    // Empties the record of requests, so that the check below sees only what the tap during the
    // fall sends.
    stage.takeSent();
    stage.tap("btnDig").wait(3);
    EXPECT_THAT(stage.takeSent(), testing::Not(testing::Contains(Field(&TestStage::Sent::request, Req::DigGem))));
    EXPECT_TRUE(AwardShowInstance::LISTNOTDO());
}

TEST(GemMine, WhoLeavesWhileTheGemsFallSeesThemListedOnceFirst) {
    for (const double after : {0.5, 2.2}) {  // before the first falls, and between them
        SCOPED_TRACE(after);
        TestStage stage{miner(5, 100)};
        openPicker(stage);
        // Back is tapped early, yet after six seconds the layer is still open under a single
        // result list. Only confirming that list lets the player out.
        stage.tap("btnDigAll").wait(after).tap("btnBack").wait(6);
        EXPECT_TRUE(stage.isOpen<GemDigLayer>());
        EXPECT_EQ(stage.all<PackOpenResult>().size(), 1);
        stage.tap("btnSure").settle().wait(0.6);
        EXPECT_FALSE(stage.isOpen<GemDigLayer>() || AwardShowInstance::LISTNOTDO());
    }
}

TEST(GemMine, TheBarRunsThroughEachLevelGained) {
    struct Case {
        int level, exp, digs;
        std::vector<std::string> levels;
        std::string expText;
    };
    // A dig gives 10 experience. From 90 at level 1, 30 digs make 390; level 1 takes 100 and level
    // 2 takes 200, which leaves 90 of 400 at level 3.
    for (const Case& one : {Case{1, 90, 30, {"Lv.1", "Lv.2", "Lv.3"}, "90/400"},
                            {1, 0, 10, {"Lv.1", "Lv.2"}, "0/200"},  // the fill is as it was
                            {9, 4990, 10, {"Lv.9", "Lv.10"}, "MAX"}}) {
        TestStage stage{miner(0, 1000, one.level, one.exp)};
        openPicker(stage);
        for (int digs = 0; digs < one.digs; digs += 10) stage.tap("plusTen");
        stage.tap("btnDigAll");
        std::vector<std::string> levels;
        // Samples the label every tenth of a second for six seconds and notes it only when it
        // changes, so a level that is skipped or shown twice spoils the list.
        for (int tenth = 0; tenth < 60; ++tenth)
            if (const std::string shown = stage.wait(0.1).text("lvText"); levels.empty() || levels.back() != shown)
                levels.push_back(shown);
        EXPECT_EQ(levels, one.levels);
        EXPECT_EQ(stage.text("expText"), one.expText);
    }
}
