/*
 * Checks that the time runs on from what the server last said, forward or back, and returns to the
 * local clock with a new session.
 */
#include <gtest/gtest.h>

#include "app/Network/ServerClock.h"
#include "app/TestStage.h"

TEST(ServerClock, RunsOnFromTheServersLastWordUntilTheSessionEnds) {
    TestStage stage;
    stage.clock().start = 5000.75;
    EXPECT_EQ(the<ServerClock>().getTimeStamp(), 5000);

    for (const int64_t serverNow : {9000, 100}) {
        the<ServerClock>().setServerNow(serverNow);
        stage.clock().start += 60;
        EXPECT_EQ(the<ServerClock>().getTimeStamp(), serverNow + 60);
    }

    the<ServerClock>().setRedGiftTime(700);
    the<MyApp>().newSession();
    // The start has moved twice by 60, from 5000.75 to 5120.75, and the fraction is dropped.
    EXPECT_EQ(the<ServerClock>().getTimeStamp(), 5120);
    EXPECT_EQ(the<ServerClock>().getRedGiftTime(), -1);
}
