/*
 * Plays one long story through the social features, first by tapping in the city and then by
 * asking the server through Days. The uid of the stranger found at the start ties the steps
 * together, so their order matters.
 */
#include <gmock/gmock.h>

#include "app/Data/Social/FriendData.h"
#include "app/Days.h"
#include "app/Language/Language.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/MainCity/Friend/PlayerInfoNode.h"
#include "server/families/player/Mailbox.h"
#include "server/families/social/Friends.h"
#include "server/families/social/Gifts.h"

using namespace testing;
using Language::getLanText;

// From the city's own buttons: a friend is found, looked at, given a gift and challenged; his thanks come by mail.
TEST(SocialRoad, LeadsFromAStrangerToAFriendWhoGivesThanks) {
    CityStage stage{account().room("4_1").gold(5000)};
    stage.tap("friendBtn").settle();
    // The first player recommended is taken, so the test depends on no particular uid. His row has
    // the same name among the others and among the friends.
    const std::string uid = the<FriendData>().getFriendRecommendList().at(0)["uid"].toText();
    const std::string row = "player" + uid;
    stage.tap(row + "/btn3").settle().tap("friends").settle();
    stage.tap(row + "/head").settle();
    ASSERT_TRUE(stage.isOpen<PlayerInfoNode>());
    stage.tap("btnNode2").settle().tap("offer1/btnNode").settle();
    EXPECT_TRUE(stage.toasted(getLanText("RGiftTip9")));

    Days days(stage);
    const Json team{{"pos_1", "leader"}};
    EXPECT_TRUE(days.ask(Req::FriendFightStart, {{"other_uid", uid}, {"card_deck", team}}));
    EXPECT_TRUE(days.ask(Req::FriendFightEnd, {{"other_uid", uid}, {"result", 1}}));
    // The same friend can't be challenged a second time on one day.
    EXPECT_FALSE(days.ask(Req::FriendFightStart, {{"other_uid", uid}, {"card_deck", team}}));

    for (int day = 0; day < 9; ++day) days.sleepUntil(12);
    ASSERT_TRUE(days.ask(Req::MailGetMails));
    const Account me = stage.savedAccount();
    // Nine sleeps have gone by, and Times(1) makes sure the thanks came once and not again with
    // each new day.
    EXPECT_THAT(me.state<Mailbox>().letters, Contains(Field(&Letter::title, "Your flowers")).Times(1));
    ASSERT_TRUE(days.ask(Req::MailGetAllAward));
    ASSERT_TRUE(days.ask(Req::MainSingleTop, {{"top_type", "total_strength"}}));
    EXPECT_GT(days.reply()["me_rank"].toInt(), 0);
}
