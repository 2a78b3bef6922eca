/*
 * Draws each kind of picture node into a shot and probes pixels on both sides of the edges that
 * matter. Nearly all use the same picture of four coloured quarters, so a colour tells which part
 * of it was drawn where. Nodes stand 100 or more points apart to keep them from touching. Probes
 * count y upwards, while picture regions count rows from the top.
 */
#include "engine/draw/ColorLayer.h"
#include "engine/draw/FrameAnimation.h"
#include "engine/draw/NinePatch.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/Polygon.h"
#include "engine/draw/ProgressBar.h"

namespace {

constexpr Color black = Color::black;

struct DrawnKindsTest : testing::Test {
    Stage stage;
    Node& root = stage.scene().content();

    DrawnKindsTest() { the<Pictures>().add("quarters.png", quarters()); }
};

TEST_F(DrawnKindsTest, SpriteSwapsFlipsAndShowsRegions) {
    addAt<Sprite>(root, {50, 50}, "quarters.png");
    Sprite& flipped = addAt<Sprite>(root, {150, 50}, "quarters.png");
    flipped.flipX = flipped.flipY = true;
    // A child stays in its corner at the lower left and isn't mirrored along with the picture.
    flipped.add<ColorLayer>(Color::white, Size{4, 4});
    // The region starts 20 columns in at the top row, so only the green quarter shows, 20 points
    // wide.
    addAt<Sprite>(root, {250, 50}, "quarters.png").setRegion({{20, 0}, {20, 20}});
    Sprite& swapped = addAt<Sprite>(root, {350, 50}, "quarters.png");
    swapped.setPicture("missing.png");
    EXPECT_EQ(swapped.size, Size());
    expectPixels(stage.shot(), {{{30, 69}, red},
                                {{69, 30}, yellow},
                                {{29, 69}, black},
                                {{140, 60}, yellow},
                                {{131, 31}, Color::white},
                                {{240, 40}, green},
                                {{239, 40}, black},
                                {{350, 50}, black}});
}

TEST_F(DrawnKindsTest, RepeatingSpriteTilesFromItsTopLeftAndScrollsByItsRegion) {
    Sprite& sprite = addAt<Sprite>(root, {100, 100}, "quarters.png");
    // So wide that drawing tile by tile would take 25,000 of them in a row.
    sprite.anchor = {}, sprite.repeats = true, sprite.size = {1e6, 50};
    // The top edge is at y 150. The point (925, 125) is 825 to the right and 25 down; 825 leaves
    // 25 after whole tiles of 40, which is the yellow quarter.
    expectPixels(stage.shot(), {{{105, 145}, red}, {{925, 125}, yellow}, {{145, 105}, red}, {{145, 99}, black}});
    // The region shifts the tiles and also sets the size. At (105, 145) the column is -20 + 5 =
    // -15, which wraps to 25, and the row is 20 + 5 = 25: yellow.
    sprite.setRegion({{-20, 20}, {100, 50}});
    expectPixels(stage.shot(), {{{105, 145}, yellow}, {{125, 125}, red}, {{199, 145}, yellow}, {{200, 145}, black}});
}

TEST_F(DrawnKindsTest, NinePatchKeepsItsBordersAndShrinksThemOnlyWhenTooSmall) {
    the<Pictures>().add("frame.png", imageOf(12, 12, [](int column, int row) {
                            return row < 2 ? blue : column < 4 ? red : column >= 6 ? green : yellow;
                        }));
    NinePatch& wide = addAt<NinePatch>(root, {200, 200}, "frame.png", Size{200, 100});
    // A centre from column 4, 2 wide, and from row 2, 7 high, leaves borders of 4 left, 6 right, 2
    // above and 3 below in the picture of 12 x 12.
    wide.setCenter({{4, 2}, {2, 7}});
    // Borders of 4 and 6 don't fit into a width of 5, so they shrink by half to 2 and 3.
    addAt<NinePatch>(root, {500, 200}, "frame.png", Size{5, 100}, wide.insets).anchor = {};
    expectPixels(stage.shot(), {{{103, 200}, red},
                                {{104, 200}, yellow},
                                {{293, 200}, yellow},
                                {{294, 200}, green},
                                {{200, 248}, blue},
                                {{200, 247}, yellow},
                                {{500, 250}, red},
                                {{504, 250}, green},
                                {{505, 250}, black}});
}

TEST_F(DrawnKindsTest, ProgressUncoversThePictureWithoutSqueezingIt) {
    int x = 0;
    for (const Side side : {Side::left, Side::right, Side::bottom, Side::top}) {
        ProgressBar& bar = addAt<ProgressBar>(root, {x += 100, 50}, "quarters.png");
        bar.from = side;
        // A quarter of 40 is 10 points: the bar from the left covers 80 to 90, so column 89 is red
        // and 90 black. Were the picture squeezed, other quarters would show too.
        bar.setPercent(25);
    }
    for (const bool clockwise : {true, false}) {
        ProgressRing& ring = addAt<ProgressRing>(root, {x += 100, 50}, "quarters.png");
        ring.clockwise = clockwise;
        // 37.5 percent of a turn is 135 degrees, counted from the top. Clockwise that covers the
        // green quarter and the half of the yellow one next to it.
        ring.setPercent(37.5);
    }
    expectPixels(stage.shot(), {{{89, 60}, red},
                                {{90, 60}, black},
                                {{210, 60}, green},
                                {{209, 60}, black},
                                {{290, 39}, blue},
                                {{290, 40}, black},
                                {{390, 60}, red},
                                {{390, 59}, black},
                                {{518, 68}, green},
                                {{515, 45}, yellow},
                                {{505, 35}, black},
                                {{490, 60}, black},
                                {{585, 45}, blue},
                                {{610, 60}, black}});
}

TEST_F(DrawnKindsTest, ProgressActionsStartWhereToldAndStayInRange) {
    ProgressRing& ring = stage.add<ProgressRing>("quarters.png");
    ring.run(seq(progressFromTo(1, 80, 40), progressTo(1, 140)));
    stage.wait(0.5);
    EXPECT_NEAR(ring.percent(), 60, 0.1);
    stage.wait(1);
    // Halfway from 40 to 140. The goal itself isn't cut to 100, which would give 70 here; only the
    // percentage shown is limited.
    EXPECT_NEAR(ring.percent(), 90, 0.1);
    stage.wait(1);
    EXPECT_EQ(ring.percent(), 100);
    ring.setPercent(std::nan(""));
    EXPECT_EQ(ring.percent(), 0);
}

TEST_F(DrawnKindsTest, PolygonFillsAConcaveOutlineOnceEitherWayRound) {
    // The second point dents the outline from below, so the spot at (50, 30) lies outside.
    std::vector<Point> arrow{{0, 0}, {50, 60}, {100, 0}, {50, 100}};
    addAt<Polygon>(root, {100, 100}, arrow, red.withAlpha(128));
    std::ranges::reverse(arrow);
    addAt<Polygon>(root, {300, 100}, arrow, red.withAlpha(128));
    const Image shot = stage.shot();
    // Half opaque red gives 128 over black; a spot filled twice would be brighter.
    for (const int x : {100, 300})
        expectPixels(shot, {{{x + 50, 130}, black}, {{x + 50, 180}, {128, 0, 0}}, {{x + 75, 140}, {128, 0, 0}}});
}

TEST_F(DrawnKindsTest, FramesPlayOnceOrOverAndOver) {
    const std::vector<std::string> files{"1.png", "2.png", "3.png"};
    for (const std::string& file : files) the<Pictures>().add(file, quarters());
    FrameAnimation& looping = stage.add<FrameAnimation>(files, 0.1);
    Sprite& once = stage.add<Sprite>();
    once.run(playFrames(files, 0.1));
    // Half a frame ahead, so each sample falls in the middle of a frame and not on a change.
    stage.wait(0.05);
    std::string looped, played;
    for (int i = 0; i < 5; ++i, stage.wait(0.1)) looped += looping.file().at(0), played += once.file().at(0);
    EXPECT_EQ(looped, "12312");
    EXPECT_EQ(played, "12333");
}

}  // namespace
