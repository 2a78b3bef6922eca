/*
 * Tests the red gift banner: when it comes and goes, that it pays once, and that it keeps out of
 * sight on scenes that do not want it. GiftStage enters a scene and sets the countdown, after
 * which the tests let time pass and look.
 */
#include "app/Common/Screens/BaseScene.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"
#include "app/scenes/Popups/RedGiftNode.h"
#include "server/Account.h"

namespace {

// On a scene that shows red gifts; the next comes so many seconds after the wait begins.
struct GiftStage : TestStage {
    explicit GiftStage(int64_t seconds) : TestStage(account()) {
        enter(true);
        the<ServerClock>().setRedGiftTime(seconds);
    }
    // The flag is set on the new scene before its first frame runs.
    void enter(bool showsGifts) { the<Director>().replace<BaseScene>().RedGiftFig = showsGifts, frame().settle(); }
    // The button alone proves little, as it also exists while the banner waits off screen at x of
    // 0 or less.
    bool offers() { return shows("btnGrab") && get("redGiftBanner").pos.x > 0; }
};

}  // namespace

TEST(RedGift, ShowsForThreeSecondsAndComesAgain) {
    GiftStage stage{5};
    // Looks at 5.5, 7, 10.2 and 17.2 seconds: not yet, there, gone, there again.
    stage.wait(5.5);
    EXPECT_FALSE(stage.offers());
    stage.wait(1.5);
    EXPECT_TRUE(stage.offers());
    stage.shot("RedGift");
    stage.wait(3.2);
    EXPECT_FALSE(stage.shows("btnGrab"));
    stage.wait(7);
    EXPECT_TRUE(stage.offers());
}

TEST(RedGift, IsGrabbedOnceEachTime) {
    GiftStage stage{0};
    const auto grabbed = [&] { return amountIn(stage.savedAccount().today, "red_gift"); };
    stage.wait(2).tap("btnGrab").settle();
    EXPECT_FALSE(stage.shows("btnGrab"));
    EXPECT_EQ(grabbed(), 1);

    // Brings the next banner at once, while the day's gift is already taken: the grab gets a toast
    // and the count stays 1.
    the<RedGiftCountdown>().seconds = 0;
    stage.wait(2).tap("btnGrab").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("RedGiftNodeTip4")));
    EXPECT_EQ(grabbed(), 1);
}

TEST(RedGift, GoesWhenItCouldNotBeGrabbed) {
    GiftStage stage{0};
    stage.fail(Req::MainGetRedGift, Fault::refuse(5, "Not now."));
    stage.wait(2).tap("btnGrab").settle().wait(0.5);
    EXPECT_FALSE(stage.shows("btnGrab"));
}

TEST(RedGift, PassesUnseenWhereNothingMayDisturb) {
    GiftStage stage{0};
    stage.enter(false);
    stage.wait(2);
    EXPECT_TRUE(stage.shows("btnGrab"));
    EXPECT_FALSE(stage.offers());
}
