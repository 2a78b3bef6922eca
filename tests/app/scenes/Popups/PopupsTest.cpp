/*
 * Checks the popups that follow the server's replies and the rooms of the campaign. For levels,
 * bonds and gifts a reply is merged, its news waits in `Replies` or `FlowersAndEggs` where it
 * isn't shown at once, and a show call uses it up. The campaign's stories are tapped through on a
 * small map instead, and what has been read is remembered in the settings for each player.
 */
#include <gmock/gmock.h>

#include "app/Common/Story/ComDungeonInterlude.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Openers.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Popups/CampaignStory.h"
#include "app/scenes/Popups/FlowersAndEggs.h"
#include "app/scenes/Popups/ReplyPopups.h"
#include "app/scenes/UI/Leader/LeaderLevelUp.h"
#include "engine/base/Settings.h"

using Language::getLanText;
using testing::ElementsAre;

namespace {

constexpr char levelUp[] = R"({"client_message": {"lv_up": {"old_lv": 4, "new_lv": 5}}})";

// Two floors of two rooms; the player stands on the second.
struct StoryStage : TestStage {
    StoryStage() : TestStage(account()) {
        // Room 1_1 alone has texts and talks, so whatever another room tells must come from its
        // place on the floor.
        setTable("roomsconfig", R"({
            "1_1": {"room_id": "1_1", "dungeon_type": 1, "content": "At dawn...", "contentend": "At dusk..."},
            "1_2": {"room_id": "1_2", "dungeon_type": 1},
            "2_1": {"room_id": "2_1", "dungeon_type": 1},
            "2_2": {"room_id": "2_2", "dungeon_type": 1}})");
        setTable("npctalk", R"({"1_1_before": [[{"id": "2_card", "content": "Go!"}]],
                                "1_1_after": [[{"id": "2_card", "content": "Won!"}]]})");
        // Comes after both tables, so that the campaign is arranged from them and not from the
        // usual rooms; the player's progress is then laid over it.
        the<DungeonData>().reorgCfg();
        the<DungeonData>().setUsrDungeonInfo(
            Json::parse(R"({"dungeon_info": {"1_1": {"star": 3}, "1_2": {"star": 3}}})"));
    }

    // Taps through all that is told, and answers what that was.
    std::string read(const std::string& roomId, StoryTime time) {
        // Collects "page " and "talk " in the order they appear. The result stays empty if there
        // is nothing to tell, and is "no end" if the callback hasn't come after 20 taps.
        std::string told;
        bool done = false;
        the<DungeonData>().setCurRoomId(roomId);
        // `exchange` returns the earlier value, so a second call of the callback fails the test.
        ComFunc::showFightDialog(roomId, time, scene(), [&] { EXPECT_FALSE(std::exchange(done, true)); });
        for (int taps = 0; !done && taps < 20; ++taps) {
            wait(1);
            if (done) break;
            const std::string now = isOpen<ComDungeonInterlude>() ? "page " : "talk ";
            // Several taps within one page or talk are noted once.
            if (!told.ends_with(now)) told += now;
            tap(Point{600, 300}).frame();
        }
        return done ? told : "no end";
    }
    bool remembers(const std::string& key) {
        return !the<Settings>().getText(key + "_" + the<UserData>().getUserInfo().uid_).empty();
    }
};

}  // namespace

TEST(LevelUp, ShowsAtOnceUnlessABattlesEndHoldsItBack) {
    TestStage stage{account()};
    // Merged as the end of a battle, the news is just stored; the same text merged without a
    // request opens its popup at once.
    stage.merge(levelUp, Req::DungeonEnd);
    EXPECT_FALSE(stage.isOpen<LeaderLevelUp>());

    int done = 0;
    const WeakCallback<> count{stage.scene(), [&] { ++done; }};
    ComFunc::showUserLvUp(the<Replies>().userLvUpInfo, count);
    stage.merge(levelUp);
    // One popup comes from the stored news with `count`, the other from the second merge without
    // it. Closing both therefore raises `done` by one.
    ASSERT_EQ(stage.all<LeaderLevelUp>().size(), 2u);
    EXPECT_EQ(done, 0);
    for (LeaderLevelUp* popup : stage.all<LeaderLevelUp>()) popup->deleteMe();
    stage.settle();
    EXPECT_EQ(done, 1);

    // The news has been used up by now, so the callback runs at once and no popup opens.
    ComFunc::showUserLvUp(the<Replies>().userLvUpInfo, count);
    EXPECT_EQ(done, 2);
    EXPECT_FALSE(stage.isOpen<LeaderLevelUp>());
}

TEST(BondChanges, OnlyThoseOfTheHeroThatWasRaisedAreShown) {
    TestStage stage{account()};
    // The keys stand out of order on purpose: the result is sorted and counts from 1, so "0"
    // becomes index 1 and "3" becomes index 4.
    const Json changes = Json::parse(R"({"a": {"3": {"org_lv": 1, "new_lv": 2}, "0": {"org_lv": 0, "new_lv": 1}}})");
    EXPECT_TRUE(ComFunc::karmaChangesToShow(changes).empty());
    ComFunc::setKarmaOrg({"b"});
    EXPECT_TRUE(ComFunc::karmaChangesToShow(changes).empty());
    ComFunc::setKarmaOrg({"a"});
    EXPECT_THAT(ComFunc::karmaChangesToShow(changes), ElementsAre(Json{{"org_lv", 0}, {"new_lv", 1}, {"index", 1}},
                                                                  Json{{"org_lv", 1}, {"new_lv", 2}, {"index", 4}}));

    stage.merge(Json{{"karma_lv_change", changes}}.dump(), Req::CardStarUp);
    ASSERT_EQ(the<Replies>().karmaChangeInfo, changes);
    // Showing takes the stored changes away, so they can't appear a second time.
    showKarmaChange(the<Replies>().karmaChangeInfo);
    EXPECT_FALSE(the<Replies>().karmaChangeInfo.exists());
}

TEST(CampaignStory, APageIsReadOnceAndATalkOnEachFirstEntry) {
    StoryStage stage;
    EXPECT_EQ(stage.read("1_1", StoryTime::before), "page talk ");
    EXPECT_EQ(stage.read("1_1", StoryTime::after), "talk page ");
    // The page is remembered from the first reading, while the talk returns as long as the room
    // lacks `has_enter`.
    EXPECT_EQ(stage.read("1_1", StoryTime::before), "talk ");
    the<DungeonData>().setUsrDungeonInfo(Json::parse(R"({"dungeon_info": {"1_1": {"star": 3, "has_enter": true}}})"));
    EXPECT_EQ(stage.read("1_1", StoryTime::after), "");
    // A room without any story, or no room at all, must still call back, or the player would be
    // stuck.
    EXPECT_EQ(stage.read("2_1", StoryTime::before), "");
    EXPECT_EQ(stage.read("", StoryTime::before), "");
    EXPECT_TRUE(stage.remembers("Interlude_Start_1_1") && stage.remembers("Interlude_End_1_1"));
    EXPECT_FALSE(stage.remembers("Interlude_Start_2_1"));
}

TEST(CampaignStory, AnOldFloorsEndDoesNotUseUpThatOfTheCurrentOne) {
    StoryStage stage;
    // 1_2 is the last room of its floor, and the page is remembered under the floor's number. The
    // end of floor 2 has its own key and is still unread.
    EXPECT_EQ(stage.read("1_2", StoryTime::after), "page ");
    EXPECT_EQ(stage.read("1_2", StoryTime::after), "");
    EXPECT_EQ(stage.read("2_2", StoryTime::after), "page ");
    ComFunc::showDungeonInterlude();
    EXPECT_TRUE(stage.remembers("Interlude_End_1") && stage.remembers("Interlude_Start_2"));
}

TEST(FlowersAndEggs, AddUpUntilTheyAreShownAndPlayOneAtATime) {
    TestStage stage{account()};
    FlowersAndEggs& gifts = the<FlowersAndEggs>();
    // The two replies add up to 2 flowers and 3 eggs. The toast gives 99 for each flower, hence
    // 198, but the plain number of eggs.
    stage.merge(R"({"property": {"flower_num": 1, "egg_num": 3}})");
    stage.merge(R"({"property": {"flower_num": 1}})");
    gifts.doShowFlowerAndEgg();
    EXPECT_TRUE(stage.toasted(getLanText("ComFuncGetFlower", 198)));
    EXPECT_TRUE(stage.toasted(getLanText("ComFuncGetEgg") + "3" + getLanText("singleton")));
    // Both effects are already playing, so these calls add nothing and the sounds remain two.
    gifts.showFlower();
    gifts.showEgg();
    EXPECT_EQ(stage.wait(0.2).audio().effects.size(), 2u);

    // A tap takes the eggs away early; the flowers end by themselves.
    EXPECT_FALSE(stage.tap(Point{10, 10}).shows("eggs"));
    EXPECT_FALSE(stage.wait(5).shows("flowers"));
    // The first showing has used up the sums, so there is nothing left to announce.
    gifts.doShowFlowerAndEgg();
    EXPECT_FALSE(stage.shows("toast") || stage.shows("flowers"));

    gifts.showEgg();
    // The new scene covers the eggs before they end. Their unfinished effect must not block the
    // next one.
    the<Director>().push<Scene>();
    stage.frame();
    gifts.showEgg();
    EXPECT_TRUE(stage.shows("eggs")) << "the first was left behind with its scene";
}

SCREENS(GiftEffect) {
    const auto receive = [](const char* kind) {
        // Keeps `kind` by value, as the row is run after `receive` has returned.
        return [kind](TestStage& stage) {
            stage.merge(Json{{"property", {{kind, 1}}}}.dump());
            the<FlowersAndEggs>().doShowFlowerAndEgg();
        };
    };
    return {{"Flowers", receive("flower_num"), ScreenRow::byItself, 1.5},
            {"Eggs", receive("egg_num"), ScreenRow::byItself}};
}
