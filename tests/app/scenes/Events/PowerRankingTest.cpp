/*
 * Opens the ranking page on each of its three tabs for the screen table, and tests its countdown
 * and that it can be closed while its request is still unanswered.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Days.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/WuShengCome/WuShengComeLayer.h"

namespace {

void openPage(TestStage& stage, const std::string& tab) {
    Days(stage).sleepUntil("card_god");
    stage.open<WuShengComeLayer>();
    stage.wait(5).tap(tab).wait(0.3);  // what has been thrown at him meanwhile runs off first
}

}  // namespace

SCREENS(PowerRanking) {
    return {{.name = "PowerRankingAwards", .reach = [](TestStage& stage) { openPage(stage, "tab1"); }},
            {.name = "PowerRankingLords", .reach = [](TestStage& stage) { openPage(stage, "tab2"); }},
            {.name = "PowerRankingPicture", .reach = [](TestStage& stage) { openPage(stage, "tab3"); }}};
}

TEST(PowerRanking, CountsDownToItsEndAndCanBeLeftBeforeTheFirstReply) {
    TestStage stage{account()};
    const auto openWith = [&](int64_t seconds) {
        const int64_t now = Days(stage).now();
        the<UserData>().setActiveTime({{"card_god", {{"start_time", now - 9}, {"end_time", now + seconds}}}});
        // Held back by 60, the reply cannot come during a visit of about one second, so the texts
        // and the closing have to do without it.
        stage.fail(Req::MainSingleTop, Fault::late(60));
        open<WuShengComeLayer>(stage.scene());
        stage.wait(0.5);
        const std::string left = stage.text("leftDay") + " " + stage.text("leftTime");
        stage.tap("closeBtnNode").wait(0.5);
        EXPECT_FALSE(stage.isOpen<WuShengComeLayer>());
        return left;
    };
    // A day, an hour, a minute and a second read as 1 01:01:01, while an end five seconds past
    // stops at zero instead of going negative.
    EXPECT_EQ(openWith(86'400 + 3600 + 60 + 1), "1 01:01:01");
    EXPECT_EQ(openWith(-5), "0 00:00:00");
}
