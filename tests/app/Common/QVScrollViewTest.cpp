/*
 * Tests the scroll view with a wide map in a window 1334 wide, by pressing, moving and releasing
 * at exact points. The fixture records each scroll event, so a test can check both where the map
 * rests and which events led there. Bouncing is off at first, which makes the map stop hard at its
 * ends; one test turns it on.
 */
#include <gtest/gtest.h>

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Lists/QVScrollView.h"
#include "app/TestStage.h"

namespace {

using enum QVScrollView::Event;
using Events = std::vector<QVScrollView::Event>;
constexpr Point start{1000, 300};

struct MapViewTest : testing::Test {
    TestStage stage;
    QVScrollView& view = stage.add<QVScrollView>(QVScrollView::Params{{{}, {1334, 600}}, Direction::horizontal});
    Node& map = view.addScrollNode(make<Node>());
    Events events;

    MapViewTest() {
        map.size = {2400, 600};
        view.setBounceable(false);
        // This width, not the map's own 2400, sets the far end: 1334-2000=-666.
        view.setCascadeScrollWidth(2000);
        view.onScroll = [this](QVScrollView::Event event, Point) { events.push_back(event); };
    }
    // Drags by `way`, of which `lastStep` is the last move, and lets go.
    void fling(float way, float lastStep) {
        // Two moves, so that the size of the last one can be chosen apart from the whole way; it
        // decides whether the map glides.
        stage.press(start).moveTo(start + Point{way - lastStep, 0}).moveTo(start + Point{way, 0}).release();
    }
};

TEST_F(MapViewTest, TellsATapFromADrag) {
    stage.press(start).moveTo(start + Point{-4, 4}).release();
    stage.tap({1000, 650});
    // Four points of travel still make a click, and the tap at y=650 lies outside the window of
    // height 600 and brings no event.
    EXPECT_EQ(std::exchange(events, {}), (Events{began, clicked}));
    stage.press(start).moveTo(start + Point{-5, 3}).moveTo(start).release();
    EXPECT_EQ(events, (Events{began, moved, ended}));
    // Moving back to the start neither reports another move nor shifts the map back, and the touch
    // remains a drag.
    EXPECT_EQ(map.pos, Point(-5, 0));
}

TEST_F(MapViewTest, GlidesAfterAQuickStepAndNeverPastItsEnds) {
    struct Case {
        float way, lastStep, rest;
        int ticks;
    };
    // A last step of 9 does not glide, one of 10 does, by six times its length: -100-60=-160. The
    // last row would reach -600-300=-900 and is held at -666, still with all 15 ticks.
    for (const Case& one :
         {Case{200, 5, 0, 0}, {-100, -9, -100, 0}, {-100, -10, -160, 15}, {-900, -5, -666, 0}, {-600, -50, -666, 15}}) {
        view.scrollTo({});
        events.clear();
        fling(one.way, one.lastStep);
        stage.wait(1);
        EXPECT_NEAR(map.pos.x, one.rest, 0.01) << one.way;
        EXPECT_EQ(std::ranges::count(events, scroll), one.ticks) << one.way;
        EXPECT_EQ(std::ranges::count(events, scrollEnd), 0) << one.way;
    }
    // The far end moves to 1334-1820=-486, so the map at -666 lies beyond it and is brought back.
    view.setHWidth(1820);
    fling(-20, -5);
    stage.wait(1);
    EXPECT_NEAR(map.pos.x, -486, 0.01);
    EXPECT_EQ(events.back(), scrollEnd);
}

TEST_F(MapViewTest, ATouchStopsTheGlideButNotItsTicks) {
    fling(-100, -40);
    // The comma lets the wait happen before the position is read.
    const float caught = (stage.wait(0.1), map.pos.x);
    stage.press(start).wait(1);
    EXPECT_EQ(map.pos.x, caught);
    EXPECT_EQ(std::ranges::count(events, scroll), 15);
}

TEST_F(MapViewTest, BouncingContentSettlesBackAndShortContentKeepsToTheTop) {
    view.setBounceable(true);
    view.setDirection(Direction::both);
    map.size.height = 400;
    stage.press(start).moveTo(start + Point{80, -50});
    EXPECT_EQ(map.pos, Point(80, -50));
    stage.release().wait(1);
    // The map is 400 high in a window of 600, so it rests at y=200, against the upper edge. During
    // the drag it followed the finger freely.
    EXPECT_LT(distance(map.pos, {0, 200}), 0.01);
    EXPECT_EQ(events, (Events{began, moved, ended, scrollEnd}));
}

TEST_F(MapViewTest, ItsButtonsWorkOnlyInsideTheWindowAndJudgeTravelThemselves) {
    // The window now ends at x=1000, right through the middle of the button.
    view.setViewRect({{100, 0}, {900, 600}});
    auto& button = map.add<QVButton>("IMGUI/Common/anniu1.png");
    button.pos = start;
    // With the touch not swallowed, the view gets it too and can drag the map.
    button.setTouchSwallowed(false);
    int clicks = 0;
    button.onClick = [&] { ++clicks; };
    stage.wait(0.2).tap(start + Point{20, 0});
    stage.press(start - Point{2, 0}).moveTo(start + Point{2, 0}).release();
    EXPECT_EQ(clicks, 0);
    // Both points are inside the window. The 8 points of travel drag the map, yet the button still
    // takes them as a click.
    stage.press(start - Point{20, 0}).moveTo(start - Point{28, 0}).release();
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(map.pos.x, -8);
}

}  // namespace
