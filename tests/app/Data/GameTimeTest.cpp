/*
 * Checks date conversion, elapsed time, countdowns and the "not today" setting around a single
 * midnight in UTC+8. Conversions are repeated under several device time zones to show that these
 * don't leak into the results. Elapsed time follows the server's clock, while "not today" follows
 * the device's.
 */
#include <gtest/gtest.h>

#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"

using namespace ComFunc;

namespace {
constexpr int64_t midnight = 1'706'716'800;  // 31 January 2024, 16:00 UTC: a Thursday begins in UTC+8

struct GameTimeInZone : testing::TestWithParam<const char*> {
    GameTimeInZone() {
        // The C library reads TZ again only on tzset, so both calls are needed here and again in
        // the destructor, which keeps the zone from reaching later tests.
        setenv("TZ", GetParam(), 1);
        tzset();
    }
    ~GameTimeInZone() override {
        unsetenv("TZ");
        tzset();
    }
};
}  // namespace

TEST_P(GameTimeInZone, DatesAreThoseOfUtcPlus8) {
    EXPECT_EQ(getDateWithZone(midnight), (DateTable{.year = 2024, .month = 2, .day = 1, .wday = 5, .yday = 32}));
    EXPECT_EQ(getDateWithZone("%Y/%m/%d %H:%M", midnight - 60), "2024/01/31 23:59");
    EXPECT_EQ(getDateWithZone("%H:%M:%S", midnight, 0), "16:00:00");
    // Day 32 of January runs over into 1 February.
    EXPECT_EQ(getTimeWithZone({.year = 2024, .month = 1, .day = 32}), midnight);
    EXPECT_EQ(stringToDate("2024-01-31 23:59:59"), midnight - 1);
    EXPECT_EQ(stringToDate("2024-02-01 08:09"), midnight + 8 * 3600 + 9 * 60);
    EXPECT_EQ(stringToDate("2024-02-01"), midnight);
}
INSTANTIATE_TEST_SUITE_P(Device, GameTimeInZone, testing::Values("UTC0", "EST5EDT", "JST-9"));

TEST(GameTime, TimeAgoIsCountedOnTheServersClock) {
    TestStage stage;
    the<ServerClock>().setServerNow(midnight);
    EXPECT_EQ(getDateWithZone("%Y%m%d"), "20240201");
    // Time still ahead and anything under a minute read as one minute; larger spans are rounded
    // down, so 119 seconds is still one minute.
    const std::pair<int64_t, const char*> cases[] = {
        {-300, "1 min ago"}, {0, "1 min ago"},    {119, "1 min ago"}, {3599, "59 min ago"},
        {3600, "1 h ago"},   {86399, "23 h ago"}, {86400, "1 d ago"},
    };
    for (const auto& [passed, text] : cases) EXPECT_EQ(getTimeAgo(midnight - passed), text) << passed;
}

TEST(GameTime, CountdownsNeitherWrapNorGoBelowZero) {
    const std::tuple<int64_t, const char*, const char*> cases[] = {
        {3725, "01:02:05", "62:05"},
        {90000, "25:00:00", "1500:00"},
        {59, "00:00:59", "00:59"},
        {-5, "00:00:00", "00:00"},
    };
    for (const auto& [seconds, withHours, withoutHours] : cases) {
        EXPECT_EQ(getHourMinSec(seconds).text(), withHours);
        EXPECT_EQ(getMinSec(seconds).text(), withoutHours);
    }
}

TEST(GameTime, NotTodayLapsesAtTheDevicesMidnight) {
    TestStage stage;
    stage.clock().start = midnight - 23 * 3600;
    setNoShowToday("shopRefresh", true);
    EXPECT_FALSE(getNoShowToday("other"));

    stage.clock().start = midnight - 1;
    // The server is already an hour into the next day, yet the setting holds because the device is
    // one second short of midnight.
    the<ServerClock>().setServerNow(midnight + 3600);
    EXPECT_TRUE(getNoShowToday("shopRefresh"));
    stage.clock().start = midnight;
    EXPECT_FALSE(getNoShowToday("shopRefresh"));
}
