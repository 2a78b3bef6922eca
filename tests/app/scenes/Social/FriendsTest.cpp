/*
 * Opens the friends layer on a stage and works it by the names of its nodes, once for the table of
 * screens and once for the tests. What the player already has is written into the server's Friends
 * and GiftRecords state before the stage starts. After the taps, the tests look at the saved
 * account, the toasts and the open layers.
 */
#include <gmock/gmock.h>

#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/UI/MainCity/Friend/FriendLayer.h"
#include "engine/widgets/TextField.h"
#include "rules/Calendar.h"
#include "server/families/social/Friends.h"
#include "server/families/social/Gifts.h"

using namespace testing;
using Language::getLanText;

namespace {

// Made-up ones, from the highest level down.
constexpr char strong[] = "900001", middling[] = "900090";

// The list is captured by value, so the callback keeps its own copy after this function has
// returned.
TestAccount sociable(std::vector<std::string> uids = {strong, middling, "900030", "900150", "900200"}) {
    return account().full().with([uids](Account& player) { player.state<Friends>().uids = uids; });
}

void reach(TestStage& stage) {
    stage.open<FriendLayer>();
}

// The third button in the row of 900090 is "player900090/btn3".
std::string button(const std::string& uid, int number) {
    return "player" + uid + "/btn" + std::to_string(number);
}

}  // namespace

SCREENS(Friends) {
    const auto others = [](TestStage& stage) {
        reach(stage);
        stage.tap("others");
    };
    // Without friends the layer opens on the others, so FriendsNone has to tap its way to the
    // empty list of friends.
    return {{.name = "Friends", .reach = reach, .player = sociable()},
            {.name = "FriendsOthers", .reach = others, .player = sociable()},
            {.name = "FriendsNone",
             .reach =
                 [](TestStage& stage) {
                     reach(stage);
                     stage.tap("friends");
                 },
             .player = account().room("3_4")}};
}

TEST(FriendsScreen, OpensWhereThePlayerHasSomethingToDo) {
    for (const bool hasFriends : {false, true}) {
        TestStage stage{hasFriends ? sociable() : account().full()};
        reach(stage);
        EXPECT_EQ(stage.shows("friendsBar"), hasFriends);
        EXPECT_EQ(stage.shows("othersBar"), !hasFriends);
    }
}

TEST(FriendsScreen, AddsAFriendOnce) {
    const auto find = [](TestStage& stage) {
        auto& field = *stage.all<TextField>().back();
        // The blanks before and inside the number must not keep the search from finding 900090.
        field.setText(" 900 090");
        stage.tap("btnSearch");
    };
    walkOnABadLine(
        {.player = account().full(),
         .steps = {{.take = reach}, {.take = find}, {.take = [](TestStage& stage) { stage.tap(button(middling, 3)); }}},
         .arrived = [](TestStage& stage) {
             // ElementsAre matches the whole list, so a friend added twice fails here just as a
             // missing one does.
             EXPECT_THAT(stage.savedAccount().state<Friends>().uids, ElementsAre(middling));
             stage.tap("friends").settle();
             EXPECT_EQ(stage.text("count"), "1/50");
         }});
}

TEST(FriendsScreen, OffersWhatIsLeftForToday) {
    TestStage stage{sociable({strong}).vip(0).with([](Account& player) {
        // Today's fight with this friend and his gift are both used up before the layer opens, so
        // buttons 1 and 2 answer with a toast.
        player.state<Friends>().fought = {strong};
        player.state<GiftRecords>().turns = {strong};
    })};
    reach(stage);
    stage.tap(button(strong, 1)).settle();
    EXPECT_TRUE(stage.toasted(getLanText("FrindTip2")));
    EXPECT_FALSE(stage.isOpen<FightChooseLayer>());
    stage.tap(button(strong, 2)).settle();
    EXPECT_TRUE(stage.toasted(getLanText("FriendGiftSpent", 4)));

    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1).settle().wait(0.1);
    // The same button that gave a toast above now opens the choice of fighters.
    stage.tap(button(strong, 1)).settle();
    EXPECT_TRUE(stage.isOpen<FightChooseLayer>());
}
