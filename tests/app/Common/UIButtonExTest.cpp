/*
 * Tests a picture button: its shrinking under a press, the scale it returns to, what counts as a
 * click, and its caption's outline.
 */
#include <gtest/gtest.h>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/TestStage.h"

TEST(UIButtonEx, ShrinksUnderTheFingerAndKeepsItsMirroring) {
    TestStage stage;
    int clicks = 0;
    auto& button = stage.add<UIButtonEx>("IMGUI/Common/anniu2.png");
    button.onClick = [&] { ++clicks; };
    button.pos = {300, 300};
    button.mysetScaleX(-0.8f);
    button.mysetScaleY(0.7f);

    stage.press({300, 300});
    // A pressed button has nine tenths of its set scale: -0.8 becomes -0.72, sign kept, and 0.7
    // becomes 0.63.
    EXPECT_FLOAT_EQ(button.scaleX, -0.72f);
    EXPECT_FLOAT_EQ(button.scaleY, 0.63f);
    stage.release();
    EXPECT_FLOAT_EQ(button.scaleX, -0.8f);
    EXPECT_EQ(clicks, 1);

    button.mysetScale();
    button.setScale(2);
    // Let go away from the button, the press is no click.
    stage.drag({300, 300}, {900, 600});
    EXPECT_EQ(button.scaleX, 1) << "the node's own scale is not remembered";
    EXPECT_EQ(clicks, 1);

    button.setEnabled(false);
    stage.tap(button);
    // Clicks even a disabled button, which the tap before could not.
    button.triggerTouch();
    EXPECT_EQ(clicks, 2);
}

TEST(UIButtonEx, NeedsAnImageAndOutlinesItsCaptionOnlyWhenAsked) {
    TestStage stage;
    EXPECT_THROW(stage.add<UIButtonEx>(""), std::invalid_argument);
    const auto outlineOf = [&](UIButtonEx::Caption caption) {
        return stage.add<UIButtonEx>("IMGUI/Common/anniu2.png", caption).label()->style().outline.width;
    };
    EXPECT_EQ(outlineOf({.text = "Go"}), 0);
    EXPECT_EQ(outlineOf({.text = "Go", .labOutLine = Color::black}), 5);
}
