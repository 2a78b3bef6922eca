/*
 * Drags a slider inside a sideways list and checks what its handler hears.
 */
#include <gtest/gtest.h>

#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "stage/Stage.h"

TEST(SliderTest, FollowsTheFingerWithinItsRangeAndLetsItsHandlerHoldItBack) {
    Stage stage;
    auto& list = stage.add<ScrollView>(designSize, Direction::horizontal);
    list.setContentSize({3000, 750});
    auto& slider = list.content().add<Slider>(Slider::Options{.size = {400, 10}, .least = 1, .most = 9});
    slider.pos = {300, 100};
    std::vector<double> heard;
    slider.onChange = [&](double value) {
        heard.push_back(value);
        if (value > 5) slider.setValue(5);
    };
    // The track covers x 100 to 500, so 200 gives 1 + 8 / 4 = 3. Both 50 and 20 clamp to 1, heard
    // once. The handler's own setValue(5) isn't reported back to it.
    stage.press({200, 115}).moveTo({50, 300}).moveTo({20, 300}).moveTo({900, 100}).release();
    EXPECT_EQ(heard, (std::vector<double>{3, 1, 9}));
    EXPECT_EQ(slider.value(), 5);
    EXPECT_EQ(slider.children().back()->pos.x, 200);
    EXPECT_EQ(list.offset().x, 0);
}
