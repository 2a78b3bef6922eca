/*
 * Checks how the world map is read: what troops are doing, which rallies are shown, whom the
 * player may fight and when the map is asked for again. OnTheMap sets the user and the clock, then
 * sends the player's own city with every message, and the tests add other places to it. Stamps are
 * given relative to one fixed server time, so each case depends on being before, at or after that
 * moment. MapRefresh is tested alone, by counting its ticks.
 */
#include <gtest/gtest.h>

#include "app/Data/Player/User.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"

namespace {

constexpr int64_t start = 1'000'000;

using Kind = EventLine::Kind;

struct OnTheMap {
    // The user, guild and time are set before the first merge, because whose a place is and what a
    // troop does are judged against them.
    explicit OnTheMap(Json ofCity) : city(std::move(ofCity)) {
        user().uid_ = "7";
        user().name_ = "Lu";
        user().guild_id_ = "g1";
        the<ServerClock>().setServerNow(start);
        merge(Json::object());
    }

    // Own city and property go along each time, with the test's `city` fields laid over the
    // defaults. A troop given to the constructor is therefore still there when another place is
    // added.
    void merge(const Json& others, Request request = Req::SlgBlockInfo) {
        const Json own{{"building_type", "city"}, {"lord", "7"}, {"category", 2}, {"user_guild", "g1"}};
        stage.merge(Json{{"property", {{"city_pos", "10,10"}, {"city_resource", {{"herb", 5}}}, {"wall_hp", 9999}}},
                         {"map_info", others.with("10,10", own.with(city))}}
                        .dump(),
                    request);
    }

    const SLGData& map() const { return the<SLGData>(); }

    // Declared before `city`, so the stage stands before the constructor's body reaches for the
    // user and the clock.
    TestStage stage;
    Json city;
};

// Left for 13,14 at 70 before now. A `back` of 0 means that it isn't on its way home.
Json troop(int64_t end, int64_t back = 0) {
    return {{"from", MapCell{10, 10}.pair()},
            {"target", MapCell{13, 14}.pair()},
            {"start_stamp", start - 70},
            {"end_stamp", end},
            {"back_stamp", back},
            {"deck", {{"1_card", 500}, {"2_card", 700}}}};
}

}  // namespace

TEST(SLGData, TellsFromItsStampsWhatATroopDoes) {
    struct Case {
        Json troop;
        Kind kind;
        int64_t from, to;
    };
    // A troop that arrives right now is still attacking; one past its end is staying, with the
    // times of the place it occupies. For the way back, the start is worked out from the return
    // stamp: 30 - 70 = -40, which fits 10 for each of the 3 + 4 cells.
    for (const Case& c : {Case{troop(start), Kind::attack, start - 70, start},
                          {troop(start - 1), Kind::liveIn, start - 9, start + 91},
                          {troop(start - 1, start + 30), Kind::back, start - 40, start + 30}}) {
        OnTheMap on({{"my_troop", {{"t1", c.troop}}}, {"max_event", 3}});
        on.merge({{"13,14",
                   {{"building_type", "wood"},
                    {"occupied_by", "7"},
                    {"occupied_start", start - 9},
                    {"occupied_end", start + 91}}}});
        // The troop has been sent twice by now, once by the constructor, and must still make one
        // line.
        ASSERT_EQ(on.map().getEventLine().size(), 1u);
        const EventLine& line = on.map().getEventLine()[0];
        EXPECT_EQ(line.eventType, c.kind);
        EXPECT_EQ(line.startTime, c.from);
        EXPECT_EQ(line.endTime, c.to);
        EXPECT_EQ(line.startPt, (c.kind == Kind::back ? MapCell{13, 14} : MapCell{10, 10}));
        EXPECT_EQ(on.map().getCardState("1_card"), c.kind);
        // One of the three allowed events is taken.
        EXPECT_EQ(on.map().getMyEventData().free, 2);
    }
}

TEST(SLGData, ShowsTheRalliesOfGuildMatesAndOffersOnesOwnAsButtons) {
    // The later one to join is listed first, so the order by `join_time` can't come from the
    // message.
    const Json members{{"8", {{"join_time", 9}, {"name", "Guan"}}}, {"7", {{"join_time", 3}, {"name", "Lu"}}}};
    const auto rally = [&](const char* id, int64_t attack) {
        return Json{{"troop_id", id},
                    {"from", MapCell{20, 20}.pair()},
                    {"target", MapCell{22, 20}.pair()},
                    {"start_stamp", start - 50},
                    {"attack_stamp", attack},
                    {"userinfo", members},
                    {"decks", {{"7", {{"1_card", 100}}}, {"8", {{"9_card", 11}}}}}};
    };
    OnTheMap on(Json::object());
    on.merge({{"20,20",
               {{"building_type", "city"},
                {"lord", "8"},
                {"user_guild", "g1"},
                {"muster_troop", {{"22,20", rally("m1", start)}}}}},
              {"30,30",
               {{"building_type", "city"},
                {"lord", "9"},
                {"user_guild", "g2"},
                {"muster_troop", {{"22,20", rally("m2", 0).with("userinfo", {{"9", {{"name", "Cao"}}}})}}}}}});
    const std::vector<Muster> rallies = on.map().getMarshalRecordArr();
    ASSERT_EQ(rallies.size(), 1u) << "other guilds' rallies are theirs";
    // 100 and 11, the cards of both members.
    EXPECT_EQ(rallies[0].allpower, 111);
    EXPECT_EQ(rallies[0].userinfo[0].name, "Lu") << "who came first stands first";
    // From 20,20 to 22,20 is two cells, so 20 is added to the attack stamp.
    EXPECT_EQ(rallies[0].end_stamp, start + 20) << "a march without an arrival gets one";
    // The card marches in another player's rally, and its state must still be found.
    EXPECT_EQ(on.map().getCardState("1_card"), Kind::attack);
    EXPECT_TRUE(on.map().getBtnEvent().empty()) << "its leader has the button";
}

TEST(SLGData, KnowsWhomThePlayerMayFight) {
    // The war on player 9 was declared 10 before now, and the player's own city has category 2.
    OnTheMap on({{"war_declare_time", {{"9", {{"start_stamp", start - 10}, {"pos", "30,30"}}}}}});
    const auto place = [](const char* building, int category, const char* guild) {
        MapPlace place;
        place.update({{"building_type", building}, {"category", category}, {"user_guild", guild}});
        return place;
    };
    // A city can be attacked with category 3 but not with 2, the player's own. For a wood 2 is no
    // obstacle, but belonging to the player's guild is.
    EXPECT_TRUE(on.map().canAttackCategory(place("city", 3, "g2")));
    EXPECT_FALSE(on.map().canAttackCategory(place("city", 2, "g2")));
    EXPECT_TRUE(on.map().canAttackCategory(place("wood", 2, "g2")));
    EXPECT_FALSE(on.map().canAttackCategory(place("wood", 3, "g1")));
    EXPECT_TRUE(on.map().getSay72State("9"));
    EXPECT_FALSE(on.map().getSay72State("8"));
    ASSERT_EQ(on.map().getEnemyInfo().size(), 1u);
    EXPECT_TRUE(on.map().isWallDamaged());
}

TEST(SLGData, RefreshesThirtyOneTicksAfterAReplyAndNotWhileARequestIsUnderWay) {
    MapRefresh refresh;
    // Ticks until a request is due, where 100 stands for not at all. It is asked before the first
    // tick, so 0 means due at once.
    const auto ticksUntilDue = [&] {
        int ticks = 0;
        while (!refresh.getCanReq() && ticks < 100) ++ticks, refresh.doReqNum();
        return ticks;
    };
    refresh.setReqState(false);
    EXPECT_EQ(ticksUntilDue(), 31);
    refresh.setReqNum(1);
    // A counter of 1 takes two ticks, so it is due once it has gone below zero, not on reaching
    // it.
    EXPECT_EQ(ticksUntilDue(), 2);
    refresh.setReqState(true);
    EXPECT_EQ(ticksUntilDue(), 100);
    refresh.setNoReq(true);
    refresh.setReqState(false);
    EXPECT_EQ(ticksUntilDue(), 100) << "frozen: a reply leaves the counter alone";
    refresh.setNoReq(false);
    // The counter had run out before the freeze and the reply didn't refill it, so the request is
    // due at once; otherwise it would take 31 ticks again.
    EXPECT_EQ(ticksUntilDue(), 0);
}
