/*
 * Runs the poll in simulated time against a server that numbers its answers, so that the count
 * tells how many requests were really served. The fixture starts the polling, and the tests wait
 * until just before or just after a beat of five seconds. Answers replaced by a fault don't raise
 * the count.
 */
#include <gtest/gtest.h>

#include "app/Common/Screens/BaseScene.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/ServerClock.h"
#include "app/Network/TeamHttpComm.h"
#include "app/TestStage.h"
#include "server/Call.h"

namespace {

struct Poll : testing::Test {
    TestStage stage{account()};
    TeamHttpComm& poll = the<TeamHttpComm>();
    std::atomic<int> answered = 0;

    Poll() {
        the<Director>().replace<BaseScene>();
        stage.frame();
        stage.server().serve(Req::MainNoticeWorld, [this](Call& call) {
            call.reply("roll_label", Json::array({"News " + std::to_string(++answered)}));
            if (call.fields["loong_data"].toBool()) call.reply("guild", {{"loong_system", Json::object()}});
        });
        poll.doRequestBroadcast(true);
    }
};

}  // namespace

TEST_F(Poll, AsksEveryFiveSecondsAndFeedsTheMarqueeButNoStore) {
    stage.wait(4.9);
    // Starting once more at 4.9 seconds must not restart the beat: the first answer is there at
    // 5.2, not at 9.9.
    poll.doRequestBroadcast(true);
    EXPECT_EQ(answered, 0);
    stage.wait(0.3);
    EXPECT_EQ(stage.text("rollingText"), "News 1");
    EXPECT_EQ(the<UserData>().getUserInfo().has_charged_, 0);
    stage.wait(5);
    EXPECT_EQ(answered, 2);

    // The lock covers one beat and is released before the polling is stopped, so each of the two
    // has to silence a beat by itself.
    Lock::Token hush = poll.broadcastDisable.hold();
    stage.wait(5);
    hush = nullptr;
    poll.doRequestBroadcast(false);
    stage.wait(5);
    EXPECT_EQ(answered, 2);
}

TEST_F(Poll, FailsInSilenceAndSendsNothingWhileOneIsOutstanding) {
    for (const Fault& fault : {Fault::httpStatus(500), Fault::rubbish(), Fault::refuse(5)})
        stage.fail(Req::MainNoticeWorld, fault);
    // The three faults use up the beats at 5, 10 and 15 seconds.
    stage.wait(15.2);
    EXPECT_FALSE(stage.shows("rollingText") || stage.isOpen<CLayerBase>() || stage.toasted("Refused."));

    // The request of second 20 stays open until 27, so the beat at 25 sends nothing. At 28.2 one
    // answer has been counted, and the beat at 30 brings the second before 30.2.
    stage.fail(Req::MainNoticeWorld, Fault::late(7));
    stage.wait(13);
    EXPECT_EQ(answered, 1);
    stage.wait(2);
    EXPECT_EQ(answered, 2);
}

TEST_F(Poll, TakesOnlyTheTimeOfARefusal) {
    // The rc makes this a refusal: its server_now still sets the clock, but its roll_label must
    // not show.
    stage.fail(Req::MainNoticeWorld, Fault::answer(R"({"rc": 5, "server_now": 5000, "data": {"roll_label": ["No"]}})"));
    stage.wait(5.2);
    EXPECT_NEAR(the<ServerClock>().getTimeStamp(), 5000, 1);
    EXPECT_FALSE(stage.shows("rollingText"));
}

TEST_F(Poll, BringsTheDragonDataUntilItIsStartedAgain) {
    int stored = 0;
    poll.setIsGetLoongData(true, {stage.scene(), [&] { ++stored; }});
    stage.wait(5.2);
    // Starting again ends the dragon data but not the beat: a second answer comes, and stored
    // stays at 1.
    poll.doRequestBroadcast(true);
    stage.wait(5);
    EXPECT_EQ(answered, 2);
    EXPECT_EQ(stored, 1);
}
