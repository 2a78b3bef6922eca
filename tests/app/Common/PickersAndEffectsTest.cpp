/*
 * Tests the number pickers, the round progress picture, the bouncing fall and the armature player
 * by tapping, waiting and then reading positions, pixels and callbacks. The callbacks append to a
 * list or a string, so the expectations cover the order and number of calls as well as their
 * values. Weak references show whether a node has removed itself from the stage.
 */
#include <gtest/gtest.h>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Effects/ComUIArmature.h"
#include "app/Common/Effects/NodeFreeFall.h"
#include "app/Common/Icons/CircleClip.h"
#include "app/Common/Labels/NumAddNode.h"
#include "app/Common/Labels/NumAddNodeEasy.h"
#include "app/TestStage.h"
#include "engine/draw/Pictures.h"

namespace {

using Numbers = std::vector<int64_t>;
constexpr Point middle{400, 300};

TEST(PickerTest, StaysInItsRangeAndReportsEveryStep) {
    TestStage stage;
    Numbers told;
    auto& picker = stage.add<NumAddNode>(1, 5, [&](int64_t num) { told.push_back(num); });
    picker.pos = middle;
    stage.tap("plus").tap("plusTen").tap("plusTen").tap("minus").tap("minusTen");
    // The picker reports its first number on creation. Then 1 goes to 2, plus ten is cut to 5, the
    // next plus ten reports 5 again although nothing changed, and the way down gives 4 and 1.
    EXPECT_EQ(std::exchange(told, {}), (Numbers{1, 2, 5, 5, 4, 1}));
    picker.setAllNum({}, 20);
    picker.setMyNum(30);
    // A maximum of 0 wins over the lower end: 30 was cut to 20 before, and now the number drops to
    // 0.
    picker.setMax(0);
    EXPECT_EQ(told, (Numbers{1, 20, 0}));
    EXPECT_EQ(stage.text("num"), "0");
}

TEST(PickerTest, TheEasyOneLeavesTheLastWordToItsOwner) {
    TestStage stage;
    Numbers told;
    // The callback uses this pointer, which is set only when add returns. That works because this
    // picker, unlike NumAddNode, reports nothing while it is being created.
    NumAddNodeEasy* picker = nullptr;
    picker = &stage.add<NumAddNodeEasy>([&](int64_t num) {
        told.push_back(num);
        picker->setMyNum(std::clamp<int64_t>(num, 0, 12));
    });
    picker->pos = middle;
    stage.tap("minus").tap("plusTen").tap("plusTen");
    // The callback gets the raw sums and writes back the clamped ones: 0-1 is told as -1 and set
    // to 0, 0+10 stays 10, and 10+10 is told as 20 and set to 12.
    EXPECT_EQ(told, (Numbers{-1, 10, 20}));
    EXPECT_EQ(stage.text("num"), "12");
}

TEST(CircleClipTest, FillsADimmedDiscFromBelow) {
    TestStage stage;
    the<Pictures>().add("head", Image(200, 200, Color::hex(0xff0000)));
    auto& clip = stage.add<CircleClip>("head", 180, 100);
    clip.pos = middle;
    clip.setProgress(25);
    const Image picture = stage.shot();
    EXPECT_NEAR(stage.get("light").pos.y, -40, 0.01);
    // The light part sits at -40, so the pixel 55 below the centre has full red and the one 25
    // below has the dimmed 100. The point (-80, -80) is about 113 from the centre, outside the
    // radius of 90, and shows the background.
    EXPECT_EQ(picture.colorAt(middle + Point{0, -55}).r, 255);
    EXPECT_NEAR(picture.colorAt(middle + Point{0, -25}).r, 100, 2);
    EXPECT_EQ(picture.colorAt(middle + Point{-80, -80}), picture.colorAt({5, 5}));
    // Without the third argument there is no progress to set, and the call throws.
    EXPECT_THROW(stage.add<CircleClip>("head", 180).setProgress(1), std::logic_error);
}

TEST(FreeFallTest, BouncesInThreeFallingArcsAndThenLeaves) {
    Stage stage;
    auto& gem = stage.add<Node>();
    gem.pos = middle;
    int rests = 0;
    const Weak<Node> fall = stage.add<NodeFreeFall>(NodeFreeFall::Params{
        .vx = 100, .vy = 450, .ground_y = middle.y, .duration = 1.5, .target = gem, .func = [&] { ++rests; }});
    // The last entry is the height of the arc under way. Touching the ground after a rise starts a
    // new entry, so three arcs leave four entries, the last one still 0.
    std::vector<float> peaks{0};
    // The limit of 200 frames ends the loop even if the fall never leaves.
    for (int frame = 0; frame < 200 && fall; ++frame, stage.frame()) {
        peaks.back() = std::max(peaks.back(), gem.pos.y - middle.y);
        if (gem.pos.y == middle.y && peaks.back() > 0) peaks.push_back(0);
    }
    ASSERT_EQ(peaks.size(), 4);
    EXPECT_NEAR(peaks[0], 47.3, 0.2);
    // Each arc reaches about 0.63 of the height of the one before.
    EXPECT_NEAR(peaks[1], 29.7, 0.2);
    EXPECT_NEAR(peaks[2], 18.6, 0.2);
    EXPECT_NEAR(gem.pos.x - middle.x, 58, 1);
    EXPECT_EQ(rests, 1);
    EXPECT_FALSE(fall);
}

// An armature player above a button at the same point. Whatever happens is added to heard, so
// "beneath" in it proves that a tap got through the player.
struct UIArmatureTest : testing::Test {
    TestStage stage;
    Weak<ComUIArmature> player;
    std::string heard;
    Callback<bool> noteFinish = [this](bool tapped) { heard += tapped ? "tapped " : "over "; };

    UIArmatureTest() {
        // The animation lasts one second and has two events on the bone SHOT and one on a name
        // that is not among the bones.
        stage.addFile("Fx/forge.ExportJson", R"({"bones": [{"name": "SHOT"}],
            "animations": {"hit": {"length": 1, "events": [[0.2, "SHOT"], [0.4, "SHOT"], [0.4, "boneless"]]}}})");
        auto& button = stage.add<UIButtonEx>("IMGUI/Common/anniu1.png");
        button.pos = middle;
        button.onClick = [this] { heard += "beneath "; };
        player = stage.add<ComUIArmature>("Fx/forge.ExportJson");
    }
    void finishLoading() {
        // The callback overwrites heard, and the clear afterwards gives the test an empty record
        // to start from.
        player->loadback = [this] { heard = "loaded"; };
        stage.waitUntil([this] { return heard == "loaded"; });
        heard.clear();
    }
};

TEST_F(UIArmatureTest, BlocksTheScreenUntilItIsOverAndThenLeaves) {
    player->setPosition(middle);
    // The play is requested before loading is over and must be kept until then. One second at
    // speed 2 takes 0.5, and the delay of 0.3 makes 0.8, so the player is there after 0.65 and
    // gone after 0.85.
    player->doPlay({.playerName = "hit",
                    .speed = 2,
                    .delaytime = 0.3,
                    .plistTab = {{"SHOT", "a.plist"}, {"boneless", "b.plist"}}});
    finishLoading();
    stage.tap(middle).wait(0.65);
    ASSERT_TRUE(player);
    ASSERT_EQ(player->children().size(), 2) << "the figure and one burst";
    EXPECT_EQ(player->children()[1]->pos, middle);
    stage.wait(0.2).tap(middle);
    EXPECT_FALSE(player);
    // The first tap was swallowed; the second reached the button because the player had left.
    EXPECT_EQ(heard, "beneath ");
}

TEST_F(UIArmatureTest, FinishesOnceForEachPlay) {
    finishLoading();
    player->doPlay({.playerName = "hit", .delaytime = 0.5, .canTouch = true, .playCb = noteFinish});
    stage.tap(middle).wait(1.2).tap(middle);
    // The first tap ends the play, so the second passes through, and the callback does not run
    // again.
    EXPECT_EQ(std::exchange(heard, {}), "tapped beneath ");
    // No callback is given here, yet noteFinish hears the end: the one from the first play stays
    // in force.
    player->doPlay({.playerName = "hit"});
    stage.wait(0.9);
    EXPECT_EQ(heard, "");
    stage.wait(2);
    EXPECT_EQ(heard, "over ");
}

}  // namespace
