/*
 * Tests the wheel with its ranking and sale, the grid, the eggs and the flash sale, over weeks
 * that follow each other without a gap. The fixture replaces the calendar so that all five share
 * the same seven days, and the tests step over the end of a week to see what is paid, reset or
 * kept. Prices and prizes are read from the rules in the content, so most checks compare balances
 * and letters with those. Made-up players take part as time passes, whether or not anybody asks.
 */
#include "server/Events.h"
#include "server/ServerLogic.h"

using namespace testing;

namespace {

// The events of chance alone, week after week.
class LuckEvents : public ServerLogic {
protected:
    // Seven days in every seven mean that each of the five is running at any time. The whole
    // calendar is replaced, so no other event of it plays a part.
    LuckEvents() {
        Json calendar = Json::object();
        for (const char* event : {"lucky_wheel", "lucky_wheel_sale", "lucky_grid", "smash_egg", "flash_sale"})
            calendar = calendar.with(event, {{"days", 7}, {"every", 7}});
        world.content.replaceOwn("events", calendar);
    }

    Json rules(const char* event) const { return world.content.own("luck")[event]; }
    // All five share their days, so the wheel's end serves for the others too. It is the end of
    // the week in which `now` lies: ask again after moving the clock.
    int64_t endOfWeek() const { return Events::windowOf(world.content, "lucky_wheel", {}, now)->end; }
    // The active events come as a list of objects keyed by the event's name. An event that isn't
    // running gives an empty value.
    Json entry(const std::string& event) {
        for (const Json& one : ask(Req::ActiveGetActiveInfo)["active"].items())
            if (one[event].exists()) return one[event];
        return {};
    }
    std::vector<std::pair<Json, Json>> ranking() {
        std::vector<std::pair<Json, Json>> places;
        for (const Json& player : ask(Req::ActiveLuckyWheelRank)["api_return"]["rank_info"].items())
            places.push_back({player["uid"], player["point"]});
        return places;
    }
    // The offer is a place in the list, counted from 0, and not its award_id.
    int64_t stockOf(size_t offer) { return entry("flash_sale")["award"][offer]["stock"].toInt(); }
};

// A second server beside the fixture's own, for comparing two worlds in one test. The body is
// there because the class can't be created while TestBody is pure virtual, and the using line
// opens the protected members to the test.
struct AnotherRealm final : LuckEvents {
    using LuckEvents::entry, LuckEvents::ranking, ServerLogic::enrol, ServerLogic::now;
    void TestBody() override {}
};

// The largest amount in a single award, not a sum or an average. An award without the stuff counts
// as 0.
int64_t most(const Json& tiers, std::string_view stuffId) {
    int64_t most = 0;
    for (const Json& tier : tiers.items())
        for (const Json& award : tier["awards"].items()) most = std::max(most, award[stuffId].toInt());
    return most;
}

}  // namespace

TEST_F(LuckEvents, GiveBackFewerDiamondsThanTheyTake) {
    // The purse is large enough that no round can fail for want of coins.
    constexpr int64_t spins = 100'000, atOnce = 10'000, purse = 20'000'000;
    enrol("Ann", account().full().coin(purse));
    EXPECT_TRUE(refuses(Req::ActiveRollLuckyWheel, {{"num", atOnce + 1}})) << "others wait meanwhile";
    for (int64_t spun = 0; spun < spins; spun += atOnce)
        EXPECT_EQ(ask(Req::ActiveRollLuckyWheel, {{"num", atOnce}})["award_idx"].size(), atOnce);
    const int64_t paid = purse - saved().countOf("coin");
    // Net of what was won back, the 100,000 spins must cost between 7 and 9.5 million, or 70 to 95
    // coins for each.
    EXPECT_GT(paid, spins * 70) << "most of it stays there";
    EXPECT_LT(paid, spins * 95) << "and some comes back";

    // Of the others every single draw costs more than it can bring.
    EXPECT_LT(most(rules("grid")["tiers"], "coin"), rules("grid")["cost_coin"].toInt());
    EXPECT_LT(most(rules("eggs")["tiers"], "coin"), rules("eggs")["hammer_cost"]["coin"].toInt());
}

TEST_F(LuckEvents, TheWheelsRanksArePaidOnceAlsoAfterAMonthAway) {
    const auto letters = [&] {
        std::vector<Json> found;
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
            if (mail["title"] == rules("wheel")["mail"]["title"]) found.push_back(mail["award"][0]);
        return found;
    };
    const std::string bob = enrol("Bob", account().full());
    enrol("Ann", account().full().coin(1'000'000));
    EXPECT_EQ(entry("lucky_wheel")["rank"], 0);
    ask(Req::ActiveRollLuckyWheel, {{"num", 3000}});
    EXPECT_EQ(entry("lucky_wheel")["rank"], 1);
    // Each spin is worth ten points, so 3,000 spins make 30,000.
    EXPECT_EQ(ranking().front(), std::pair(Json(sender), Json(30'000)));
    EXPECT_THAT(letters(), IsEmpty());

    // The end is worked out from the old time before `now` is changed, so this lands a month after
    // the week in which she spun.
    now = endOfWeek() + 30 * Calendar::day;
    EXPECT_THAT(letters(), ElementsAre(rules("wheel")["ranks"][0]));
    // The points for the ranking begin anew each week, whereas those to spend in the sale stay.
    EXPECT_EQ(entry("lucky_wheel")["rank_point"], 0);
    EXPECT_GT(entry("lucky_wheel_sale")["point"].toInt(), 30'000) << "what he hasn't spent is still his";
    // Another week ends in which she hasn't spun. It must neither repeat the old letter nor add
    // one.
    now = endOfWeek() + Calendar::day;
    EXPECT_THAT(letters(), SizeIs(1));
    sender = bob;
    // Bob has never spun, so he has no rank to be paid for.
    EXPECT_THAT(letters(), IsEmpty());
}

// The calendar has moved since one of them began.
TEST_F(LuckEvents, TheWheelsRankingOutlastsAPlayerWithOtherDays) {
    const std::string ann = enrol("Ann", account().full().coin(1'000'000));
    ask(Req::ActiveRollLuckyWheel, {{"num", 3000}});
    // Kept from before the change of calendar, as endOfWeek() would go by the new days afterwards.
    const int64_t end = endOfWeek();
    world.content.replaceOwn("events", Json{{"lucky_wheel", {{"from", 2}, {"days", 7}, {"every", 7}}}});
    const std::string bob = enrol("Bob", account().full());
    // Makes sure that the two players' weeks really differ, without which the rest would prove
    // nothing.
    ASSERT_NE(entry("lucky_wheel")["end_time"], end);
    // Bob is asking now, and his own days must not push Ann out of a ranking that hasn't ended for
    // her.
    EXPECT_EQ(ranking().front(), std::pair(Json(ann), Json(30'000)));
    now = end;
    EXPECT_THAT(ranking(), Not(Contains(Pair(Json(ann), _)))) << "it is paid, and the next begins";
    sender = ann;
    // She receives the first rank's prize although the calendar in force no longer has her week.
    EXPECT_EQ(ask(Req::MailGetMails)["mails"][0]["award"][0], rules("wheel")["ranks"][0]);
}

TEST_F(LuckEvents, APrizeOfTheGridIsWonOnceAndThenTheNextNineAreFree) {
    const int64_t cost = rules("grid")["cost_coin"].toInt();
    enrol("Ann", account().full().coin(100'000));
    EXPECT_EQ(entry("lucky_grid")["award"].size(), 9);
    std::set<int64_t> won;
    for (int roll = 0; roll < 9; ++roll) won.insert(ask(Req::Active_RollLuckyGrid)["award_idx"].toInt());
    // Nine different places in nine rolls: a prize once won isn't drawn again.
    EXPECT_THAT(won, SizeIs(9));
    EXPECT_TRUE(refuses(Req::Active_RollLuckyGrid));

    const int64_t purse = saved().countOf("coin");
    const Json before = entry("lucky_grid")["award"];
    ask(Req::Active_RefreshLuckyGrid);
    // The grid was empty, so a fresh one costs nothing. The refresh that follows is made with
    // prizes still on it and has to be paid.
    EXPECT_EQ(saved().countOf("coin"), purse);
    EXPECT_NE(entry("lucky_grid")["award"], before);
    ask(Req::Active_RefreshLuckyGrid);
    EXPECT_EQ(saved().countOf("coin"), purse - rules("grid")["refresh_cost"].toInt());
    EXPECT_LT(purse, 100'000 - 8 * cost + 9 * cost);
}

TEST_F(LuckEvents, SmashingAllBreaksAsManyEggsAsThereAreHammers) {
    // The tokens start at 0, so that the sum at the end comes from the four eggs alone.
    enrol("Ann", account().full().stuff("95_item", 4).stuff("smashToken", 0));
    ask(Req::ActiveSmashEgg, {{"pos", 2}});
    EXPECT_TRUE(refuses(Req::ActiveSmashEgg, {{"pos", 2}})) << "it is broken";
    // There are six eggs, so 7 is no place.
    EXPECT_TRUE(refuses(Req::ActiveSmashEgg, {{"pos", 7}}));
    // Place 10 means all of them. Three hammers are left, and they break 1, 3 and 4 in order,
    // passing over the broken 2.
    ask(Req::ActiveSmashEgg, {{"pos", 10}});
    EXPECT_EQ(saved().countOf("95_item"), 0);
    EXPECT_EQ(entry("smash_egg")["smashed"], Json::array({1, 1, 1, 1, 0, 0}));
    EXPECT_EQ(saved().countOf("smashToken"), 4 * rules("eggs")["points"].toInt());
    EXPECT_TRUE(refuses(Req::ActiveSmashEgg, {{"pos", 5}})) << "there is no hammer left";
}

TEST_F(LuckEvents, TheFlashSaleRunsOutAndWhoComesTooLatePaysNothing) {
    Json sales = rules("flash")["sales"];
    // A single offer with three pieces, given a known id, takes the place of all sales, so each
    // week brings the same one.
    const Json scarce = sales[0][1].with("stock", 3).with("award_id", "1");
    world.content.replaceOwn("luck", world.content.own("luck").with(
                                         "flash", rules("flash").with("sales", Json::array({Json::array({scarce})}))));
    enrol("Ann", account().full());
    // The end of one week is the first moment of the next, when nobody has bought yet and the
    // stock is whole.
    now = endOfWeek();
    EXPECT_EQ(stockOf(0), 3);
    ask(Req::KREQ_ActiveBuy_FlashSale, {{"award_id", "1"}});
    EXPECT_EQ(stockOf(0), 2);

    now += 5 * Calendar::day;
    EXPECT_EQ(stockOf(0), 0) << "the others have bought the rest";
    EXPECT_EQ(entry("flash_sale")["tips"].size(), 3);
    const int64_t purse = saved().countOf("coin");
    // Refused with an empty stock, and before anything is charged.
    EXPECT_TRUE(refuses(Req::KREQ_ActiveBuy_FlashSale, {{"award_id", "1"}}));
    EXPECT_EQ(saved().countOf("coin"), purse);
    now = endOfWeek();
    EXPECT_EQ(stockOf(0), 3) << "the next sale";
}

TEST_F(LuckEvents, TheOthersTakePartAlikeHoweverOftenSomebodyLooks) {
    AnotherRealm busy;
    enrol("Ann", account().full());
    busy.enrol("Ann", account().full());
    now = endOfWeek() - Calendar::hour;
    // One world is asked every seven hours, the other once at the end. What the others do must
    // follow from the time that has passed and not from the number of requests.
    for (; busy.now < now; busy.now += 7 * Calendar::hour) busy.entry("flash_sale");
    // The steps can overshoot by some hours, so both clocks are set to the same second before they
    // are compared. The last request was made before that time.
    busy.now = now;
    for (const char* event : {"lucky_wheel", "lucky_grid", "flash_sale"}) EXPECT_EQ(entry(event), busy.entry(event));
    EXPECT_EQ(ranking(), busy.ranking());
}
