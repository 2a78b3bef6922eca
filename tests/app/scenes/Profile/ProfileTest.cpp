/*
 * Drives the profile, settings, handbook, notice and title screens through a TestStage, which
 * opens a screen, taps nodes by name and lets the game settle. A table of screen rows tells how
 * each screen is reached and what leads out of it; the tests after it play short stories. They
 * check the outcome in up to three places: the text on the screen, the client's data behind
 * the<...>(), and what the server was sent or has saved. Faults and table changes are set up
 * before the tap or screen that meets them.
 */
#include <gmock/gmock.h>

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Lists/GroupList.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/PushSwitches.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/PlayerName.h"
#include "app/Data/Social/NoticeData.h"
#include "app/Network/ServerClock.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/Title/TitleLayer.h"
#include "app/scenes/UI/Notice/NoticeBtnList.h"
#include "app/scenes/UI/Notice/NoticeLayer.h"
#include "app/scenes/UI/PlayerInfo/ChangeHeadBoxLayer.h"
#include "app/scenes/UI/PlayerInfo/ChangeHeadLayer.h"
#include "app/scenes/UI/PlayerInfo/ChangeNameLayer.h"
#include "app/scenes/UI/PlayerInfo/GiftCodeLayer.h"
#include "app/scenes/UI/PlayerInfo/GuideLayer.h"
#include "app/scenes/UI/PlayerInfo/PlayerInfoLayer.h"
#include "app/scenes/UI/PlayerInfo/SettingLayer.h"
#include "engine/base/Settings.h"
#include "engine/text/RichText.h"
#include "server/Call.h"
#include "server/GameServer.h"

namespace {

// Hands out a reference, so a test can also overwrite the client's data, as the first test does
// with now_lv_exp_.
UserModule& user() {
    return the<UserData>().getUserInfo();
}

// Returns the stage so that a check can be chained onto the state after the tap. The row must
// exist, since its cell is dereferenced unchecked.
TestStage& tapRow(TestStage& stage, TableView& list, int row) {
    stage.tap(*list.cellOf(row)).settle();
    return stage;
}

// Takes the last list on the stage. A screen with a GroupList must be open, because back() of an
// empty result is undefined.
GroupList& groups(TestStage& stage) {
    return *stage.all<GroupList>().back();
}

// The extra step runs straight after the screen opens, without settling in between. It is captured
// by copy because reach is called long after this function has returned.
template <class Screen>
ScreenRow rowOf(std::string name, std::string wayOut = "closeBtnNode", std::function<void(TestStage&)> then = {}) {
    const auto reach = [then](TestStage& stage) {
        stage.open<Screen>();
        if (then) then(stage);
    };
    return {.name = name, .reach = reach, .wayOut = wayOut, .player = account().full().vip(9)};
}

}  // namespace

SCREENS(Profile) {
    // Opens a group by calling the list itself instead of tapping a header, so the row depends on
    // neither the scroll position nor the tap handling.
    const auto unfold = [](int group) { return [group](TestStage& stage) { groups(stage).reorderData(group); }; };
    // The content is either one string or an object keyed by paragraph number; the two rows that
    // use this cover one shape each.
    const auto page = [](Json content) {
        return [content](TestStage& stage) { stage.open<GuideInfoLayer>("Raising a hero", content); };
    };
    return {
        rowOf<PlayerInfoLayer>("Profile"),
        rowOf<SettingLayer>("Profile-settings", "closeBtnNode",
                            [](TestStage& stage) { stage.tap("sound3/switch").tap("push2/switch"); }),
        rowOf<GiftCodeLayer>("Profile-giftCode"),
        rowOf<ChangeNameLayer>("Profile-name"),
        rowOf<ChangeHeadLayer>("Profile-portraits"),
        rowOf<ChangeHeadBoxLayer>("Profile-frames"),
        rowOf<GuideLayer>("Profile-handbook", "closeBtnNode", unfold(0)),
        {.name = "Profile-page", .reach = page("Battles cost stamina."), .wayOut = ScreenRow::outside},
        {.name = "Profile-paragraphs",
         .reach = page({{"1", "Level first."}, {"2", "Then stars."}}),
         .wayOut = ScreenRow::outside},
        rowOf<NoticeLayer>("Profile-notices", "closeNode"),
        rowOf<TitleLayer>("Profile-titles", "btnClose", unfold(0)),
        rowOf<TitleLayer>("Profile-vipTitles", "btnClose", unfold(3)),
    };
}

// Two buttons drop out here, and those that stay must close the gaps: they start at x = 70 and
// stand 124 apart, so "logout" in the fifth place is at 70 + 4 * 124 = 566.
TEST(Profile, PacksTheButtonsThatThisPlaceAndEditionOffer) {
    TestStage stage{account()};
    // The edition, the platform and the experience are set before the screen opens, as the checks
    // read it with no refresh in between. An experience of -1 must read as "max".
    the<Session>().GoToApple = true;
    the<MyApp>().MYPlatform = "ios_en";
    user().now_lv_exp_ = -1;
    stage.open<PlayerInfoLayer>(PlayerInfoLayer::Context::SLG);
    EXPECT_FALSE(stage.find("exname") || stage.find("giftExchange"));
    EXPECT_EQ(stage.get("noticeIcon").pos.x, 70);
    EXPECT_EQ(stage.get("logout").pos.x, 70 + 4 * 124);
    EXPECT_EQ(stage.text("exp"), "max");
    EXPECT_EQ(stage.text("version"), "Version 1.00.01");
    EXPECT_EQ(stage.text("row3/value"), "--");
}

TEST(Profile, ANameLosesBlanksAndLargeCharactersAndEndsAtFifteen) {
    // Blanks go from the middle too, and the four-byte emoji goes while three-byte Chinese
    // characters stay. Bytes that are no valid UTF-8 and invisible or direction-changing
    // characters vanish as well. The last case shows that the limit counts characters: é takes two
    // bytes in UTF-8, so a limit in bytes would cut the name at half its length. A \x escape
    // swallows any hex digits that follow it, so the letter after \xF5 must not be one.
    const std::pair<std::string_view, std::string_view> cases[]{{" Liu Bei ", "LiuBei"},
                                                                {"刘\U0001F600备", "刘备"},
                                                                {"a\x80\xF5z", "az"},
                                                                {"Vic\u200Btim\u3164\u00A0\u202E", "Victim"},
                                                                {"éééééééééééééééxyz", "ééééééééééééééé"}};
    for (const auto& [typed, name] : cases) EXPECT_EQ(setNameRule(typed), name);
}

// Walks through three outcomes on one purse. An empty name is turned down with a toast, a good one
// takes 400 coins to 100, so a rename costs 300, and the next can't be paid from the 100 that are
// left.
TEST(Profile, ARenameIsPaidOnceAndShownAndARefusedOneKeepsTheName) {
    TestStage stage{account().coin(400)};
    stage.open<PlayerInfoLayer>();
    stage.tap("btnName").settle().tap("btnSure").settle();
    EXPECT_TRUE(stage.toasted("Please enter a name."));

    // The late reply leaves the first request under way when the second tap on btnSure comes. Were
    // both to count, the purse couldn't end at 100.
    stage.fail(Req::MainGetName, Fault::late(1));
    // The blank is dropped, but the signs must reach the server and come back unchanged. An
    // unescaped "%41" would turn into "A" and "+" into a blank if the text were decoded like a web
    // form.
    stage.tap("newName").type("Zhao 云_+%41").tap("btnSure").tap("btnSure").settle();
    EXPECT_FALSE(stage.isOpen<ChangeNameLayer>());
    EXPECT_EQ(stage.text("name"), "Zhao云_+%41");
    EXPECT_EQ(stage.savedCount("coin"), 100);

    // The refused name stays in the field for another try, while the player's data keeps the old
    // one.
    stage.tap("btnName").settle().tap("newName").type("Poor").tap("btnSure").settle();
    EXPECT_EQ(stage.text("newName"), "Poor");
    EXPECT_EQ(user().name_, "Zhao云_+%41");
}

TEST(Profile, PortraitsAreTheLeaderThenRaisedHeroesByRatingAndNumber) {
    TestStage stage{account().full()};
    // Pairs of negated rating and number: ascending order then means the highest rating first and,
    // within a rating, the lowest number first. A hero rated 5 with number 20 gives (-5, 20) and
    // so stands before one rated 4 with number 3, (-4, 3).
    std::vector<std::pair<int, int>> order;
    const std::vector<std::string> portraits = ChangeHeadLayer::portraits();
    size_t raised = 0;
    for (const auto& [ucid, hero] : the<CardData>().getAllUserCards()) raised += hero.stage_ >= 4;
    // Has to be an ASSERT: it proves that there is at least the leader's entry, without which
    // subspan(1) below would be undefined.
    ASSERT_EQ(portraits.size(), 1 + raised);
    for (const std::string& cid : std::span(portraits).subspan(1))
        order.emplace_back(-HeroPortrait::of(cid, 1, 1, 1).init_star_, std::stoi(cid));
    EXPECT_TRUE(std::ranges::is_sorted(order));

    stage.open<PlayerInfoLayer>();
    stage.tap("btnHead").settle();
    ComHeroHead& head = *stage.all<ComHeroHead>().front();
    // Copied before the tap, because the tap closes the layer that shows this head.
    const std::string chosen = head.cardInfo().cid_;
    stage.tap(head).settle();
    EXPECT_FALSE(stage.isOpen<ChangeHeadLayer>());
    EXPECT_EQ(stage.all<ComLeaderHead>().back()->userInfo().avatar_info.avatar, chosen);
}

// The player has VIP 1, so the same tap must fail for "vip_12", without anything being sent, and
// succeed for "vip_1".
TEST(Profile, OnlyAnUnlockedFrameIsTaken) {
    TestStage stage{account().vip(1)};
    stage.open<ChangeHeadBoxLayer>();
    // Leaves the loop right after the touch, so no further head is looked at once the screen
    // reacts. If no head wears the frame, nothing happens, and the checks that follow fail
    // instead.
    const auto tapFrame = [&](std::string_view frame) {
        for (ComLeaderHead* head : stage.all<ComLeaderHead>())
            if (head->userInfo().avatar_info.frame == frame) return head->triggerTouch();
    };
    tapFrame("vip_12");
    stage.settle();
    EXPECT_TRUE(stage.toasted("Reach VIP 12 to unlock it."));
    EXPECT_FALSE(stage.lastSent(Req::LeaderSetAvatar).exists());
    tapFrame("vip_1");
    stage.settle();
    EXPECT_EQ(user().avatar_info_.frame, "vip_1");
    EXPECT_FALSE(stage.isOpen<ChangeHeadBoxLayer>());
}

TEST(Profile, SwitchesWriteTheDevicesSettings) {
    TestStage stage;
    stage.open<SettingLayer>();
    // push1 is switched twice and must end where it began, with a pause so that the second tap
    // doesn't follow at once. sound3 and push4 are switched once; sound3 must mute the dubbing and
    // leave the other sounds at 1.
    stage.tap("sound3/switch").tap("push4/switch").tap("push1/switch").wait(1).tap("push1/switch");
    EXPECT_EQ(the<Settings>().getReal("dubbingVolume"), 0);
    EXPECT_EQ(the<Settings>().getReal("soundsVolume"), 1);
    EXPECT_FALSE(the<Settings>().getBool(PushSwitch::fullStamina));
    EXPECT_TRUE(the<Settings>().getBool(PushSwitch::lunch));
}

// The purse starts empty, so the 300 coins can come from the gift alone. The field still shows the
// blank afterwards: it is taken out of what is sent, not out of what was typed.
TEST(Profile, AGiftCodeGoesOutWithoutItsBlanks) {
    TestStage stage{account().coin(0)};
    stage.open<GiftCodeLayer>();
    stage.tap("btnRedeem").settle();
    EXPECT_TRUE(stage.takeSent().empty());
    stage.tap("code").type("peach garden").tap("btnRedeem").settle();
    EXPECT_EQ(user().coin_, 300);
    EXPECT_EQ(stage.text("code"), "peach garden");
}

TEST(Handbook, ListsEntriesUpToAGapAndParagraphsByNumber) {
    TestStage stage;
    // Keys have to be ordered as numbers, since as text "10" would come before "2"; this holds for
    // both chapters and paragraphs. "First" has name1 and name3 but no name2, so its entries end
    // after "A".
    stage.setTable("guideconfig", R"({"10": {"name": "Last"}, "2": {"name": "First", "name1": "A", "name3": "Hidden",
                                      "content1": {"10": "ten", "2": "two", "1": "one"}}})");
    stage.open<GuideLayer>();
    stage.tap(*groups(stage).cellOf(0)).wait(0.2);  // a double tap doesn't fold it again
    // Three rows are the two chapter headers and the one entry of the open chapter. Had the second
    // tap folded it, two would be left.
    EXPECT_EQ(tapRow(stage, groups(stage), 0).all<GroupList>()[0]->rows(), 3);
    stage.tap("btnView").settle();
    std::vector<std::string> texts;
    // The cast is unchecked, so the page may hold nothing but labels.
    for (const auto& paragraph : stage.all<ScrollView>().back()->content().drawOrder())
        texts.push_back(static_cast<Label&>(*paragraph).text());
    EXPECT_THAT(texts, testing::ElementsAre("one", "two", "ten"));
    // A press near the corner, beside the page, has to close it.
    stage.press({20, 20});
    EXPECT_FALSE(stage.isOpen<GuideInfoLayer>());
}

TEST(GroupList, ATappedHeaderKeepsItsPlaceWhileAnotherGroupFolds) {
    TestStage stage;
    auto& list = stage.add<GroupList>(Size{820, 500}, "CSB/PlayerInfo/GuideHeader.csb", "CSB/PlayerInfo/GuideRow.csb");
    list.setGroups({2, 9, 9, 9});
    // Looks the cell up anew on each call, because a row number can stand for another header once
    // a group opens or folds.
    const auto heightOf = [&](int row) { return Stage::middleOf(*list.cellOf(row)).y; };
    tapRow(stage, list, 0);
    list.scrollTo({0, 140});
    // Row numbers count the entries of the open group. With the 2 entries of group 0 in rows 1 and
    // 2, row 3 is the header of group 1.
    tapRow(stage, list, 3);
    EXPECT_EQ(list.openGroup(), 1);
    EXPECT_EQ(list.offset().y, 0);  // the first row never comes down from the top

    list.scrollTo({0, 30});
    const float first = heightOf(0);
    list.reorderData(0);  // the open group is below it
    EXPECT_EQ(heightOf(0), first);

    // Group 0 is still open, so row 4 is the header of group 2. When the tap folds the two entries
    // above it, that header becomes row 2, which is why the height of row 2 is compared with the
    // former one of row 4.
    list.setGroups({2, 9, 9, 9, 1, 1, 1, 1});
    list.scrollTo({0, 280});
    const float third = heightOf(4);
    tapRow(stage, list, 4);  // and above it
    EXPECT_EQ(heightOf(2), third);
    // A second tap folds group 2 as well and leaves the eight headers.
    EXPECT_EQ(tapRow(stage, list, 2).all<GroupList>()[0]->rows(), 8);
}

TEST(Notices, TheBoardShowsWhatIsOpenNowAndThenItsPictures) {
    TestStage stage{account()};
    const int64_t now = the<ServerClock>().getTimeStamp();
    // Both times are seconds relative to now. The start counts as open and the end doesn't: "A"
    // begins this very second and is shown, "Over" ends this second and isn't.
    const auto notice = [&](std::string_view content, int64_t from, int64_t until) {
        return Json{{"content", content}, {"start_date", now + from}, {"end_date", now + until}};
    };
    the<NoticeData>().setData({{"inside_notice", Json::array({{{"Over", notice("gone", -9, 0)}},
                                                              {{"A", notice("first", 0, 99)}},
                                                              {{"B", notice("<div>second</div>", -9, 99)}}})}});
    the<NoticeData>().setPicData(Json::parse(R"({"api_return": [{"pid": "oath"}, {"pid": "none"}, {"pid": "oath"}]})"));
    stage.open<NoticeLayer>(NoticeLayer::Pictures::afterwards);
    EXPECT_EQ(stage.text("text"), "first");
    EXPECT_EQ(tapRow(stage, *stage.all<NoticeBtnList>()[0], 1).text("text"), "second");
    auto& text = stage.get<ScrollView>("text");
    // Doubling the content's height makes room to scroll, so that a jump back to the top would
    // show in the offset.
    text.setContentSize({text.size.width, 2 * text.size.height});
    text.scrollTo({0, 80});
    tapRow(stage, *stage.all<NoticeBtnList>()[0], 1);
    EXPECT_EQ(text.offset().y, 80) << "a tap on the title that is shown moves nothing";

    stage.tap("closeNode");
    // Three pictures are listed but two are confirmed, so "none" is passed over. The button is
    // hidden when a picture appears and must be there 0.2 seconds later.
    for (int picture = 0; picture < 2; ++picture) {
        EXPECT_FALSE(stage.shows("btnSure"));
        stage.wait(0.2).tap("btnSure");
    }
    EXPECT_FALSE(stage.isOpen<NoticeLayer>());
}

TEST(Titles, AWornTitleAddsItsBonusAndShowsInTheProfile) {
    TestStage stage{account().full().vip(0)};
    stage.setTable("titleconfig", R"({"1_title": {"name": "Open Hand", "title_type": "gift", "need": {"lv": 1},
                                                  "desc": "%d", "offer": {"hp": 150}}})");
    // The server gets the table that the client has just been given. Both must know "1_title",
    // since the client lists it and the server has to grant it.
    stage.server().withWorld(
        [](World& world) { world.content.replaceTable("titleconfig", the<DICT>().serverTitleCfg.dump()); });
    stage.open<PlayerInfoLayer>();
    stage.tap("exname").settle();
    const int64_t hp = std::stoll(stage.text("hpText"));
    tapRow(stage, groups(stage), 0).tap("btnTitle").settle();
    EXPECT_GE(std::stoll(stage.text("hpText")), hp + 150);
    EXPECT_TRUE(stage.shows("worn"));
    EXPECT_FALSE(stage.shows("btnTitle"));
    stage.tap("btnClose").settle();
    EXPECT_EQ(stage.text("row4/value"), "Open Hand");
}

TEST(Titles, ARefusedListLeavesThePlayerInTheProfile) {
    TestStage stage{account().full()};
    stage.open<PlayerInfoLayer>();
    stage.fail(Req::MainEnterTitle, Fault::refuse(11));
    stage.tap("exname").settle();
    EXPECT_FALSE(stage.isOpen<TitleLayer>());
    EXPECT_TRUE(stage.isOpen<PlayerInfoLayer>());
}

// The late reply lets the second tap fall into the wait. One tap on btnClose must be enough; a
// second screen would still be open after it.
TEST(Titles, ASecondTapWhileTheyAreAskedForOpensNoSecondScreen) {
    TestStage stage{account().full()};
    stage.open<PlayerInfoLayer>();
    stage.fail(Req::MainEnterTitle, Fault::late(1));
    stage.tap("exname").tap("exname").settle().tap("btnClose").settle();
    EXPECT_FALSE(stage.isOpen<TitleLayer>());
}
