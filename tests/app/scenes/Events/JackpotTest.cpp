/*
 * Tests the jackpot, where coins are staked, a share or more is won and the sum rolls in digit by
 * digit. openJackpot asks for the event's data before it opens ZhaoCaiLayer. The win is known in
 * ZhaoCaiData as soon as the answer is in, long before the digits stop, so tests that read the
 * display have to wait.
 */
#include <gmock/gmock.h>

#include "app/Data/Events/ZhaoCaiData.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Events/During.h"
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoCaiLayer.h"
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoCaiRoll.h"
#include "server/Call.h"
#include "server/GameServer.h"

using Language::getLanText;

namespace {

void openJackpot(TestStage& stage) {
    askDuring(stage, "jackpot", Req::ActiveGetJackpotInfo);
    stage.open<ZhaoCaiLayer>();
}

// Goes from the highest place to the lowest and keeps leading zeros, so 20 reads as 00020.
std::string shownDigits(TestStage& stage) {
    std::string digits;
    for (const char* place : {"place5", "place4", "place3", "place2", "place1"}) digits += stage.text(place);
    return digits;
}

}  // namespace

SCREENS(Jackpot) {
    return {{.name = "Jackpot", .reach = openJackpot, .player = account().lv(60).coin(50'000).vip(9)},
            {.name = "JackpotRolling",
             .reach = [](TestStage& stage) { openJackpot(stage), stage.tap("btnRoll").wait(1); },
             .lookAfter = 0.5,
             .player = account().lv(60).coin(50'000).vip(9)}};
}

ACTIONS(Jackpot) {
    return {{.name = "Roll",
             .player = account().coin(500).vip(3),
             .reach =
                 [](TestStage& stage) {
                     // Leaves a single possible win of 50 percent, which takes chance out of the
                     // roll. It has to be in place before the jackpot is opened.
                     stage.server().withWorld([](World& world) {
                         const Json half{{"weight", 1}, {"percent", Json::array({50, 50})}};
                         world.content.replaceOwn("jackpot",
                                                  world.content.own("jackpot").with("wins", Json::array({half})));
                     });
                     openJackpot(stage);
                 },
             .promise =
                 [](TestStage& stage) {
                     // The stake and the win arrive together: 40 coins paid and 20 won make a
                     // change of -20, half the price shown.
                     return Amounts{{"coin", -shownNumber(stage, "needNum") / 2}};
                 },
             .act = [](TestStage& stage) { stage.tap("btnRoll"); },
             .request = Req::ActiveRollJackpot,
             .outcome = [](TestStage&) { EXPECT_EQ(the<ZhaoCaiData>().getResultInfo(), 20); }}};
}

TEST(Jackpot, IsPaidAndWonOnceOnAnyLineAndCanBeLeftAfterwards) {
    walkOnABadLine({.player = account().coin(40),
                    .steps = {{[](TestStage& stage) { askDuring(stage, "jackpot", Req::ActiveGetJackpotInfo); }},
                              {[](TestStage& stage) { stage.open<ZhaoCaiLayer>(); }},
                              {[](TestStage& stage) { stage.tap("btnRoll"); }}},
                    .arrived = [](TestStage& stage) {
                        const int64_t won = the<ZhaoCaiData>().getResultInfo();
                        EXPECT_GT(won, 0);
                        // The account holds just the 40 coins of one roll. The balance equals the
                        // win only if he paid once and was paid once.
                        EXPECT_EQ(stage.savedCount("coin"), won);
                        // Lets all digits come to rest before they are read.
                        stage.wait(20);
                        EXPECT_EQ(std::stoll(shownDigits(stage)), won);
                        EXPECT_EQ(stage.text("restNum"), std::to_string(won));
                        stage.tap("btnRoll").settle();  // the only one at VIP 0
                        EXPECT_TRUE(stage.toasted(getLanText("ZhaoCaiTip3", 2, 1)));
                        stage.tap("closeBtnNode").settle();
                        EXPECT_FALSE(stage.isOpen<ZhaoCaiLayer>());
                    }});
}

TEST(Jackpot, RollsSlowerAndSlowerToItsDigit) {
    // Even 0 takes a second. The first seven digits add 1.89 seconds, about 0.27 each, but the
    // last two add 0.72, or 0.36 each.
    for (const auto& [digit, seconds] : {std::pair(0, 1.0), {7, 2.89}, {9, 3.61}}) {
        TestStage stage;
        double took = 0;
        stage.add<ZhaoCaiRoll>().goToRoll(digit, [&] { took = stage.clock().played; });
        const double start = stage.clock().played;
        // Longer than the slowest roll of 3.61 seconds, so the callback has set took by then.
        stage.wait(4);
        EXPECT_NEAR(took - start, seconds, 0.04) << digit;
    }
}
