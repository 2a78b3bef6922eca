/*
 * Runs the scrolling layer and the scene switches on a test stage, frame by frame, then checks
 * where the pieces lie and which scenes are still alive.
 */
#include <gtest/gtest.h>

#include "app/TestStage.h"
#include "app/scenes/Utility/MoveLayer.h"
#include "app/scenes/Utility/SceneSwitch.h"

TEST(MoveLayer, BothBandsKeepTheirSpeedAndNeverOpenAGap) {
    TestStage stage;
    const std::vector<Node*> pieces = stage.add<MoveLayer>().children();
    for (int i = 0; i < 62; ++i) stage.frame(0.25);
    const std::pair<int, float> strips[]{{0, -1000 / 6.f}, {1, -375}};
    for (const auto& [z, start] : strips) {
        // The map sorts the pieces by left edge; two at the same place would merge and fail the
        // count of five.
        std::map<float, float> widths;
        for (const Node* piece : pieces)
            if (piece->z == z) widths[piece->pos.x] = piece->size.width;
        ASSERT_EQ(widths.size(), 5u);
        float edge = start;
        for (const auto& [left, width] : widths) EXPECT_NEAR(left, std::exchange(edge, left + width), 0.1);
    }
}

TEST(SceneSwitch, ReplacesOnlyTheRunningScene) {
    TestStage stage;
    // Weak references show whether a scene was destroyed without keeping it alive.
    const Weak<Scene> below = stage.scene();
    the<Director>().push<Scene>();
    for (const auto enter :
         {SceneSwitch::enterMainScene, SceneSwitch::enterDungeonScene, SceneSwitch::enterFightScene}) {
        const Weak<Scene> replaced = stage.frame().scene();
        enter();
        stage.frame();
        EXPECT_FALSE(replaced);
        EXPECT_TRUE(below);
    }
}
