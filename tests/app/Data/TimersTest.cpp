/*
 * Checks the counts that grow back with time, first as bare arithmetic, then for the player's
 * timers and the tower, and finally the hours at which free meals can be claimed. The update
 * functions do two things at once: they bring the stored count up to date and return the seconds
 * until the next step. The tests set times relative to the server clock or move it themselves.
 */
#include <gtest/gtest.h>

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Timers.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Network/Sender.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"

using namespace ComFunc;

TEST(Regrowth, AddsWholePeriodsUpToItsCap) {
    struct Case {
        int64_t period, count, now, wait, grown, lastStep;
    };
    // The last step starts at 1000 and the cap is 10. At 1350 three periods of 100 have passed, so
    // 3 becomes 6, the step moves to 1300 and 50 seconds remain. Reaching the cap ends the wait
    // with -1, a count of 14 above it is kept, and a zero period adds nothing. A clock behind the
    // last step only lengthens the wait.
    const Case cases[]{
        {100, 3, 1099, 1, 3, 1000},   {100, 3, 1100, 100, 4, 1100},  {100, 3, 1350, 50, 6, 1300},
        {100, 9, 1500, -1, 10, 1100}, {100, 14, 5000, -1, 14, 1000}, {0, 3, 5000, -1, 3, 1000},
        {100, 3, 700, 400, 3, 1000},
    };
    for (const Case& c : cases) {
        int64_t count = c.count, lastStep = 1000;
        EXPECT_EQ((Regrowth{c.period, 10}.catchUp(count, lastStep, c.now)), c.wait) << c.now;
        EXPECT_EQ(std::pair(count, lastStep), std::pair(c.grown, c.lastStep)) << c.now;
    }
}

TEST(Timers, TheClientAndTheServerGrowAlike) {
    TestStage stage{
        account().vip(5).stuff("statima", 3).stuff("ticket", 3).stuff("skill_point", 3).stuff("StarStamina", 3)};
    const UserModule& user = the<UserData>().getUserInfo();
    const StarInfo& stars = the<StarFaceData>().UserFaceStarInfo.star_info;
    const auto state = [&] {
        // Braces evaluate from left to right, so the five updates run before the counts they
        // change are read.
        return std::vector{updateStamTime(), updateTicketTime(), updateSkPointTime(), updateStamTimeStar(),
                           updateStarTime(), user.stamina_,      user.ticket_,        user.skill_point_,
                           stars.s_stamina,  stars.left_star_cnt};
    };
    stage.clock().start += 1900;
    Sender sender;
    const std::vector foreseen = state();
    // Skips the five waits at the front and the star count at the end. Those are covered below,
    // where the server's reply must leave the whole state as the client foresaw it.
    EXPECT_EQ(std::vector(foreseen.begin() + 5, foreseen.end() - 1), (std::vector<int64_t>{8, 4, 10, 4}));
    sender.send(Req::StarStarInfo);
    stage.waitUntil([&] { return !sender.succeeded.empty(); });
    EXPECT_EQ(state(), foreseen);
}

TEST(Timers, TheTowersChallengesHaveNoCap) {
    TestStage stage;
    const int64_t now = the<ServerClock>().getTimeStamp();
    // One challenge was due 7200 seconds ago and the next is due right now, so 500 grows by 2 and
    // the following one is a full period of two hours away.
    TowerChallenges tower{.left_cnt = 500, .next_cnt_time = now - 7200, .recover_period = 2};
    EXPECT_EQ(updateChallengeTime(tower), 7200);
    EXPECT_EQ(std::pair(tower.left_cnt, tower.next_cnt_time), std::pair(int64_t(502), now + 7200));
    tower = {.next_cnt_time = now - 1};
    EXPECT_EQ(updateChallengeTime(tower), 0);
}

// Served from 12 to 14, 18 to 20 and 21 to 23.
TEST(Timers, MealsFollowTheHourAndWhatWasClaimed) {
    struct Case {
        int hour;
        std::string_view claimed;
        Meal now, missed;
    };
    // The first meal is the one being served or coming next, the second one that can still be made
    // up. At 20 both lunch and supper are missed, and the earlier is offered. At 3 an unclaimed
    // supper can still be made up, while at 5 nothing can.
    const Case cases[]{
        {3, R"(["lunch"])", {false, "lunch"}, {true, "supper"}},
        {3, R"(["lunch", "supper", "late_supper"])", {false, "lunch"}, {}},
        {5, "", {false, "lunch"}, {}},
        {12, "", {true, "lunch"}, {}},
        {13, R"(["lunch"])", {false, "supper"}, {}},
        {14, "[]", {false, "supper"}, {true, "lunch"}},
        {20, "[]", {false, "late_supper"}, {true, "lunch"}},
        {22, R"(["lunch", "late_supper"])", {false, "lunch"}, {true, "supper"}},
        {23, R"(["lunch", "supper"])", {}, {true, "late_supper"}},
    };
    TestStage stage;
    const int64_t noon = the<ServerClock>().getTimeStamp();
    for (const Case& c : cases) {
        // The stage's starting time is taken as noon, so hour 3 lies nine hours before it.
        the<ServerClock>().setServerNow(noon + (c.hour - 12) * 3600);
        the<UserData>().getUserInfo().vipInfo_ = {{"free_stamina_record", Json::parse(c.claimed)}};
        EXPECT_EQ(checkGetStamina(), c.now) << c.hour;
        EXPECT_EQ(getInReplenishStatimaType(), c.missed) << c.hour;
    }
}
