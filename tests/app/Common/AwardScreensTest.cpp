/*
 * Turns award lists, written as JSON, into what the player sees, and checks which display opens,
 * what it says and what ends it. Most tests go through show(), which needs a living stage;
 * LISTNOTDO() then tells whether a display is still under way. The tests of AwardListNode, the
 * level-up and the interludes build their nodes directly, and the table at the end opens the same
 * displays as named screens.
 */
#include <gmock/gmock.h>

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Awards/PackOpenResult.h"
#include "app/Common/Awards/PrayGodShowLayer.h"
#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Story/ComDungeonInterlude.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/Leader/LeaderLevelUp.h"
#include "engine/text/Label.h"
#include "engine/widgets/TableView.h"

namespace {

using namespace testing;
using AwardShowInstance::Force;
using AwardShowInstance::LISTNOTDO;

// The text is an array of objects, each mapping the id of an award to its count.
void show(std::string_view awardList, Force force = Force::none, Callback<> onClose = {}) {
    AwardShowInstance::packShowWard(Json::parse(awardList), force, std::move(onClose));
}

TEST(AwardShow, WhatIsReceivedDecidesHowItIsShown) {
    enum Shown { nothing, list, reveal, toasts };
    // A card or a card's message leads to the reveal unless Force::list asks for the list. An
    // object without entries shows nothing by itself but does open a forced list, while an empty
    // array shows nothing even then.
    const std::tuple<const char*, Force, Shown> cases[] = {
        {R"([{"gold": 5, "1_item": 2}])", Force::none, list},
        {R"([{"19_card_patch": 5}])", Force::none, list},
        {R"([{"gold": 5}, {"statima": 2}])", Force::none, toasts},
        {R"([{"19_card": 1}])", Force::none, reveal},
        {R"([{"19_card_message": 1}])", Force::none, reveal},
        {R"([{"19_card": 1}])", Force::list, list},
        {R"([{"gold": 5}])", Force::sequence, toasts},
        {"[{}]", Force::none, nothing},
        {"[{}]", Force::list, list},
        {"[]", Force::list, nothing},
    };
    TestStage stage;
    for (const auto& [awards, force, shown] : cases) {
        SCOPED_TRACE(awards);
        show(awards, force);
        // Toasts open neither layer, so only LISTNOTDO() tells them from nothing at all.
        EXPECT_EQ(stage.isOpen<PackOpenResult>(), shown == list);
        EXPECT_EQ(stage.isOpen<PrayGodShowLayer>(), shown == reveal);
        EXPECT_EQ(LISTNOTDO(), shown != nothing);
        // Replacing the scene in the midst of a display must also lower the flag, or the next case
        // would start with a display that seems to be running.
        the<Director>().replace<Scene>();
        stage.frame();
        EXPECT_FALSE(LISTNOTDO()) << "it ends with its scene";
    }
}

TEST(AwardShow, AHeroFoundInABoxIsRevealed) {
    for (const Request request :
         {Req::PackOpenBox, Req::MailGetAward, Req::GuildOpenMonBox, Req::GodPalceDungeonClear}) {
        TestStage stage;
        // The same award_show is merged as the answer to each of the four requests, each time on a
        // new stage, so no reveal is left over from the request before.
        stage.merge(R"({"award_show": [{"gold": 5}, {"19_card": 1}]})", request);
        stage.wait(1);
        EXPECT_TRUE(stage.isOpen<PrayGodShowLayer>()) << Requests::methodOf(request);
    }
}

// The order is fixed by the awards: a toast for the gold, Ann's page, Bo's page, then the toasts
// for Bo's token and the diamonds.
TEST(AwardShow, TheSequenceWaitsAtEachHeroAndKeepsTapsFromWhatLiesBeneath) {
    TestStage stage;
    // The partners' line turns ids into names: Ann's "3_card" becomes Bo, while "x" has no row
    // here and is shown as it stands. The number of stars is init_star.
    stage.setTable("cardconfig", R"({
        "1_card": {"name": "Ann", "init_star": 5, "belong": 1, "card_desc2": "Leads", "together_list": ["3_card", "x"]},
        "3_card": {"name": "Bo", "init_star": 2, "belong": 2, "qualification": 13, "together_list": ["1_card"]}})");
    auto& buy = stage.add<QVButton>("IMGUI/Common/anniu1.png");
    buy.pos = {600, 300};
    buy.onClick = [] { ADD_FAILURE() << "a tap went through"; };
    // New buttons ignore taps at first. Once this one is awake, a tap that got through would be
    // noticed.
    stage.wait(0.2);

    show(R"([{"gold": 5, "1_card": 1, "3_card_message": 1, "coin": 7}])");
    stage.wait(0.3);
    EXPECT_TRUE(stage.toasted("You received: Gold x 5"));
    EXPECT_FALSE(stage.isOpen<PrayGodShowLayer>());
    // The finger goes down before the reveal is known to be open and is lifted a second later.
    // That release must not dismiss Ann, who still stands there after five more seconds.
    stage.wait(0.15).press(buy.pos).wait(1).release().wait(5);
    EXPECT_EQ(stage.text("partners"), "Bo, x");
    EXPECT_EQ(stage.text("role"), "Leads");
    EXPECT_THAT(stage.get("stars").children(), SizeIs(5));

    // Two quick taps lead one hero on, not two: Bo's page is up and the diamonds have not been
    // announced. It takes a tap after a further 0.4 s to leave him.
    stage.tap(buy.pos).tap(buy.pos);
    EXPECT_EQ(stage.text("partners"), "Ann");
    EXPECT_THAT(stage.get("stars").children(), SizeIs(2));
    EXPECT_FALSE(stage.toasted("You received: Diamonds x 7"));
    stage.wait(0.4).tap(buy.pos).wait(0.5);
    EXPECT_TRUE(stage.toasted("Bo already serves you, so you receive a token of Bo instead."));
    EXPECT_TRUE(stage.toasted("You received: Diamonds x 7"));
    EXPECT_FALSE(LISTNOTDO());
}

TEST(AwardShow, OnlyItsButtonsCloseTheList) {
    TestStage stage;
    int closed = 0;
    // The callback counts, so a list that reported its closing twice would show up as 2.
    show(R"([{"gold": 5}])", Force::list, [&] { ++closed; });
    // A tap in the corner, beside the buttons, leaves the list open.
    stage.settle().tap(Point{20, 20});
    EXPECT_TRUE(LISTNOTDO());
    stage.tap("btnSure");
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(LISTNOTDO());
}

// Reads the row of icons from left to right as ids. A cell whose icon is hidden counts as the
// arrow of an exchange.
std::vector<std::string> shownIn(AwardListNode& list) {
    std::vector<std::string> ids;
    for (int row = 0; row < list.view().rows(); ++row) {
        TableCell* cell = list.view().cellOf(row);
        // Rows outside the view have no cell, so a long list yields just the ids on screen.
        if (!cell) continue;
        const auto& icon = cell->reuse<ComStuffHead>();
        ids.push_back(icon.visible ? icon.stuffInfo().myId_ : "->");
    }
    return ids;
}

TEST(AwardListNode, AnExchangeKeepsWhatIsPaidBeforeItsArrow) {
    TestStage stage;
    // The second argument is what is paid. It comes first in the row, then the arrow, then the
    // awards of the first argument.
    auto& list = stage.add<ExchargeAwardListNode>(ComFunc::TidyAwardData({{"1_item", 1}, {"2_item", 1}, {"food", 1}}),
                                                  Json{{"gold", 5}, {"coin", 2}}, 800);
    EXPECT_THAT(shownIn(list), ElementsAre("gold", "coin", "->", "1_item", "2_item", "food"));
    // Row 3 follows two icons of 130 and the arrow's 76, so it begins at 336.
    EXPECT_EQ(list.view().cellOf(3)->pos.x, 130 * 2 + 76);
    // Only the awards behind the arrow are exchanged; gold and coin stay in front of it.
    list.upDateList(ComFunc::TidyAwardData({{"wood", 1}}));
    EXPECT_THAT(shownIn(list), ElementsAre("gold", "coin", "->", "wood"));
}

TEST(AwardListNode, OfManyAwardsOnlyThoseInViewAreIcons) {
    TestStage stage;
    std::vector<StuffInfo> awards(2000, ComFunc::getAwardInfo({"gold", 1}));
    // The single card brings the glow, which makes it a sign of whether the first row is still in
    // view.
    awards.front() = ComFunc::getAwardInfo({"1_card", 1});
    auto& list = stage.add<AwardListNode>(awards);
    EXPECT_TRUE(stage.shows("glow"));

    list.setTouch(false);
    // With touch off the drag moves nothing. The same drag with touch on carries the card out of
    // view, so the first check can't pass just because the drag was too short.
    stage.drag({400, 50}, {20, 50});
    EXPECT_EQ(list.view().offset().x, 0);
    list.setTouch(true);
    stage.drag({400, 50}, {20, 50}).wait(3);
    // Of 2000 awards at most five have an icon at a time, in the list and on the whole stage, so
    // icons that left the view must not pile up.
    EXPECT_THAT(shownIn(list), AllOf(Each("gold"), SizeIs(Le(5))));
    EXPECT_THAT(stage.all<ComStuffHead>(), SizeIs(Le(5)));
    EXPECT_FALSE(stage.shows("glow"));
}

TEST(LeaderLevelUp, ComparesTheTwoLevelsOverWhatIsOpen) {
    TestStage stage{account().lv(13)};
    // The number in front of "_leader" picks the picture: "4_leader" gives cPlayer4.png.
    the<UserData>().getUserInfo().shaper_ = "4_leader";
    stage.open<LeaderLevelUp>(Json{{"old_lv", 10}, {"new_lv", 13}});
    // These awards arrive while the level-up is open. Their list must be there once the level-up
    // has been confirmed.
    show(R"([{"gold": 5}])");
    const LeaderModule& leader = the<LeaderData>().getLeaderInfo();
    EXPECT_EQ(stage.text("oldLv") + ">" + stage.text("newLv"), "10>13");
    // Compared as numbers, so the way the label writes them doesn't matter. A label that doesn't
    // begin with a number makes std::stod throw.
    EXPECT_EQ(std::stod(stage.text("oldHp")), leader.getLeaderAttributesByLv(10).hp);
    EXPECT_EQ(std::stod(stage.text("newMdefend")), leader.getLeaderAttributesByLv(13).mdefence);
    EXPECT_THAT(stage.get<Sprite>("cPlayer").file(), EndsWith("cPlayer4.png"));
    EXPECT_THAT(stage.audio().effects, Contains("sound/lvUp.mp3"));

    stage.tap(Point{20, 20}).tap("btnConfirm");
    EXPECT_FALSE(stage.isOpen<LeaderLevelUp>());
    EXPECT_TRUE(stage.isOpen<PackOpenResult>());
}

// Must run before openInterlude(), which finds its texts in these tables: rooms by "2_1", floors
// by "2".
void writeStories(TestStage& stage) {
    stage.setTable("roomsconfig", R"({"2_1": {"content": "惇 waits.", "contentend": "惇 and 惇 leave."}})");
    stage.setTable("dungeonworldconfig", R"({"2": {"name": "The Coalition", "desc": "Eighteen lords take the field.",
        "content": "Dong Zhuo holds the capital and the child who sits on its throne. From every province the lords march on Hulao Gate, and none of them trusts the next.",
        "contentend": "The gate falls."}})");
}

TEST(Interlude, EachKindOfPageHasItsText) {
    TestStage stage;
    writeStories(stage);
    // isEnd picks contentend instead of content. When both a room and a floor are given, the
    // floor's text wins. In the room's closing text each 惇 is expected as 敦, while its opening
    // text keeps the character.
    const std::pair<Interlude, const char*> cases[] = {{{.floor = "2"}, "Dong Zhuo"},
                                                       {{.roomId = "2_1"}, "惇 waits."},
                                                       {{.roomId = "2_1", .isEnd = true}, "敦 and 敦 leave."},
                                                       {{.roomId = "2_1", .isEnd = true, .floor = "2"}, "The gate"}};
    for (const auto& [page, text] : cases) {
        Node& opened = openInterlude(page);
        EXPECT_THAT(stage.text("story"), StartsWith(text));
        // Removed so that the next page is the only one with a node named "story".
        opened.remove();
    }
}

// The first touch falls on the floor's name and closes nothing. The second falls on the story and
// closes it, and the third, 0.3 s later, must not start the closing again. Both callbacks come
// between 0.3 and 0.55 s after the second touch, "func" before "next".
TEST(Interlude, ATouchClosesThePageOnceButNotTheFloorsName) {
    TestStage stage;
    writeStories(stage);
    std::string calls;
    openInterlude(
        {.floor = "2"}, [&] { calls += "func "; }, [&] { calls += "next"; });
    stage.wait(1).tap(Point{20, 20}).wait(0.7);
    EXPECT_EQ(calls, "");
    stage.tap(Point{20, 20}).wait(0.3).tap(Point{20, 20});
    EXPECT_EQ(calls, "");
    stage.wait(0.25);
    EXPECT_EQ(calls, "func next");
    EXPECT_FALSE(stage.isOpen<ComDungeonInterlude>());
}

std::function<void(TestStage&)> telling(Interlude page) {
    // Holds its own copy of the page, because the function is called after telling() has returned.
    return [page](TestStage& stage) {
        writeStories(stage);
        openInterlude(page);
    };
}

}  // namespace

SCREENS(Award) {
    // Holds a card, so the row below needs Force::list to get the list rather than the reveal. The
    // lambda copies only the pointer, which stays good since a literal lives as long as the
    // program.
    const char* many = R"([{"1_card": 1, "gold": 25000, "46_weapon": 1, "6_card_patch": 10, "1_item": 3, "coin": 50}])";
    return {
        {"PackOpenResult", [](TestStage&) { show(R"([{"gold": 25000, "1_item": 3}])"); }, "btnSure"},
        {"PackOpenResult-many", [=](TestStage&) { show(many, Force::list); }},
        {"PrayGodShowLayer", [](TestStage&) { show(R"([{"13_card": 1}])"); }, ScreenRow::outside, 2},
        {"PrayGodShowLayer-token", [](TestStage&) { show(R"([{"1_card_message": 1}])"); }, ScreenRow::outside, 2},
        {"LeaderLevelUp",
         [](TestStage& stage) {
             open<LeaderLevelUp>(stage.scene(), Json{{"old_lv", 59}, {"new_lv", 60}});
         },
         "btnConfirm"},
        {"Interlude-floorName", telling({.floor = "2"}), ScreenRow::outside},
        {"Interlude-floor", telling({.floor = "2"}), ScreenRow::outside, 3},
        {"Interlude-first", telling({.floor = "1"}), ScreenRow::outside, 1.5},
        {"Interlude-firstEnd", telling({.roomId = "1_6", .isEnd = true, .floor = "1"}), ScreenRow::outside},
    };
}
