// A player lives through ten weeks of the calendar, and uses whatever the event hub lists by its buttons.

#include <gmock/gmock.h>

#include "app/Common/Awards/SelectAwardLayer.h"
#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Player/UserData.h"
#include "app/Days.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"
#include "server/Routes.h"

namespace {

// Answers null for an id that the player's list doesn't hold. Callers look the entry up afresh
// instead of keeping the pointer, because a claim or a purchase can change the list.
const ActivityEntry* entryOf(std::string_view id) {
    return the<ActivityData>().getAllActivityInfoById(id);
}

// The first row whose button claims or buys.
void takeARow(TestStage& stage, const std::string& id) {
    // The rows are a copy, and the place of the claimable row in it picks the cell, so the grid
    // must show the rows in the same order. With no such row, or no cell for it, nothing is
    // tapped. `use` then sees no change, and the entry is tried again on a later day.
    const std::vector<ClaimRow> rows = entryOf(id)->myData;
    const auto row = std::ranges::find_if(rows, &ClaimRow::claimable);
    Node* cell = row == rows.end() ? nullptr : stage.all<GridView>().front()->cellAt(int(row - rows.begin()));
    if (!cell) return;
    stage.tap(static_cast<UiNode*>(cell)->ui().get("btnNode")).settle();
    // Some rows let the player choose among awards before they pay out.
    if (stage.isOpen<SelectAwardLayer>()) stage.tap("check").settle().tap("btnSure").settle();
}

void buyTheFund(TestStage& stage, const std::string& id) {
    stage.tap("btnBuy").settle();
    // The question is answered directly, not by a tap on its button. The purchase has to be
    // settled before a row is looked for.
    stage.all<TipNode>().at(0)->deleteMe(TipNode::Answer::one);
    stage.settle().wait(0.3);
    takeARow(stage, id);
}

// A draw runs for some seconds before its result changes anything.
template <char const* button>
void press(TestStage& stage, const std::string&) {
    stage.tap(button).settle().wait(10);
}
// A string literal can't be a template argument, but a named array can. So each button gets its
// own instance of `press` with the signature that the table of uses needs.
constexpr char spin[] = "btnOne", roll[] = "btnRoll", chest[] = "btnNode";

// Others may have bought some of them out.
void buyAnOffer(TestStage& stage, const std::string&) {
    for (int place = 1; place <= 6; ++place)
        if (const std::string button = "offer" + std::to_string(place) + "/btnBuy"; stage.shows(button)) {
            stage.tap(button).settle();
            return;
        }
}

void smash(TestStage& stage, const std::string&) {
    stage.tap("btnBuy").settle().tap("btnSure").settle();
    // Closes whatever the purchase has opened above the hub, which would otherwise take the tap
    // meant for the egg.
    for (CLayerBase* screen : stage.all<CLayerBase>())
        if (!dynamic_cast<ActivityLayer*>(screen)) screen->deleteMe();
    stage.settle().tap("egg2").settle().wait(5);
}

// Where there is no camera, a marker stands in a landscape.
bool findAMarker(TestStage& stage) {
    stage.tap("btnStart").settle().wait(0.7).tap(Point{600, 300}).wait(2.5);
    // The request is the proof that the tap hit a marker. The page is left in either case, so a
    // miss can be tried again on another day.
    const bool found = stage.lastSent(Req::ARGacha).exists();
    stage.tap("btnBack").settle().wait(0.5);
    return found;
}

// How an entry is used whose page isn't only a list of rows to claim or buy.
const std::map<std::string, void (*)(TestStage&, const std::string&), std::less<>> uses{
    {"birth_continuous_charge", press<chest>},
    {"growth_fund", buyTheFund},
    {"lucky_wheel", press<spin>},
    {"lucky_grid", press<roll>},
    {"flash_sale", buyAnOffer},
    {"lucky_wheel_sale", buyAnOffer},
    {"smash_egg", smash},
};

// A notice leads elsewhere, and its hub closes; any other entry is changed by its use.
bool use(TestStage& stage, const std::string& id) {
    if (id == "concern_gift") return stage.shows("wxGifts");
    if (id == "ar_gacha") return findAMarker(stage);
    for (const char* way : {"goToNode", "btnGo"})
        if (stage.shows(way)) return stage.tap(way).settle().takeErrors().empty();
    // The value is copied before the use and compared with the entry's value afterwards. An entry
    // that has left the list by then doesn't count as used.
    const Json before = entryOf(id)->value;
    const auto special = uses.find(id);
    special == uses.end() ? takeARow(stage, id) : special->second(stage, id);
    return entryOf(id) && entryOf(id)->value != before;
}

// What he does on a day before he looks at the hub.
void playADay(TestStage& stage, Days& days) {
    // The deeds are counted in a copy of the server's account, and take effect when `keep` stores
    // it. No battle has to be fought for them.
    stage.server().withWorld([](World& world) {
        Account player = *world.accounts.find("tester", "1");
        for (const char* deed : {"campaign_win", "elite_win", "star_boss", "palace_win"}) player.deed(deed, 25);
        player.changedByOthers = true;
        world.accounts.keep({&player}, {});
    });
    // Whether these two succeed isn't checked, unlike the requests that the test itself asks.
    days.ask(Req::MainCreate_Order,
             {{"item_id", "com.example.threekingdoms.rd.1599"}, {"channel", "paypal"}, {"platform", "standalone"}});
    days.ask(Req::BuyBuyGold, {{"num", 10}});
}

int cityEvents() {
    const UserData& player = the<UserData>();
    return player.checkShowHappySky() + player.checkShowWuSheng() + player.checkLottery() +
           player.checkShowTimeZhaoCai().has_value();
}

}  // namespace

// The order within a day matters: the new day comes first, then the player's deeds and purchases,
// and then the hub's list is fetched, so that it can show what they have earned.
TEST(TheCalendar, IsMetWholeInTenWeeks) {
    // An entry whose price he couldn't pay would stay unused and fail the last check.
    TestAccount player = account().full().vip(12).gold(50'000'000).coin(100'000).stuff("soul", 5000);
    for (const char* id : {"7_item", "12_item", "23_item", "30_item", "31_item"}) player.stuff(id, 500);
    TestStage stage{player};
    Days days(stage);
    std::set<std::string> met, used;
    for (int day = 0; day < 70; ++day) {
        days.sleepUntil(9);
        ASSERT_TRUE(days.ask(Req::NewDayInfo));
        playADay(stage, days);
        ASSERT_TRUE(days.ask(Req::MainActivesTime));
        const int inTheCity = cityEvents();
        EXPECT_TRUE(inTheCity >= 1 && inTheCity <= 3) << inTheCity << " events in the city on day " << day;
        ASSERT_TRUE(days.ask(Req::ActiveGetActiveInfo));
        std::vector<std::string> listed;
        // The ids are copied, because using one entry can change the list while the others still
        // wait for their turn.
        for (const ActivityEntry& entry : the<ActivityData>().getAllActivityInfo()) listed.push_back(entry.myId);
        EXPECT_GE(listed.size(), 6u) << "on day " << day << ": " << testing::PrintToString(listed);
        EXPECT_LE(listed.size(), 12u) << "on day " << day << ": " << testing::PrintToString(listed);
        met.insert(listed.begin(), listed.end());

        for (const std::string& id : listed) {
            // One successful use in the ten weeks is enough. An entry that had nothing to give
            // today is opened again on the next day that lists it.
            if (used.contains(id)) continue;
            stage.open<ActivityLayer>(id);
            stage.wait(0.3);
            if (use(stage, id)) used.insert(id);
            // The next entry needs an empty scene, whether the hub has closed itself or still has
            // dialogs above it.
            stage.settle().scene().content().removeChildren();
        }
    }
    stage.server().withWorld([&](World& world) {
        for (const auto& [id, rules] : world.content.own("activities").members()) {
            if (rules["elsewhere"].toBool()) continue;
            EXPECT_TRUE(met.contains(id)) << id << " was never listed";
            EXPECT_TRUE(used.contains(id)) << id << " was of no use";
        }
    });
}
