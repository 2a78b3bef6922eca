/*
 * Checks what a BaseScene does to touches, keys, loading progress and its marquee. Entered puts
 * the scene on a stage with one button, and a tap that raises the button's count shows that
 * nothing blocks the way. Entering the scene blocks it for half a second, so tests that aren't
 * about this let the stage settle before they tap.
 */
#include <gmock/gmock.h>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Labels/RollingNode.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/LoadLayer.h"
#include "app/TestStage.h"
#include "engine/draw/ProgressBar.h"
#include "engine/figure/Particles.h"

namespace {

// A scene that has just entered, with a button that counts its clicks.
struct Entered : TestStage {
    explicit Entered(Size window = designSize)
        : TestStage(account(), {.stage = {.window = window}}), base(the<Director>().replace<BaseScene>()) {
        auto& button = base.addHomeChild(make<UIButtonEx>("IMGUI/Common/anniu1.png"), 5000, "button");
        button.pos = {300, 300};
        button.onClick = [this] { ++clicks; };
        frame();
    }

    // Compares with the count before the tap, so it can be asked again and again whatever was
    // clicked earlier.
    bool clicksThrough() {
        const int before = clicks;
        tap("button");
        return clicks > before;
    }
    // Pushes a scene above and pops it again. The base scene itself lives on, so the reference to
    // it stays valid while it goes through another entry.
    void leaveAndReturn() {
        Scene& above = the<Director>().push<Scene>();
        frame();
        the<Director>().pop(above);
        frame();
    }

    BaseScene& base;
    int clicks = 0;
};

}  // namespace

TEST(BaseScene, EachEntryBlocksForHalfASecondButTheTouchViewSees) {
    Entered stage;
    // The second pass checks that a return blocks just like the first entry. At 0.4 s the button
    // is still out of reach, at 0.5 s it answers.
    for (int entry = 0; entry < 2; ++entry) {
        stage.wait(0.4);
        // The touch shows its particles even while the button can't be reached.
        the<Input>().fingerDown({300, 300});
        ASSERT_EQ(stage.all<Particles>().size(), 1);
        EXPECT_EQ(stage.all<Particles>()[0]->pos, Point(300, 300));
        EXPECT_FALSE(stage.clicksThrough());
        stage.wait(0.1);
        EXPECT_TRUE(stage.clicksThrough());
        stage.leaveAndReturn();
    }
}

TEST(BaseScene, ABlockOutlastsTheEntryAndEndsWithTheVisit) {
    Entered stage;
    stage.base.setTouchViewEnabled(true);
    // Outlasts the block of the entry, so what stops the tap now is the one set by hand. Despite
    // its name, setTouchViewEnabled(true) is what keeps touches from the button.
    stage.settle();
    EXPECT_FALSE(stage.clicksThrough());
    stage.base.setTouchViewEnabled(false);
    EXPECT_TRUE(stage.clicksThrough());

    stage.base.setTouchViewEnabled(true);
    // Nobody lifts the second block; leaving the scene must do it.
    stage.leaveAndReturn();
    stage.settle();
    EXPECT_TRUE(stage.clicksThrough());
}

TEST(BaseScene, TheTutorialsBlockersStopWhatLiesBelowThem) {
    Entered stage;
    stage.settle();
    for (Node* blocker : {&stage.base.touchLayer(), &stage.base.touchLayer1()}) {
        blocker->visible = true;
        EXPECT_FALSE(stage.clicksThrough());
        blocker->visible = false;
        stage.settle();
        EXPECT_TRUE(stage.clicksThrough());
    }
    stage.base.touchLayer().visible = true;
    // The blockers work by their place in the order: a button raised above them is clicked
    // although the blocker is still visible.
    stage.get("button").z = 100'000;
    stage.settle();
    EXPECT_TRUE(stage.clicksThrough());
}

// The day changes between 11.9 and 12.1 hours after the start: the first two touches ask nothing,
// the third asks once, and 9 hours later it is still the same day.
TEST(BaseScene, TheFirstTouchOfANewGameDayAsksForItsData) {
    Entered stage;
    stage.settle();
    // Moves the clock, touches a spot away from the button and takes out what the server received,
    // so each call reports only its own requests.
    const auto requestsOfATouchAfter = [&](double hours) {
        stage.clock().played += hours * 3600;
        stage.tap(Point{900, 500}).settle();
        return stage.server().takeReceived();
    };
    EXPECT_EQ(requestsOfATouchAfter(0).size(), 0);
    EXPECT_EQ(requestsOfATouchAfter(11.9).size(), 0);
    const auto sent = requestsOfATouchAfter(0.2);
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(sent[0].request, Req::NewDayInfo);
    EXPECT_EQ(requestsOfATouchAfter(9).size(), 0);

    stage.fail(Req::NewDayInfo, Fault::refuse(5));
    EXPECT_EQ(requestsOfATouchAfter(24).size(), 1);
    EXPECT_EQ(requestsOfATouchAfter(0).size(), 0) << "the refusal doesn't come again with each touch";
    // The refused request is made up for on the next entry. That one succeeds, so the entry after
    // it asks nothing.
    for (const size_t asked : {1, 0}) {
        stage.leaveAndReturn();
        stage.settle();
        EXPECT_EQ(requestsOfATouchAfter(0).size(), asked);
    }
    the<Session>().HASLOGIN = false;
    EXPECT_EQ(requestsOfATouchAfter(24).size(), 0);
}

TEST(BaseScene, TheBackKeyEndsTheGameOnAndroidOnly) {
    Entered stage;
    const auto exitsAfterBackKey = [&](TargetSystem system) {
        stage.host().target = system;
        the<Input>().backKey();
        return stage.host().argumentsOf("exit");
    };
    // The scene has only just entered, and during that block the key does nothing even on Android.
    EXPECT_THAT(exitsAfterBackKey(TargetSystem::android), testing::IsEmpty());
    stage.settle();
    EXPECT_THAT(exitsAfterBackKey(TargetSystem::iPhone), testing::IsEmpty());
    EXPECT_THAT(exitsAfterBackKey(TargetSystem::android), testing::ElementsAre(Json::array({1})));
}

TEST(BaseScene, TheLoadingLayerFollowsTheProgressInsideAFlatWindow) {
    Entered stage{{1280, 640}};
    const auto percent = [&] { return stage.get<ProgressBar>("loadBar").percent(); };
    stage.base.loadEnd();
    stage.base.loadProgress(40, BaseScene::Motion::animated);
    // An animated step begins at the old value and has arrived 0.1 s later.
    EXPECT_EQ(percent(), 0);
    stage.wait(0.1);
    EXPECT_EQ(percent(), 40);
    const Rect bar = stage.get("loadBar").worldBox();
    // The light rides on the end of the filled part: at 40 percent it stands 0.4 of the bar's
    // width from its left edge.
    EXPECT_NEAR(Stage::middleOf(stage.get("loadLight")).x, bar.left() + 0.4 * bar.size.width, 1);
    EXPECT_GT(bar.bottom(), 0);

    stage.base.loadProgress(60, BaseScene::Motion::animated);
    // Interrupts the way to 60. The 150 is cut to 100 and shown at once, and the earlier motion
    // must not pull the bar back.
    stage.base.loadProgress(150, BaseScene::Motion::animated);
    EXPECT_EQ(percent(), 100);
    stage.wait(0.1);
    EXPECT_EQ(percent(), 100);
    stage.base.loadEnd();
    EXPECT_FALSE(stage.isOpen<LoadLayer>());
    // After loadEnd() a new call brings the layer back, and without a motion the value is there
    // immediately.
    stage.base.loadProgress(10);
    EXPECT_EQ(percent(), 10);
}

TEST(RollingNode, TextsScrollInTurnAndLateOnesWaitForTheNextCall) {
    Entered stage;
    RollingNode& marquee = *RollingNode::getInstance();
    // A text takes a fortieth of its width in seconds to go from its left edge at 1027 to its
    // right edge at 307. One 200 wide covers 920 in 5 s. It is measured at each call, as the next
    // text has another width.
    const auto scrollTime = [&] { return stage.get("rollingText").size.width / 40; };
    marquee.setContent({});
    EXPECT_FALSE(stage.shows("marquee"));

    marquee.setContent({"First|red", "", "Second"});
    EXPECT_FLOAT_EQ(stage.get("rollingText").worldBox().left(), 1027);
    // Comes during the scrolling, so it isn't lined up behind "Second". It waits until
    // setContent() is called again, for which an empty list is enough.
    marquee.setContent({"Late"});
    EXPECT_EQ(stage.wait(scrollTime() - 0.05).text("marquee"), "First|red");
    EXPECT_NEAR(stage.get("rollingText").worldBox().right(), 307, 25);
    EXPECT_EQ(stage.wait(0.1).text("marquee"), "Second");
    EXPECT_FALSE(stage.wait(scrollTime() + 0.05).shows("marquee"));

    marquee.setContent({});
    EXPECT_EQ(stage.text("marquee"), "Late");
    EXPECT_TRUE(stage.shows("marquee"));
}

TEST(RollingNode, EnteringItsSceneAgainDropsAllTexts) {
    Entered stage;
    stage.base.marquee().setContent({"On screen", "Next"});
    stage.base.marquee().setContent({"Waiting"});
    stage.leaveAndReturn();
    // Would bring up "Waiting" if the new entry had kept it.
    stage.base.marquee().setContent({});
    EXPECT_FALSE(stage.shows("marquee"));
    EXPECT_FALSE(stage.wait(5).shows("marquee"));
}
