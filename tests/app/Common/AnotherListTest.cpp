/*
 * Opens four screens that show one list or another in the same place, scrolls the first list to
 * its end, taps over to the other and expects that one at offset 0. Each ListCase brings its own
 * way to open the screen and the name of the node to tap; the loop does the rest on a fresh stage.
 */
#include <gmock/gmock.h>

#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Friend/FriendLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildListLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerScoreLayer.h"
#include "engine/widgets/GridView.h"
#include "server/Call.h"
#include "server/families/social/Gifts.h"

namespace {

struct ListCase {
    std::string name;
    std::function<void(TestStage&)> open;
    std::string toAnother;  // what is tapped
};

// The longest, of those that a screen shows.
GridView& listOf(TestStage& stage) {
    // Searched anew at each call, since a tap may change which grid is the longest. At least one
    // grid must be there, as the maximum of an empty range is undefined.
    return *std::ranges::max(stage.all<GridView>(), {}, [](GridView* list) { return list->maxOffset().y; });
}

}  // namespace

// He has read one to its end.
TEST(Lists, AnotherOneInTheSamePlaceBeginsAtItsTop) {
    // Both requests get their handlers before the layer opens. The replies differ in form: the
    // first is a bare array, the second an object with the array under "guilds".
    const auto scores = [](TestStage& stage) {
        const Json many = Json::array(std::vector<Json>(15, {{"name", "Lei Tianyou"}}));
        stage.server().serve(Req::GuildMonTowerTop, [=](Call& call) { call.reply("mon_tower_top", many); });
        stage.server().serve(Req::GuildAllMon_TowerTop, [=](Call& call) {
            call.reply("all_mon_tower_top", {{"guilds", many}});
        });
        open<MonsTowerScoreLayer>(stage.scene());
    };
    for (const ListCase& one :
         {ListCase{"gifts",
                   [](TestStage& stage) {
                       FromCity::giftRecords(stage.scene(), {});
                       stage.settle().tap("make_trouble");
                   },
                   "has_send"},
          {"tower", scores, "tabs/tab222"},
          {"guilds", [](TestStage& stage) { open<UNListViewLayer>(stage.scene()); }, "btnRight"},
          {"players", [](TestStage& stage) { open<FriendLayer>(stage.scene()), stage.settle().tap("others"); },
           "btnOthers"}}) {
        SCOPED_TRACE(one.name);
        TestStage stage{account().full().with([](Account& me) {
            // Twelve records each way, so that received and sent gifts are both long enough to
            // scroll.
            for (int number = 0; number < 12; ++number) {
                me.state<GiftRecords>().received.push_back({"900030", me.uid, 4, me.caughtUpTo});
                me.state<GiftRecords>().sent.push_back({me.uid, "900070", 1, me.caughtUpTo});
            }
        })};
        one.open(stage);
        stage.settle();
        listOf(stage).scrollTo(listOf(stage).maxOffset());
        // Without a list that has really moved, the 0 below would prove nothing.
        ASSERT_GT(listOf(stage).offset().y, 50);
        stage.tap(one.toAnother).settle();
        EXPECT_EQ(listOf(stage).offset().y, 0);
    }
}
