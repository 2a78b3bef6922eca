/*
 * Plays the award hub, its pages and the stores behind them on a TestStage that is tapped, handed
 * replies and moved through time. Tests of a whole claim give the stage an account, open
 * AwardLayer at one entry and then read the saved account, the toasts and the stores. Tests of a
 * single page put it on a NotingHub, which writes down what the page asks for instead of carrying
 * it out. Where many days or claims are needed, Days sends requests and sleeps to a given hour
 * with no screen open. The stores are reached through the<...>(), so screens, Days and
 * expectations in one test look at the same data.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Activities/HappySkyData.h"
#include "app/Data/Player/UserData.h"
#include "app/Days.h"
#include "app/Network/ServerClock.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/Arena/PvpSelectNode.h"
#include "app/scenes/UI/Dungeon/DungeonScene.h"
#include "app/scenes/UI/HeroSys/HeroList.h"
#include "app/scenes/UI/Leader/Looks/MainHeroDecorationNode.h"
#include "app/scenes/UI/MainCity/Award/AwardLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/AchievementLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailyTaskBox.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailyTaskLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailywardLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/Milestones.h"
#include "app/scenes/UI/MainCity/Award/Pages/MonthYearNode.h"
#include "app/scenes/UI/MainCity/Award/Pages/SignInDialogs.h"
#include "app/scenes/UI/MainCity/Award/TimeAwardLayer.h"
#include "app/scenes/UI/MainCity/Buy/BuyGoldLayer.h"
#include "app/scenes/UI/MainCity/Buy/BuyStaminaLayer.h"
#include "app/scenes/UI/MainCity/GaCha/GaChaLayer.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayGodLayer.h"
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"
#include "app/scenes/UI/MainCity/WilOpen/WillOpenLayer.h"
#include "engine/base/Settings.h"
#include "rules/Calendar.h"
#include "server/Content.h"
#include "server/GameServer.h"
#include "server/families/awards/Rewards.h"

using testing::ElementsAre;

namespace {

// The short wait lets the opened page run for a moment before the caller taps it or reads its
// cells.
void openOn(TestStage& stage, std::string entry) {
    stage.open<AwardLayer>(entry);
    stage.wait(0.3);
}

// Turns a table of deeds into an account change that replays them one by one when it is applied.
// The table is captured by value, so the change can be applied after the argument is gone.
TestAccount::Change having(Amounts deeds) {
    return [deeds](Account& account, const Content&) {
        for (const auto& [kind, times] : deeds) account.deed(kind, times);
    };
}

// Keeps the store's own order, so a test can check the sorting as well as the contents.
std::vector<std::string> listedEntries() {
    std::vector<std::string> ids;
    for (const ActivityEntry& entry : the<ActivityAwardData>().getAllActivityInfo()) ids.push_back(entry.myId);
    return ids;
}

// A hub that only notes what its page asks for.
struct NotingHub final : ActivityHost {
    // Notes a claim as its type and id with a space between, so claiming row 1 of "cards" reads
    // "cards 1".
    void requestToGetAward(const Claim& claim) override {
        asked.push_back(claim.award_type + " " + claim.award_id.toText());
    }
    void requestToSendShare(const Json& id) override { asked.push_back("shared " + id.toText()); }
    void updateActivity() override {}
    void leave() override { asked.push_back("left"); }

    template <class Page>
    Page& show(TestStage& stage, std::string_view kind, std::string_view rows) {
        // Clears the page shown before, so that a node name or the first GridView found belongs to
        // the new page. The page holds on to this hub by reference, so the hub has to outlive it.
        stage.scene().content().removeChildren();
        Page& page = stage.add<Page>(*this);
        page.pos = {430, 94};
        page.updateUI(ActivityEntry::of(kind, "", {}, Json::parse(rows)));
        stage.wait(0.2);
        return page;
    }

    std::vector<std::string> asked;
};

// The id must be in the store's list: the lookup yields a pointer that is dereferenced here
// without a test, unlike in placeOfTask, which allows for a missing entry.
const ActivityEntry& entry(std::string_view id) {
    return *the<ActivityAwardData>().getAllActivityInfoById(id);
}

// Gives the task's index among the rows of "daily_task", which also serves as its cell number in
// the page's list. An entry that is absent and a task that is not listed both come out as nullopt.
std::optional<int> placeOfTask(std::string_view id) {
    const ActivityEntry* daily = the<ActivityAwardData>().getAllActivityInfoById("daily_task");
    const std::vector<ClaimRow> tasks = daily ? daily->myData : std::vector<ClaimRow>();
    const auto task = std::ranges::find(tasks, Json(id), &ClaimRow::award_id);
    return task == tasks.end() ? std::nullopt : std::optional(int(task - tasks.begin()));
}

}  // namespace

SCREENS(AwardHub) {
    // One account serves all the hub entries below: its level, task tokens and deeds give the
    // pages something to show.
    const TestAccount player = ScreenRow::wellOff()
                                   .lv(22)
                                   .stuff("taskToken", 80)
                                   .with(having({{"campaign_win", 4}, {"meal", 1}, {"campaign_room", 7}}));
    ScreenRows rows;
    // The lambda captures just the pointer, which stays valid after the loop because string
    // literals last as long as the program.
    for (const char* id :
         {"daily_task", "month_award", "honor_award", "continue_7_login", "task_award", "lv_up_award", "stamina_award",
          "growth_fund", "year_month_allowance", "dudu_ticket", "five_star_assess", "super_vip"})
        rows.push_back({.name = std::string("Awards-") + id,
                        .reach = [id](TestStage& stage) { openOn(stage, id); },
                        .wayOut = "closeNode",
                        .player = player});
    // The deduced return type is a plain value, so the first row is copied out before the
    // temporary list it came from is destroyed.
    const auto someAwards = [] {
        return ClaimRow::listOf(Json::parse(R"([{"can_get": true, "award": {"coin": 60, "96_item": 1}}])"))[0];
    };
    // The callbacks run after this function has returned, so they take someAwards by copy.
    rows.push_back(
        {"Awards-chest", [=](TestStage& stage) { open<DailyTaskBoxInfo>(stage.scene(), someAwards()); }, "btnClose"});
    rows.push_back({"Awards-signInChest",
                    [=](TestStage& stage) { open<DailyAwardBoxInfo>(stage.scene(), someAwards().awardList); },
                    ScreenRow::outside});
    rows.push_back({"Awards-makeUp",
                    [](TestStage& stage) {
                        // Static because the dialog receives the hub by reference and stays open
                        // after this lambda ends.
                        static NotingHub hub;
                        open<DailySureEnterlLayer>(stage.scene(), hub, 2, 20);
                    },
                    "btnCancel"});
    rows.push_back({"Awards-timed", [](TestStage& stage) {
                        open<TimeAwardCellNode>(stage.scene(), *the<ActivityData>().getTimeAward()).feed(42);
                    }});
    rows.push_back({"Awards-preview", [](TestStage& stage) {
                        the<UserData>().getUserInfo().next_guide_step_ = 5;
                        open<WillOpenLayer>(stage.scene());
                    }});
    return rows;
}

// The replies name honor_award third, yet it must stand first after a reply with its red point,
// and stay first when later replies give the red point to lv_up_award. Tags go by the place in the
// reply, not in the sorted list: honor_award takes the third tag, "hot". The fourth entry, "odd",
// has no tag left and falls back to "normal", and its name falls back to "Event".
TEST(AwardHub, KeepsTheOrderOfItsOpeningAndEachTagWithItsRow) {
    TestStage stage;
    const auto reply = [](std::string_view red) {
        return R"({"usual_award": [{"lv_up_award": []}, {"dudu_ticket": {}}, {"honor_award": []}, {"odd": []}],
                   "active_type": ["new", "normal", "hot"],
                   "property": {"ticket": 10, "red_point": {")" +
               std::string(red) + R"(": true}}})";
    };
    stage.merge(reply("honor_point"));
    stage.merge(reply("lv_up_point"), Req::ActiveGetUsualActiveInfo);
    EXPECT_THAT(listedEntries(), ElementsAre("honor_award", "lv_up_award", "dudu_ticket", "odd"));
    stage.merge(reply("lv_up_point"));
    EXPECT_EQ(listedEntries().front(), "honor_award");
    EXPECT_EQ(the<ActivityAwardData>().getAllActivityStateByTag("honor_award"), "hot");
    EXPECT_EQ(the<ActivityAwardData>().getAllActivityStateByTag("odd"), "normal");
    EXPECT_EQ(entry("odd").myName, "Event");
}

TEST(ActivityStores, ShapeTheRunningActivitiesAndTheCarnival) {
    TestStage stage;
    stage.merge(
        R"({"active": [{"smash_egg": {"name": "Two\nLines", "smashToken": 7, "exchange_award": [{"award": {"gold": 5}}]}},
                               {"lucky_wheel": {"name": "", "award": [{"coin": 9}], "tips": [{"name": "Ma", "award": {"gold": 3}}]}}],
                    "return_info": {"end_time": 99, "award": [{"login_award": {"award": [{"award_id": 1}]}}]}})");
    const ActivityData& store = the<ActivityData>();
    EXPECT_EQ(store.getAllActivityInfo()[0].myNameNew, "Two Lines");
    EXPECT_EQ(store.getAllActivityInfo()[0].myData[0].awardList[0].num_, 5);
    // The token count sent inside the activity has to arrive in the player's stuff as well, where
    // other screens look it up.
    EXPECT_EQ(ComFunc::getStuffInfoById("smashToken").myNum_, 7);
    EXPECT_EQ(store.getAllActivityInfo()[1].award[0].num_, 9);
    EXPECT_THAT(store.getAllActivityInfo()[1].record, ElementsAre("Ma has won Gold x 3"));
    EXPECT_EQ(the<BackAwardData>().getAllActivityInfo()[0].value["end_time"], Json(99));
    // An empty list of activities must not wipe the ones already held: the first key is still
    // "smash_egg" afterwards.
    stage.merge(R"({"active": []})");
    EXPECT_EQ(store.getActivityFirstKey(), "smash_egg");

    // Both rows can be claimed, but with the day at 1 just the first of the two named groups,
    // "lv", may show a red tip. The 8 of max_value has to become the amount of the final award.
    stage.merge(
        R"({"joy_info": {"day": 1, "day_name": ["lv", "card"], "final_point_info": {"award_item": "coin", "max_value": 8},
        "day_joy": [[{"name": "lv_up", "award": [{"can_get": true}]}], [{"name": "card_star", "award": [{"can_get": true}]}]]}})",
        Req::ActiveGetJoyInfo);
    EXPECT_TRUE(the<HappySkyData>().getRedTip("lv", "lv_up"));
    EXPECT_FALSE(the<HappySkyData>().getRedTip("card"));
    EXPECT_EQ(the<HappySkyData>().getHappySkyLastInfo().awardinfo.num_, 8);
}

TEST(ClaimList, StandsAtTheNextRowToDo) {
    TestStage stage;
    NotingHub hub;
    // g: claimed, c: claimable, b: both flags, -: still ahead
    const auto topRow = [&]<class Page>(std::string_view states, std::type_identity<Page>) {
        std::vector<Json> rows;
        for (const char state : states)
            rows.push_back({{"has_got", state == 'g' || state == 'b'}, {"can_get", state == 'c' || state == 'b'}});
        hub.show<Page>(stage, "any", Json::array(rows).dump());
        return stage.all<GridView>()[0]->offset().y / ClaimListPage::rowHeight;
    };
    // In "gg-c---" the claimable row 3 wins over the row still ahead at 2. In "gbg----" the row
    // with both flags counts as claimed, so the list stands at 3. A list that is all claimed, or
    // short like "gc", stays at 0. In "ggggc" the list cannot scroll to row 4: it stops with 458.5
    // units of rows left below its top, at 5 - 458.5 / 190, about 2.59.
    const std::pair<std::string_view, float> cases[]{{"", 0},        {"gc", 0},    {"gg-c---", 3},
                                                     {"gbg----", 3}, {"ggggg", 0}, {"ggggc", 5 - 458.5f / 190}};
    for (const auto& [states, top] : cases)
        EXPECT_FLOAT_EQ(topRow(states, std::type_identity<PlayerUpAwardLayer>()), top) << states;
    // The same states give another answer here: on the fund's page a row with both flags still
    // counts as claimable, so the list stands at row 1. The achievement page stays at the top even
    // with a claimable row further down.
    EXPECT_EQ(topRow("gbg----", std::type_identity<GrowthFundLayer>()), 1);
    EXPECT_EQ(topRow("gg-c---", std::type_identity<AchievementLayer>()), 0);
}

// The one meal already had makes its task claimable, and the steps expect it in the top cell. Gold
// starts at 0, so the exact totals would reveal a second payment as well as a lost one.
TEST(AwardHub, ATaskIsPaidOnceOnAnyLine) {
    walkOnABadLine(
        {.player = account().gold(0).with(having({{"meal", 1}})),
         .steps = {{[](TestStage& stage) { open<AwardLayer>(stage.scene(), "daily_task"); }}, {[](TestStage& stage) {
                       stage.tap(static_cast<UiNode*>(stage.all<GridView>()[0]->cellAt(0))->ui().get("btnNode"));
                   }}},
         .arrived = [](TestStage& stage) {
             EXPECT_EQ(stage.savedCount("gold"), 5000);
             EXPECT_EQ(stage.savedCount("taskToken"), 10);
         }});
}

// With 30 points the second chest must refuse with a toast and the first must pay. The refused
// dialog stays open, so it is closed before the other chest is tapped. The has_got flag is read
// from the store, which shows that the reply reached it.
TEST(AwardHub, AChestOpensOnlyWithItsPointsAndItsReply) {
    TestStage stage{account().gold(0).stuff("taskToken", 30)};
    openOn(stage, "daily_task");
    stage.tap("chest2").settle().tap("btnRecieve").settle();
    EXPECT_TRUE(stage.toasted("Earn more Task Points to open it."));
    stage.tap("btnClose").settle().tap("chest1").settle().tap("btnRecieve").settle();
    EXPECT_EQ(stage.savedCount("gold"), 20000);
    EXPECT_TRUE(the<ActivityAwardData>().getDailyTaskBox()[0].has_got);
}

// The guide step is set low so that "guild_monster" is still shut: its button may neither set a
// destination nor close the hub. "buy_gold" is open at the same step, so the hub is asked to
// leave.
TEST(AwardHub, ATaskLeavesTheHubOnlyForAFeatureThatIsOpen) {
    TestStage stage{account()};
    NotingHub hub;
    the<UserData>().getUserInfo().next_guide_step_ = 1;
    hub.show<DailyTaskLayer>(stage, "daily_task", R"([{"ui": "guild_monster"}])");
    stage.tap("btnNode");
    EXPECT_EQ(the<JumpFunc>().KindDoGo, "");
    EXPECT_THAT(hub.asked, ElementsAre());
    hub.show<DailyTaskLayer>(stage, "daily_task", R"([{"ui": "buy_gold"}])");
    stage.tap("btnNode");
    EXPECT_THAT(hub.asked, ElementsAre("left"));
}

// Walks the account along the rooms, which must be listed in playing order. With won at 1 the
// account stands at 2_9, so "trial" from 2_6 is offered while "leader", "arena" and "elite" are
// not. The extra last round stands at 3_2, past all four rooms.
TEST(AwardHub, OffersADailyTaskOnlyOnceItsFeatureIsOpen) {
    const std::pair<const char*, std::string> tasksAndTheirRooms[]{
        {"trial", "2_6"}, {"leader", "2_9"}, {"arena", "2_10"}, {"elite", "3_1"}};
    for (size_t won = 0; won <= std::size(tasksAndTheirRooms); ++won) {
        const std::string room = won < std::size(tasksAndTheirRooms) ? tasksAndTheirRooms[won].second : "3_2";
        TestStage stage{account().room(room).lv(40)};
        Days(stage).ask(Req::ActiveGetUsualActiveInfo);
        // The counter is stepped inside the expectation, which works because EXPECT_EQ evaluates
        // its arguments once.
        for (size_t place = 0; const auto& [task, itsRoom] : tasksAndTheirRooms)
            EXPECT_EQ(placeOfTask(task).has_value(), place++ < won) << task << " before " << room;
    }
}

// The claim is sent before any list is asked for and must succeed on the strength of the deed
// alone. The list is then read after the next midnight, so the task's absence comes from the
// account's room and level, not from its having just been claimed.
TEST(AwardHub, PaysForADailyTaskThatIsDoneBeforeItIsOffered) {
    for (const auto& [room, level] : {std::pair{"3_9", 40}, {"4_3", 17}}) {
        TestStage stage{account().room(room).lv(level).with(having({{"daily_trial", 1}}))};
        Days days(stage);
        EXPECT_TRUE(days.claim("daily_task", "daily")) << room;
        days.sleepUntil(0);
        days.ask(Req::ActiveGetUsualActiveInfo);
        EXPECT_EQ(placeOfTask("daily"), std::nullopt) << room;
    }
}

TEST(AwardHub, EachTasksButtonLeadsToWhereItIsDone) {
    // Each task is paired with a pointer to the isOpen check of the screen it leads to, so one
    // loop can serve different screen types.
    const std::pair<const char*, bool (TestStage::*)()> screens[]{
        {"heroLevel", &TestStage::isOpen<HeroList>}, {"skill", &TestStage::isOpen<HeroList>},
        {"weapon", &TestStage::isOpen<HeroList>},    {"draw", &TestStage::isOpen<PrayGodLayer>},
        {"shop", &TestStage::isOpen<ShopLayer>},     {"arena", &TestStage::isOpen<PvpSelectNode>},
        {"trial", &TestStage::isOpen<GaChaLayer>},   {"leader", &TestStage::isOpen<MainHeroDecorationNode>},
        {"gold", &TestStage::isOpen<BuyGoldLayer>},  {"stamina", &TestStage::isOpen<BuyStaminaLayer>}};
    CityStage stage;
    // Opens the hub afresh, brings the task's row into view and taps its button. The call to
    // value() throws if the task is not offered, so the city's account must have them all.
    const auto go = [&](const char* task) {
        open<AwardLayer>(stage.city(), "daily_task");
        stage.settle().wait(0.3);
        GridView& list = *stage.all<GridView>().back();
        list.scrollToItem(placeOfTask(task).value());
        stage.wait(0.2)
            .tap(static_cast<UiNode*>(list.cellAt(*placeOfTask(task)))->ui().get("btnNode"))
            .settle()
            .wait(0.3);
    };
    for (const auto& [task, isOpen] : screens) {
        go(task);
        EXPECT_TRUE((stage.*isOpen)() && !stage.isOpen<AwardLayer>()) << task;
        // Clears what this round opened. Three tasks lead to HeroList, and one left standing would
        // make the next check pass by itself.
        for (Node* screen : stage.city().children())
            if (dynamic_cast<CLayerBase*>(screen)) screen->remove();
    }
    // These two lead to a scene of their own, so the running scene is examined instead of the
    // city's children. It is popped again before the next round, and the hub must not reappear
    // underneath.
    for (const char* task : {"campaign", "elite"}) {
        go(task);
        const auto* map = dynamic_cast<DungeonScene*>(&the<Director>().running());
        ASSERT_TRUE(map) << task;
        EXPECT_EQ(map->showsNormalRooms(), std::string_view(task) == "campaign");
        the<Director>().popToRoot();
        stage.settle().wait(0.3);
        EXPECT_FALSE(stage.isOpen<AwardLayer>());
    }
}

// The meal already had puts its task on top at first. After midnight a request for the new day is
// sent while the hub stays open, so a changed first row means that the page followed the data
// without being reopened.
TEST(AwardHub, FollowsANewDayWhileItIsOpen) {
    TestStage stage{account().with(having({{"meal", 1}}))};
    openOn(stage, "daily_task");
    const auto firstTask = [&] {
        return static_cast<UiNode*>(stage.all<GridView>()[0]->cellAt(0))->ui().get<Label>("desc").text();
    };
    ASSERT_EQ(firstTask(), "Have a free meal");
    Days(stage).sleepUntil(0);
    Days other(stage);
    other.send(Req::NewDayInfo);
    stage.settle().wait(0.1);
    EXPECT_EQ(firstTask(), "Sign in");
}

TEST(AwardHub, AShareIsReportedForTheRowThatWasShared) {
    // The target platform has to be in place before the app starts, which is why it is set in
    // beforeApp and not in the test's body.
    TestStage stage{TestStage::Options{
        .beforeApp = [] { static_cast<RecordingHost&>(the<HostBridge>()).target = TargetSystem::android; }}};
    NotingHub hub;
    auto& page =
        hub.show<AchievementLayer>(stage, "honor_award", R"([{"award_id": "s", "task_type": "share", "url": "u"}])");
    stage.tap("btnNode");
    EXPECT_TRUE(stage.toasted("Sharing needs a newer version of the game."));
    the<Settings>().set("DE_VERSION", "a1.500");
    stage.tap("btnNode");
    EXPECT_TRUE(stage.host().argumentsOf("ShareWX").empty());  // it rests
    stage.wait(2).tap("btnNode");
    // The page is given another row between the tap and the host's answer. The report must still
    // carry "s", so the id has to be kept from the moment of sharing and not read from the current
    // rows.
    page.updateUI(ActivityEntry::of("honor_award", "", {}, Json::parse(R"([{"award_id": "other", "can_get": true}])")));
    stage.host().callBack("ShareWX", "callback");
    stage.wait(0.2);
    EXPECT_THAT(hub.asked, ElementsAre("shared s"));
}

TEST(AwardHub, TheFundAsksForVipThenDiamondsAndIsBoughtOnce) {
    TestStage stage{account().lv(10).vip(2).coin(1000)};
    openOn(stage, "growth_fund");
    // Lowers the level in the client's data alone, while the account keeps vip 2. The tap then
    // meets the vip dialog and sends nothing, and once the level is put back the purchase can go
    // through.
    the<UserData>().getUserInfo().viplv_ = 1;
    stage.tap("btnBuy").settle();
    EXPECT_FALSE(stage.lastSent(Req::ActiveBuyGrowthFund).exists());
    stage.all<TipNode>()[0]->deleteMe(TipNode::Answer::closed);
    the<UserData>().getUserInfo().viplv_ = 2;
    stage.settle().tap("btnBuy").settle();
    // The earlier dialog was deleted and has settled away, so index 0 is now the one asking about
    // the diamonds. Answering it spends the whole 1000.
    stage.all<TipNode>()[0]->deleteMe(TipNode::Answer::one);
    stage.settle();
    EXPECT_EQ(stage.savedCount("coin"), 0);
    EXPECT_FALSE(stage.shows("btnBuy"));
    EXPECT_TRUE(entry("growth_fund").myData[0].claimable());
    EXPECT_FALSE(Days(stage).ask(Req::ActiveBuyGrowthFund));
}

TEST(AwardHub, TheYearCardGoesWhenItsOfferEnds) {
    TestStage stage{account()};
    NotingHub hub;
    // 90061 seconds are 86400 + 3600 + 60 + 1, or 1d 01h 01m 01s. The expected text stops before
    // the last digit because a second may pass before it is read.
    const std::string end = std::to_string(the<ServerClock>().getTimeStamp() + 90061);
    hub.show<MonthYearNode>(
        stage, "cards",
        R"([{"award_id": 1, "state": 1, "remain_day": 3}, {"state": 0, "remain_day": -1, "end_stamp": )" + end + "}]");
    EXPECT_THAT(stage.text("timeDown"), testing::StartsWith("Offer ends in 1d 01h 01m 0"));
    stage.tap("btnMonthGet");
    EXPECT_THAT(hub.asked, ElementsAre("cards 1"));
    stage.clock().played += 90061;
    // Waits a little over a second so that the countdown can notice the jump. The year card must
    // then be gone and the month card moved to its place alone.
    stage.wait(1.1);
    EXPECT_FALSE(stage.shows("yearNode"));
    EXPECT_EQ(stage.get("monthNode").pos.x, 360);
}

TEST(AwardHub, EveryStandingAwardIsPaidOnce) {
    // Raises each kind of deed to the highest count that a row asks of it. Several rows may share
    // a kind: with counts of 5 and 20 the total must end at 20, and max keeps a smaller row from
    // lowering it again.
    const auto allDeeds = [](Account& account, const Content& content) {
        for (const char* list : {"achievements", "first_week"})
            for (const Json& row : content.own("rewards")[list].items()) {
                int64_t& done = account.deeds.total[row["of"].toText()];
                done = std::max(done, row["count"].toInt());
            }
    };
    TestStage stage{account().full().with(allDeeds).with([](Account& account) {
        account.state<Rewards>() = {.firstDay = account.day - 7, .days = 7, .hasFund = true, .hasRated = true};
    })};
    Days days(stage);
    days.ask(Req::ActiveGetUsualActiveInfo);
    for (const char* type : {"honor_award", "lv_up_award", "growth_fund", "continue_7_login", "task_award"}) {
        Json last;
        for (;;) {
            // Searches anew in each round, since a claim changes the rows. The assertion below
            // also guards the loop: a refused claim would leave its row claimable and the search
            // would find it forever.
            const auto due = std::ranges::find_if(entry(type).myData, &ClaimRow::claimable);
            if (due == entry(type).myData.end()) break;
            ASSERT_TRUE(days.claim(type, last = due->award_id)) << type << " " << last;
        }
        EXPECT_TRUE(std::ranges::all_of(entry(type).myData, &ClaimRow::has_got)) << type;
        // Asks once more for the last row paid, which must now be refused.
        EXPECT_FALSE(days.claim(type, last)) << type;
        days.ask(Req::ActiveGetUsualActiveInfo);
    }
    EXPECT_TRUE(days.claim("five_star_assess", 1));
    EXPECT_FALSE(days.claim("five_star_assess", 1));
    for (const char* type : {"honor_award", "lv_up_award", "continue_7_login", "five_star_assess"})
        EXPECT_FALSE(the<ActivityAwardData>().getRedTip(type)) << type;
}

TEST(AwardHub, TheDotOfTheFirstWeekLeadsToWhatWaitsAndGoesWithIt) {
    TestStage stage{account().lv(12).with(having({{"elite_win", 5}})).with([](Account& account) {
        // The first week began two days ago, so this is its third day, and that day's award is
        // already claimed. The dot can therefore stand just for an earlier day, and the page has
        // to open where getBtnNode1 can be tapped at once.
        account.state<Rewards>() = {.claimed = {"task_award/3"}, .firstDay = account.day - 2, .days = 3};
    })};
    EXPECT_TRUE(the<ActivityAwardData>().isRed("task_award"));
    openOn(stage, "task_award");
    stage.tap("getBtnNode1").settle();
    EXPECT_TRUE(stage.savedAccount().state<Rewards>().claimed.contains("task_award/1")) << "of two days ago";
    EXPECT_FALSE(the<ActivityAwardData>().isRed("task_award")) << "the fourth day's is still to come";
}

TEST(AwardHub, FortyDaysBringEachDailyAwardOnce) {
    TestStage stage{account().coin(100'000).with(
        [](Account& account, const Content& content) { startCard(account, content, "month"); })};
    Days days(stage);
    const auto meal = [&](std::string_view name, const Json& replenish = {}) {
        return days.ask(Req::BuyGetStamimaFree, {{"statima_free_type", name}, {"replenish", replenish}});
    };
    // The test's own count of this month's sign-ins, compared each day with the count the server
    // reports.
    int64_t signedDays = 0;
    bool missedYesterday = false;
    for (int day = 1; day <= 40; ++day) {
        SCOPED_TRACE(day);
        days.sleepUntil(12);
        days.ask(Req::ActiveGetUsualActiveInfo);
        const int date = days.date().day;
        const bool checksTwice = day % 13 == 1;
        // A new month starts the count again, and a day missed at the end of the last one can no
        // longer be made up: date - 1 would be 0.
        if (date == 1) signedDays = missedYesterday = 0;
        EXPECT_EQ(entry("month_award").value["signed_cnt"].toInt(), signedDays);
        EXPECT_EQ(stage.savedCount("taskToken"), 0);
        EXPECT_FALSE(std::ranges::any_of(entry("daily_task").myData, &ClaimRow::has_got));

        const bool cardRuns = entry("year_month_allowance").myData[0]["state"].toInt() == 1;
        // The card covers 30 days, the first one included, so its last day is firstDay + 29.
        EXPECT_EQ(cardRuns, days.day() <= stage.savedAccount().state<Rewards>().firstDay + 29);
        // Once the card has ended the left side is true and no claim is sent.
        EXPECT_TRUE(!cardRuns || days.claim("year_month_allowance", "month"));
        // The exchange returns whether yesterday was missed and stores whether today will be,
        // which is so on each seventh day. After day 7, day 8 makes up for date - 1, and the
        // claim's true adds 1 to the count.
        if (std::exchange(missedYesterday, day % 7 == 0)) signedDays += days.claim("month_award", date - 1, true);
        // The flag now speaks of today, so a missed day ends here with just the card claimed. That
        // includes day 14, so the checks for double claims run on days 1, 27 and 40.
        if (missedYesterday) continue;

        EXPECT_TRUE(days.claim("month_award", date));
        ++signedDays;
        EXPECT_TRUE(meal("lunch"));
        EXPECT_TRUE(days.claim("daily_task", "meal"));
        if (!checksTwice) continue;
        EXPECT_FALSE(days.claim("month_award", date));
        // Making up is for past days, so tomorrow's date must be refused.
        EXPECT_FALSE(days.claim("month_award", date + 1, true));
        EXPECT_FALSE(days.claim("year_month_allowance", "month"));
        EXPECT_FALSE(days.claim("daily_task", "meal"));
        // Lunch has been eaten, and at noon supper is not yet missed, so neither can be had.
        EXPECT_FALSE(meal("lunch") || meal("supper", 1));
        days.sleepUntil(4);  // the night's last hour to make up for yesterday
        // Read after the sleep, so that the price of the made-up supper, 20, is all that lies
        // between the two readings.
        const int64_t coin = stage.savedCount("coin");
        EXPECT_TRUE(meal("supper", 1));
        EXPECT_EQ(stage.savedCount("coin"), coin - 20);
    }
}

TEST(AwardHub, AShortMonthsLastChestNeedsOnlyItsDays) {
    TestStage stage;
    NotingHub hub;
    // February 2026 has 28 days. With 7 signed, the third chest must ask for 28 - 7 = 21 more and
    // not for the days of a longer month.
    the<ServerClock>().setServerNow(Calendar::momentOf({.year = 2026, .month = 2, .day = 8}));
    ActivityEntry february;
    february.value = {{"signed_cnt", 7}};
    february.myFullData.resize(3);
    hub.show<DailywardLayer>(stage, "month_award", "[]").updateUI(february);
    stage.settle().tap("fullNode3");
    EXPECT_TRUE(stage.toasted("Sign-ins needed to open it: 21. Hold it to look inside."));
}

TEST(AwardHub, TheDayThatWasMissedOpensTheCalendarsFirstChest) {
    TestStage stage{account()};
    Days days(stage);
    // The sleep in the loop's step also runs after the tenth round, so the hub opens on the 11th
    // with nine sign-ins and the 4th missing.
    for (int date = 1; date <= 10; ++date, days.sleepUntil(12)) {
        days.ask(Req::ActiveGetUsualActiveInfo);
        if (date != 4) EXPECT_TRUE(days.claim("month_award", date));
    }
    openOn(stage, "month_award");
    // Holding the chest shows its contents until the finger is lifted, while a short tap tells how
    // many sign-ins are lacking, here one.
    stage.press(Stage::middleOf(stage.get("fullNode1"))).wait(1);
    EXPECT_TRUE(stage.isOpen<DailyAwardBoxInfo>());
    stage.release().settle().tap("fullNode1");
    EXPECT_FALSE(stage.isOpen<DailyAwardBoxInfo>());
    EXPECT_TRUE(stage.toasted("Sign-ins needed to open it: 1. Hold it to look inside."));

    const int64_t coin = stage.savedCount("coin");
    stage.tap("Node_4").settle().tap("btnSure").settle();
    EXPECT_EQ(stage.savedCount("coin"), coin - 20);
    stage.wait(1).tap("fullNode1").settle();
    // Making up the 4th cost 20 and completed the ten sign-ins. The chest then pays 100, which
    // leaves 80 more than at the start.
    EXPECT_EQ(stage.savedCount("coin"), coin + 80);
    stage.tap("Node_11").settle();  // today's
    EXPECT_EQ(entry("month_award").value["signed_cnt"], Json(11));
}

TEST(AwardHub, ADayThatPaysTwiceTellsTheWholeSum) {
    TestStage stage{account().vip(1)};
    Days(stage).sleepUntil(12);  // the month's second day
    openOn(stage, "month_award");
    stage.tap("Node_2").settle();
    EXPECT_TRUE(stage.toasted("You received: Diamonds x 60"));
}

TEST(AwardHub, AMissedDaysPriceIsAskedOnlyWhileOneCanBeMadeUp) {
    TestStage stage{account()};
    NotingHub hub;
    ActivityEntry month;
    month.myData = ClaimRow::listOf(Json::parse(R"([{"award_id": "1", "state": 2, "award": {"coin": 20}}])"));
    auto& page = hub.show<DailywardLayer>(stage, "month_award", "[]");
    // The order matters: the round with none left comes last, so the text read after the loop is
    // the message shown in place of the dialog. The first round cancels its dialog so that it
    // cannot be mistaken for a new one.
    for (const int left : {1, 0}) {
        month.value = {{"left_replenish_cnt", left}};
        page.updateUI(month);
        stage.settle().tap("Node_1").settle();
        EXPECT_EQ(stage.isOpen<DailySureEnterlLayer>(), left > 0);
        if (left > 0) stage.tap("btnCancel").settle();
    }
    EXPECT_EQ(stage.text("myContent"), Language::getLanText("ComFuncVipUPTimes", 3));
}

TEST(AwardHub, AMissedMealIsMadeUpOnItsPage) {
    TestStage stage{account().coin(20).stuff("stamina", 500)};
    // Sleeping to 6 and then to 18 passes midday without a meal, so on arrival lunch is missed and
    // dinner is ready.
    Days(stage).sleepUntil(6);
    Days(stage).sleepUntil(18);
    openOn(stage, "stamina_award");
    EXPECT_TRUE(stage.shows("coverLunch") && !stage.shows("coverDinner"));
    stage.tap("btnGet").settle().tap("btnMakeUp").settle();
    stage.all<TipNode>()[0]->deleteMe(TipNode::Answer::two);
    stage.settle();
    // Both meals bring 60: 500 + 60 for dinner + 60 for the lunch made up. The account's 20 coins
    // are just enough for the one make-up.
    EXPECT_EQ(stage.savedCount("stamina"), 620);
    EXPECT_FALSE(stage.shows("btnMakeUp") || the<ActivityAwardData>().isRed("stamina_award"));
}

TEST(AwardHub, WhatAMealBringsIsToldAlsoToWhoHasLeft) {
    TestStage stage{account()};
    openOn(stage, "stamina_award");
    // The reply is held back for a second, so the page is closed before it arrives and the toast
    // has to come without it.
    stage.fail(Req::BuyGetStamimaFree, Fault::late(1));
    stage.tap("btnGet").wait(0.1).tap("closeNode").wait(2);
    EXPECT_TRUE(stage.toasted("You gain 60 stamina."));
}

TEST(TimeAward, CountsOnlyWhileTheGameRunsAndOutlivesARefusal) {
    TestStage stage{account().gold(0)};
    // Puts up a new button whenever the old one has been removed or the player has logged in
    // again.
    const auto addButton = [&] { stage.add<TimeAwardLayer>().pos = {100, 300}; };
    addButton();
    stage.wait(20);
    stage.scene().content().removeChildren();
    // These 500 seconds pass before the new login and must not count: after 20 seconds of play
    // about 40 are still to go.
    stage.clock().played += 500;
    stage.logInAgain();
    EXPECT_NEAR(the<ActivityData>().getTimeAwardTime(), 40, 2);
    stage.clock().played -= 100;  // set back
    // The first reading meets the clock that was set back, and its result is dropped. The second
    // shows that the step neither added to nor took from the time left.
    the<ActivityData>().getTimeAwardTime();
    EXPECT_NEAR(the<ActivityData>().getTimeAwardTime(), 40, 2);
    // Counted from the reading just taken, 100 seconds are more than the 40 left, so the award
    // falls due.
    stage.clock().played += 100;

    addButton();
    stage.wait(1.2).tap("timeAwardBtn").settle();
    stage.fail(Req::ActiveGetAward, Fault::refuse(11));
    stage.tap("sureBtnNode").settle();
    // A refused claim leaves the panel up and the time at 0, so the award stays due and is paid
    // after the next login.
    EXPECT_TRUE(stage.all<TimeAwardCellNode>()[0]->visible);
    EXPECT_EQ(the<ActivityData>().getTimeAwardTime(), 0);

    stage.logInAgain();
    addButton();
    stage.wait(0.2).tap("timeAwardBtn").settle().tap("sureBtnNode").settle();
    EXPECT_EQ(stage.savedCount("gold"), 5000);
    EXPECT_NEAR(the<ActivityData>().getTimeAwardTime(), 180, 2);
    // The following award is still about 180 seconds away, so asking for it now must fail.
    EXPECT_FALSE(Days(stage).ask(Req::ActiveGetAward, {{"award_type", "play_time_award"}, {"award_id", 180}}));

    addButton();
    // With no timed award left in the list, the button has to take itself off the stage.
    stage.merge(R"({"time_award": [{"play_time_award": []}]})");
    stage.wait(2.1);
    EXPECT_FALSE(stage.isOpen<TimeAwardLayer>());
}

TEST(TimeAward, OpensNoSecondPanelWhileTheFirstClaims) {
    TestStage stage{account()};
    stage.add<TimeAwardLayer>().pos = {100, 300};
    stage.clock().played += 60;
    stage.wait(1.2).tap("timeAwardBtn").settle();
    // The reply is delayed by two seconds and the button is tapped again after 0.2, while the
    // claim is still under way. A second panel would make the count 2.
    stage.fail(Req::ActiveGetAward, Fault::late(2));
    stage.tap("sureBtnNode").wait(0.2).tap("timeAwardBtn");
    EXPECT_EQ(stage.all<TimeAwardCellNode>().size(), 1u);
}
