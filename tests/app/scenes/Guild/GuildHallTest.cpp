/*
 * Plays the guild hall and its dialogs through a TestStage, which runs the client against a server
 * whose saved state a test can read and change. The screen table says for each screen how to reach
 * it and mostly with which player. The tests take a player with a guild, open the hall or one
 * dialog, act by taps or by calling cbMap, and then compare shown texts, toasts, sent requests and
 * saved counts. Taps only start things, so settle or wait has to come before a result is read.
 */
#include "app/Data/Guild/GuanGongData.h"
#include "app/Data/Player/User.h"
#include "app/Language/Language.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/LaborUnion/ColorRanking.h"
#include "app/scenes/UI/MainCity/LaborUnion/GroupBuy/GroupBuyLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuanGong/GuanGongLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNMap.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNScene.h"
#include "app/scenes/UI/MainCity/LaborUnion/MoneyTree/AccelerometerLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MoneyTree/MoneyTreeLayer.h"
#include "engine/draw/NinePatch.h"
#include "engine/scene/Input.h"
#include "rules/Calendar.h"
#include "server/families/guild/Guilds.h"

namespace {

void enterHall(TestStage& stage) {
    // The hall is a scene of its own and goes on the director's stack, unlike the dialogs, which
    // open on top of the current scene.
    the<Director>().push(FromCity::guild());
    stage.settle().wait(1);
}

AUNLayer& hall(TestStage& stage) {
    // Looks the layer up anew on each call, so no reference outlives a change of scene. The hall
    // must be open by then, because at(0) finds nothing otherwise.
    return *stage.all<AUNLayer>().at(0);
}

template <class Screen>
std::function<void(TestStage&)> reachBy(Request request) {
    // The request is captured by value, since the returned function runs after reachBy has ended.
    // Both answers are in before the screen opens, because ask settles the stage before it
    // returns.
    return [request](TestStage& stage) {
        GuildSender(stage).ask(Req::GuildEnterGuild);
        GuildSender(stage).ask(request);
        open<Screen>(stage.scene());
    };
}

// Three members have topped up 999 diamonds each, and this one has claimed his first award.
void openGroupBuy(TestStage& stage) {
    // The answer is merged into the client's data instead of being asked for, so the figures are
    // fixed: 3 members times 999 make the 2997 of the guild. The second award has its 3 of 3
    // members and still can_get is false, while the third lacks 5 of its 8.
    stage.merge(R"({"groupon_info": {
        "guild_charged_coin": 2997, "next_lv_coin": -1, "groupon_lv": 4, "guild_charged_user": 3,
        "my_charged_coin": 999, "rebate_ratio": 0.07, "award": [
            {"award_id": "1", "need_cnt": 2, "now_cnt": 3, "has_got": true, "award": {"gold": 30000, "statima": 30}},
            {"award_id": "2", "need_cnt": 3, "now_cnt": 3, "can_get": false, "award": {"gold": 60000}},
            {"award_id": "3", "need_cnt": 8, "now_cnt": 3, "can_get": false, "award": {"gold": 100000}}]}})",
                Req::guild_guild_groupon_info);
    open<GroupBuyLayer>(stage.scene());
}

void openShakers(TestStage& stage) {
    // The tree is shaken once before the ranking opens, so the ranking is seen after the player
    // has had a shake of his own.
    GuildSender(stage).ask(Req::GuildMyGuildTree);
    open<MoneyTreeLayer>(stage.scene());
    stage.settle().tap("btnNode2").settle().wait(2).settle().tap("orderNode");
}

}  // namespace

SCREENS(GuildHall) {
    return {{.name = "GuildHall",
             .reach = enterHall,
             .wayOut = "backBtn",
             .player = account().full(),
             .meant = {"overlaps", "leaves its panel"}},
            {.name = "GuildDonations",
             .reach = reachBy<GuanGongLayer>(Req::GuildMyDonateSystem),
             .wayOut = "closeNode",
             .player = account().full()},
            {.name = "GuildDonationRanking",
             .reach =
                 [](TestStage& stage) {
                     // The ranking takes its lines as an argument, so five equal ones made up here
                     // will do, and this row needs neither a request nor a player with a guild.
                     open<ColorRanking>(stage.scene(), "CSB/MainCity/LaborUnion/GuanGongOrderLayer.csb",
                                        "CSB/MainCity/LaborUnion/GuanGongOrderCell.csb",
                                        std::vector<ColorRanking::Line>(5, {"Lei Tianyou", "3", "250"}));
                 },
             .wayOut = ScreenRow::outside},
            {.name = "GuildMoneyTree",
             .reach = reachBy<MoneyTreeLayer>(Req::GuildMyGuildTree),
             .wayOut = "closeNode",
             .player = account().full()},
            {.name = "GuildShakers",
             .reach = openShakers,
             .wayOut = "closeNode",  // also beside the ranking's panel
             .player = account().full()},
            {.name = "GuildGroupBuy", .reach = openGroupBuy}};
}

TEST(GuildHall, TellsWhatTheGroupBuyGivesBackAndToWhom) {
    TestStage stage;
    openGroupBuy(stage);
    stage.settle();
    // A next_lv_coin of -1 is shown as "max" instead of a number. The rebate is 999 * 0.07 = 69.93
    // and reads 69, so it is cut and not rounded.
    EXPECT_EQ(stage.text("chargeNum"), "max");
    EXPECT_EQ(stage.text("chargedBackNum"), "69");
    EXPECT_EQ(stage.text("chargedBackPer"), "7%");
    stage.tap("btnGet").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("tuangouCanHave", 60, 8)));
}

TEST(GuildHall, TellsWhyABuildingIsClosedAndOpensTheOthers) {
    TestStage stage{guildSeeker()};
    leadGuild(stage);
    enterHall(stage);
    // A guild founded a moment ago has these four closed, each with the toast that gives the
    // reason. The dragon gate and the money tree share one text.
    const std::pair<int, std::string_view> closed[]{{AUNLayer::dragonGate, "LabUnTipA2"},
                                                    {AUNLayer::tower, "MonsTowerTip28"},
                                                    {AUNLayer::technology, "LabUnTipE6"},
                                                    {AUNLayer::moneyTree, "LabUnTipA2"}};
    for (const auto& [building, reason] : closed) {
        // Calling cbMap does what a tap on the building would lead to, without depending on where
        // its sign stands on the map.
        hall(stage).cbMap(building);
        EXPECT_TRUE(stage.toasted(Language::getLanText(reason))) << building;
    }
    hall(stage).cbMap(AUNLayer::donations);
    stage.settle();
    EXPECT_TRUE(stage.isOpen<GuanGongLayer>());

    // Finds the tip afresh at every call, and a sign without one counts as not red.
    const auto tripodIsRed = [&] {
        const Node* tip = stage.all<AUNMap>().at(0)->nameOf(AUNLayer::tripod).childByName("redTip");
        return tip && tip->visible;
    };
    EXPECT_TRUE(tripodIsRed());
    // Changed on the client alone. The red tip has to follow once the donations dialog is closed,
    // with no new entry into the hall.
    user().can_join_guild_active_ = false;
    stage.tap("closeNode").settle();
    EXPECT_FALSE(tripodIsRed());
    hall(stage).cbMap(AUNLayer::tripod);
    EXPECT_TRUE(stage.toasted(Language::getLanText("LabUnTipA1")));
    // Empties the record of sent requests, so that the count below holds only what the button
    // sends.
    stage.takeSent();
    dynamic_cast<Control&>(*stage.get("groupBuyBtn").children().front()).triggerTouch();
    EXPECT_EQ(stage.takeSent().size(), 1u) << "what he tops up counts in any guild";

    // Only the client's guild id is cleared here, so the hall has to notice by itself that the
    // player belongs to no guild.
    user().guild_id_.clear();
    hall(stage).cbMap(AUNLayer::donations);
    stage.settle();
    EXPECT_FALSE(stage.isOpen<AUNLayer>()) << "who is no member any more goes back to the city";
}

TEST(GuildHall, ASignOpensItsHouseAndNoOther) {
    TestStage stage{account().full()};
    enterHall(stage);
    // Each building is paired with the one request that its house may send when it opens.
    const std::pair<int, Request> houses[]{{AUNLayer::tripod, Req::GuildMyGuildTripod},
                                           {AUNLayer::donations, Req::GuildMyDonateSystem},
                                           {AUNLayer::technology, Req::GuildTechInfo},
                                           {AUNLayer::dragonGate, Req::GuildMyLoongSystem}};
    for (const auto& [building, request] : houses) {
        // Drops what entering the hall or the house before has sent, or it would be taken for this
        // house's request.
        stage.takeSent();
        stage.tap(stage.all<AUNMap>().at(0)->nameOf(building));
        stage.settle();
        const std::vector<TestStage::Sent> sent = stage.takeSent();
        ASSERT_FALSE(sent.empty()) << building;
        EXPECT_EQ(sent[0].request, request);
        // The house may ask more than once, but for nothing else: with two requests sent of which
        // one is foreign, the count is 1 against a size of 2 and the check fails.
        EXPECT_EQ(std::ranges::count(sent, request, &TestStage::Sent::request), std::ssize(sent));
        // The opened layer has to go before the next sign can be tapped. The dragon gate is the
        // last in the list, so nothing needs clearing after it.
        if (building != AUNLayer::dragonGate) stage.all<CLayerBase>().back()->deleteMe();
        stage.settle().wait(0.2);
    }
}

TEST(GuildHall, LeadsWhomeverItsGuildHasLostBackToTheCityAtHisFirstTap) {
    TestStage stage{guildSeeker()};
    leadGuild(stage);
    enterHall(stage);
    Account player = stage.savedAccount();
    // The guild vanishes on the server while the client still believes in it. The player's guild
    // id serves as the key for the erasure, so it may be cleared only afterwards, and both the
    // account and the area must be kept for the change to last.
    stage.server().withWorld([&](World& world) {
        Area area = world.accounts.area(player.areaId);
        area.state<GuildsOfArea>().of.erase(player.property.guild_id);
        player.property.guild_id.clear();
        world.accounts.keep({&player}, {&area});
        return true;
    });
    // This tap is the first thing that can tell the client of its loss.
    hall(stage).cbMap(AUNLayer::donations);
    stage.settle();
    EXPECT_FALSE(stage.isOpen<AUNLayer>());
}

TEST(GuildHall, ShowsNoNameOverAnotherInTheCrowd) {
    TestStage stage{account().full()};
    enterHall(stage);
    stage.wait(1);
    std::vector<Rect> names;
    // Each plate is compared with those collected before it, so every pair is checked once: three
    // plates make 0 + 1 + 2 comparisons. Plates whose owner is fully transparent are passed over,
    // since nobody sees their names.
    for (NinePatch* plate : stage.all<NinePatch>())
        if (plate->parent()->name == "plate" && plate->parent()->parent()->opacity > 0) {
            for (const Rect& other : names) EXPECT_TRUE(plate->worldBox().intersected(other).empty());
            names.push_back(plate->worldBox());
        }
    // With fewer than two names the loop would have compared nothing and passed for no reason.
    EXPECT_GT(names.size(), 1);
}

TEST(GuildHall, TakesOneDonationAtATimeThreeTimesADay) {
    TestStage stage{guildSeeker().gold(1'000'000)};
    leadGuild(stage);
    GuildSender(stage).ask(Req::GuildMyDonateSystem);
    stage.open<GuanGongLayer>();
    // Read after the guild is founded, so that only what the donations bring is counted.
    const int64_t tokens = stage.savedCount("guildToken");
    for (int times = 1; times <= 3; ++times) {
        // The second tap comes before the first has been answered and must be ignored. After round
        // 1 the count is therefore 1 and not 2.
        stage.tap("Node1").tap("Node1").settle().wait(2).settle();
        EXPECT_EQ(the<GuanGongData>().getGuanGongInfo().today_donate_times, times);
    }
    // Three donations of 10,000 leave 970,000, though Node1 was tapped six times, and each brought
    // 50 tokens.
    EXPECT_EQ(stage.savedCount("gold"), 1'000'000 - 3 * 10'000);
    EXPECT_EQ(stage.savedCount("guildToken") - tokens, 3 * 50);
    // The fourth donation of the day is refused with a toast.
    stage.tap("Node1").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("UNGuanTip2")));
}

TEST(GuildHall, TakesTheNewDaysDonationsWhenMidnightFindsThemOpen) {
    TestStage stage{guildSeeker().gold(1'000'000)};
    stage.clock().played += double(3 * Calendar::day);  // to Sunday: on Monday guilds earn twice as much
    leadGuild(stage);
    // Uses up the day's three donations by request, before the dialog is ever opened.
    for (int times = 0; times < 3; ++times) GuildSender(stage).ask(Req::GuildMyDonate, {{"donate_type", "stone"}});
    enterHall(stage);
    hall(stage).cbMap(AUNLayer::donations);
    stage.settle();
    EXPECT_EQ(stage.text("guiTextNow"), "0");
    stage.clock().played += double(Calendar::day);
    GuildSender(stage).ask(Req::NewDayInfo);  // as the day's first touch does
    // Nothing is tapped or reopened here: the open dialog itself must go from 0 donations left to
    // 3.
    stage.wait(0.1).settle().wait(0.1);
    EXPECT_EQ(stage.text("guiTextNow"), "3");
    // The new day is a Monday, so a donation promises twice the usual 50 tokens, and the saved
    // count below must agree with the promise.
    EXPECT_EQ(stage.text("guiText1"), "+100");
    const int64_t tokens = stage.savedCount("guildToken");
    stage.tap("Node1").settle().wait(2).settle();
    EXPECT_EQ(stage.savedCount("guildToken") - tokens, 100);
}

TEST(GuildHall, PaysWhatHasFallenFromTheMoneyTreeOnce) {
    TestStage stage{account().full()};
    reachBy<MoneyTreeLayer>(Req::GuildMyGuildTree)(stage);
    stage.settle();
    // The three shakes must leave this saved amount as it is; only the gathering further down may
    // raise it.
    const int64_t gold = stage.savedCount("gold");
    for (int shakes = 0; shakes < 3; ++shakes) stage.tap("btnNode2").settle().wait(2).settle();
    EXPECT_EQ(stage.savedCount("gold"), gold) << "it lies under the tree";
    stage.tap("btnNode1").settle().wait(0.3);
    stage.tap("rightBtnNode").settle();
    // Only a lower bound is checked for the gain. The button that gathers is gone afterwards, so
    // the same gold can't be asked for again.
    EXPECT_GT(stage.savedCount("gold"), gold + 3000);
    EXPECT_FALSE(stage.shows("btnNode1"));
}

TEST(GuildHall, HearsTheDeviceShakenOnceUntilItIsArmedAgain) {
    TestStage stage;
    int heard = 0;
    auto& detector = stage.scene().add<AccelerometerLayer>([&] { ++heard; });
    // Feeds the samples one by one and returns the running total of shakes heard, not the number
    // heard in this call.
    const auto feel = [&](std::initializer_list<double> samples) {
        for (const double z : samples) the<Input>().accelerated({.z = z});
        return heard;
    };
    // The two values differ by exactly 1, and both are exact in binary, so this tests the limit
    // itself without rounding.
    EXPECT_EQ(feel({0.25, 1.25}), 0) << "a difference of 1 is none";
    // From 0.25 to 1.5 is 1.25 and is heard. The steps of 1.5 and 2 that follow are large enough
    // too, but the detector is no longer armed.
    EXPECT_EQ(feel({0.25, 1.5, 0, 2}), 1);
    detector.setCanSake(true);
    // The last sample was 2, taken while the detector was unarmed, so 0.2 differs from it by 1.8
    // and one sample is enough.
    EXPECT_EQ(feel({0.2}), 2) << "the sample before still counts";
}
