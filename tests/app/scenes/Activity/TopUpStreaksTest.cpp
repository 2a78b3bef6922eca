/*
 * Checks the event hub's pages that reward a player for topping up on several days. The screen
 * table opens three of them through the real hub, for an account in which the activity is running.
 * The tests put a page on the stage without the hub, hand it a made-up entry by `updateUI`, and
 * read its labels and toasts. What the page would ask of the hub goes to a `NotingHost`, whose
 * list of claims the tests inspect.
 */
#include "app/Data/Activities/ActivityData.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Activity/Running.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"
#include "app/scenes/UI/MainCity/Activity/Pages/SpreeChargeLayer.h"
#include "app/scenes/UI/MainCity/Activity/Pages/SpreeGiftLayer.h"
#include "rules/Calendar.h"

namespace {

// Both texts break off after their last key, so they are no valid JSON until a number and the
// closing brace follow.
constexpr char done[] = R"({"need_charge": 120, "charged": 120, "can_get": true, "award": {"gold": 1}, "award_id": )";
constexpr char due[] = R"({"need_charge": 120, "charged": 0, "can_get": false, "award": {"gold": 1}, "award_id": )";

// The id is captured by value, because the row is run after the loop that made it has ended.
std::function<void(TestStage&)> reach(std::string id) {
    return [id](TestStage& stage) {
        stage.open<ActivityLayer>(id);
        stage.wait(0.3);
    };
}

// Takes the hub's place for a page under test. A claim is noted here and goes no further, so a
// test can tell exactly what was asked for.
struct NotingHost final : ActivityHost {
    std::vector<Claim> claims;

    void requestToGetAward(const Claim& claim) override { claims.push_back(claim); }
    void updateActivity() override {}
    void closeHub() override {}
    void leave() override {}
};

}  // namespace

SCREENS(TopUpStreak) {
    ScreenRows rows;
    for (const char* id : {"continuous_charge", "continuous_charge_Ex", "birth_continuous_charge"})
        rows.push_back({.name = std::string("Activity-") + id,
                        .reach = reach(id),
                        .wayOut = "closeNode",
                        .player = ScreenRow::wellOff().with(running(id, 7))});
    return rows;
}

TEST(TopUpStreak, TellsWhatWasToppedUpAndWhenTheOtherDaysCome) {
    TestStage stage;
    NotingHost host;
    auto& page = stage.add<SpreeChargeExLayer>(host);
    std::vector<Json> days;
    // Days 1 to 3 have 60 charged, but only days 1 and 2 have a `need_charge` of 0. The page is
    // expected to count those two as done, so the amount charged alone doesn't decide it.
    for (int day = 1; day <= 5; ++day)
        days.push_back({{"award_id", day},
                        {"need_charge", day < 3 ? 0 : 60},
                        {"charged", day < 4 ? 60 : 0},
                        {"charging", day == 2},
                        {"award", {{"gold", 1}}}});
    page.updateUI(ActivityEntry::of("continuous_charge_Ex", "", Json::object(), Json::array(days)));
    stage.settle();
    EXPECT_EQ(stage.text("finished"), "Days done: 2");
    EXPECT_EQ(stage.text("dayNumText"), "Topped up: 60");
    // With two of five days done the grand reward isn't due: the tap gives a toast, and no claim
    // reaches the host.
    stage.tap("btnFinal");
    EXPECT_TRUE(stage.toasted(Language::getLanText("elseactGet")));
    EXPECT_TRUE(host.claims.empty());
}

TEST(TopUpStreak, PromisesNoRunThatTheEventsEndCutsOff) {
    TestStage stage;
    const int64_t today = Calendar::dayOf(the<ServerClock>().getTimeStamp());
    // From day 3 of a run of 5, days 3, 4 and 5 are still to come, so 3 days left are just enough.
    // From day 4 two are needed, and 1 is too few.
    for (const auto& [day, daysLeft, isInReach] :
         {std::tuple{1, 5, true}, {1, 4, false}, {3, 3, true}, {4, 1, false}}) {
        // The event ends at the midnight that opens the day `today + daysLeft`, so today counts as
        // one of the days left.
        const Json event{{"today", day}, {"end_time", Calendar::startOf(today + daysLeft)}};
        EXPECT_EQ(wholeRunText(ActivityEntry::of("continuous_charge", "", event, {}), 5),
                  isInReach ? "Top up on 5 days for the grand reward" : "Too late for the grand reward");
    }

    NotingHost host;
    auto& page = stage.add<SpreeChargeExLayer>(host);
    std::vector<Json> days;
    for (int day = 1; day <= 5; ++day)
        days.push_back({{"award_id", day}, {"charging", day == 1}, {"has_got", day == 1}, {"award", {{"gold", 1}}}});
    // Day 1 is today and already collected. With one day left the event ends tonight and no day
    // may be announced as the next; with two, exactly one may.
    for (const int daysLeft : {1, 2}) {
        const Json event{{"today", 1}, {"end_time", Calendar::startOf(today + daysLeft)}};
        page.updateUI(ActivityEntry::of("continuous_charge_Ex", "", event, Json::array(days)));
        stage.settle();
        EXPECT_EQ(std::ranges::count(stage.all<Label>(), "Next day", [](const Label* label) { return label->text(); }),
                  daysLeft - 1);
    }
}

TEST(TopUpStreak, OneButtonClaimsTheFirstThingThatIsThere) {
    TestStage stage;
    NotingHost host;
    auto& page = stage.add<SpreeGiftLayer>(host);
    // The same page gets a new record each time, and the host's claims add up over the cases.
    const auto show = [&](std::vector<std::string> rows, int today) {
        std::string list;
        for (const std::string& row : rows) list += (list.empty() ? "" : ", ") + row + "1}";
        const Json record = Json::parse(R"({"today": )" + std::to_string(today) + R"(, "award": [)" + list + "]}");
        page.updateUI(ActivityEntry::of("birth_continuous_charge", "", record, {}));
        stage.settle();
    };
    show({due, done, due, due}, 3);
    stage.tap("btnNode");
    ASSERT_EQ(host.claims.size(), 1u);
    EXPECT_EQ(host.claims[0].award_id, 2);

    show({due, due, due, done}, 3);  // the award for the whole run
    stage.wait(1).tap("btnNode");
    ASSERT_EQ(host.claims.size(), 2u);
    EXPECT_EQ(host.claims[1].award_id, 4);

    show({due, due, due, due}, 3);
    stage.wait(1).tap("btnNode");
    EXPECT_TRUE(stage.toasted(Language::getLanText("noPowerGet")));
}
