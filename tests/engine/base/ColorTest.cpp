/*
 * Checks that colours are parsed strictly and that arithmetic on channels stays within 0 to 255.
 */
#include <gtest/gtest.h>

#include "engine/base/Color.h"

TEST(Color, ParsesOnlyWholeCodes) {
    EXPECT_EQ(Color::parse("#C83c28"), (Color{200, 60, 40, 255}));
    EXPECT_EQ(Color::parse("#ff000180"), (Color{255, 0, 1, 128}));
    for (const char* text : {"", "c83c28", "#c83", "#c83c2g", "#-83c28", "#0x3c28", "#c83c280"})
        EXPECT_EQ(Color::parse(text), std::nullopt) << text;
}

TEST(Color, MixesAndTintsWithoutWrappingRound) {
    const Color dark{10, 200, 0, 255}, light{250, 100, 1, 255};
    EXPECT_EQ(Color::mix(dark, light, 0.5), (Color{130, 150, 1, 255}));
    // Red would be 10 + 240 * 1.2 = 298 and is held at 255; below, 10 - 48 is held at 0.
    EXPECT_EQ(Color::mix(dark, light, 1.2), (Color{255, 80, 1, 255}));
    EXPECT_EQ(Color::mix(dark, light, -0.2), (Color{0, 220, 0, 255}));
    EXPECT_EQ(light * Color::white, light);
}
