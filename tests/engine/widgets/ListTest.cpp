/*
 * Drives scrolling views and tables through a simulated stage: tests press, move and release a
 * finger or let time pass, then compare offsets, visible rows and the callbacks heard. Each test
 * gets a new stage from its fixture. World y grows upwards, which is why an upward drag raises the
 * vertical offset and row 0 sits at the top of its table.
 */
#include <gtest/gtest.h>

#include "engine/widgets/TableView.h"
#include "stage/Stage.h"

namespace {

using Rows = std::vector<int>;

struct Pad : Node {
    int taps = 0, cancels = 0;

    Pad(Size area, TouchMode mode) {
        size = area;
        touch = mode;
    }
    void touchEnded(const Touch&) override { ++taps; }
    void touchCancelled(const Touch&) override { ++cancels; }
};

// A drag whose finger rests before it lifts, so that nothing glides.
void pull(Stage& stage, Point from, Point to) {
    stage.press(from).moveTo(to).wait(0.2).release();
}

struct ScrollViewTest : testing::Test {
    Stage stage;
    Pad& screen = stage.add<Pad>(designSize, TouchMode::swallows);
    ScrollView& list = screen.add<ScrollView>(Size{400, 400});

    ScrollViewTest() { list.setContentSize({2000, 3000}); }
};

TEST_F(ScrollViewTest, FollowsTheFingerInItsDirectionsOnlyAndAtItsScale) {
    // Travel is in stage units, and the scale of 2 halves it: 100 up gives an offset of 50. A
    // vertical list ignores a mostly sideways travel of -100, 40 altogether, while one that takes
    // both directions moves by 50 and 20. A travel of 6 is too short to count as a drag.
    const std::tuple<Direction, Point, Point> cases[] = {
        {Direction::vertical, {-40, 100}, {0, 50}},   {Direction::vertical, {-100, 40}, {0, 0}},
        {Direction::horizontal, {-100, 40}, {50, 0}}, {Direction::both, {-100, 40}, {50, 20}},
        {Direction::both, {-6, 6}, {0, 0}},
    };
    list.setScale(2);
    for (const auto& [direction, travel, offset] : cases) {
        list.direction = direction;
        list.scrollTo({});
        pull(stage, {200, 200}, Point{200, 200} + travel);
        stage.wait(0.2);
        EXPECT_EQ(list.offset(), offset);
        // At offset 0 the content reaches 3000 - 400 = 2600 below the list, which brings its top
        // level with the list's top.
        EXPECT_EQ(list.content().pos, Point(-offset.x, offset.y - 2600));
    }
}

TEST_F(ScrollViewTest, GlidesAndBouncesAlikeAtAnyFrameRate) {
    const auto course = [&](int rate) {
        list.scrollTo({0, 2100});
        stage.drag({200, 50}, {200, 350});
        std::vector<float> offsets;
        // Samples each tenth of a second for 1.5 seconds: every 2nd of 30 frames at rate 20, every
        // 12th of 180 at rate 120. That makes 15 samples at equal times; the rate has to be a
        // multiple of 10.
        for (int frame = 1; frame <= rate * 3 / 2; ++frame) {
            stage.frame(1.0 / rate);
            if (frame % (rate / 10) == 0) offsets.push_back(list.offset().y);
        }
        return offsets;
    };
    const auto slow = course(20), fast = course(120);
    for (size_t i = 0; i < slow.size(); ++i) EXPECT_NEAR(slow[i], fast[i], 0.5) << i;
    EXPECT_GT(std::ranges::max(fast), 2610);
    EXPECT_EQ(fast.back(), 2600);
    EXPECT_FALSE(list.scrolling());
}

TEST_F(ScrollViewTest, ResistsBeyondAnEndAndSpringsBackAlsoWhenCancelled) {
    stage.press({200, 300}).moveTo({200, 200}).moveTo({200, 100});
    EXPECT_NEAR(list.offset().y, -86, 1);
    the<Input>().fingerCancelled();
    stage.wait(1);
    EXPECT_EQ(list.offset().y, 0);

    list.bounces = false;
    list.onScroll = [] { ADD_FAILURE() << "it moved"; };
    stage.drag({200, 300}, {200, 100}).wait(0.2);
}

TEST_F(ScrollViewTest, ScrollingCancelsEveryOtherPress) {
    for (const TouchMode mode : {TouchMode::shares, TouchMode::swallows}) {
        list.scrollTo({});
        Pad& button = list.content().add<Pad>(Size{400, 3000}, mode);
        pull(stage, {200, 100}, {200, 300});
        EXPECT_EQ(list.offset().y, 200);
        EXPECT_EQ(button.cancels, 1);
        EXPECT_EQ(button.taps + screen.taps, 0);
        button.remove();
    }
}

TEST_F(ScrollViewTest, ATouchThatStopsAGlideIsNoTap) {
    Pad& button = list.content().add<Pad>(Size{400, 3000}, TouchMode::swallows);
    // The drag lets go while moving, so the first tap meets a glide and only stops it. The second
    // finds the list at rest and reaches the button.
    stage.drag({200, 50}, {200, 350}).frames(3).tap({200, 200});
    EXPECT_FALSE(list.scrolling());
    EXPECT_EQ(button.taps + screen.taps, 0);
    stage.tap({200, 200});
    EXPECT_EQ(button.taps, 1);
}

TEST_F(ScrollViewTest, NestedListsEachTakeTheirOwnDirection) {
    auto& inner = list.content().add<ScrollView>(Size{400, 3000}, Direction::horizontal);
    inner.setContentSize({1000, 3000});
    // The first move, 100 left and 20 up, gives the touch to the inner list, which keeps it when
    // the finger then climbs by 180. The second drag, 20 left and 150 up, goes to the outer list.
    stage.press({300, 100}).moveTo({200, 120}).moveTo({200, 300}).wait(0.2).release();
    EXPECT_EQ(std::pair(inner.offset().x, list.offset().y), std::pair(100.f, 0.f));
    pull(stage, {300, 100}, {280, 250});
    EXPECT_EQ(std::pair(inner.offset().x, list.offset().y), std::pair(100.f, 150.f));
}

TEST_F(ScrollViewTest, StandsStillUntilTheLastLockIsGone) {
    stage.press({200, 100}).moveTo({200, 150});
    // Taken in mid drag, the locks freeze the list at 50 although the finger goes on. Releasing
    // one of the two changes nothing; after the second, a pull of 200 leads from 50 to 250.
    Lock::Token first = list.touchLock.hold(), second = list.touchLock.hold();
    stage.moveTo({200, 300}).release();
    first.reset();
    pull(stage, {200, 100}, {200, 300});
    EXPECT_EQ(list.offset().y, 50);
    second.reset();
    pull(stage, {200, 100}, {200, 300});
    EXPECT_EQ(list.offset().y, 250);
}

TEST_F(ScrollViewTest, SlidesToAClampedOffsetUnlessDragged) {
    list.scrollTo({0, 9999}, 0.5);
    // Unlike a glide, a slide that scrollTo started isn't stopped by a tap.
    stage.wait(0.2).tap({200, 200});
    EXPECT_TRUE(list.scrolling());
    stage.wait(0.4);
    EXPECT_EQ(list.offset().y, 2600);

    list.scrollTo({}, 1);
    pull(stage, {200, 300}, {200, 200});
    stage.wait(1);
    EXPECT_GT(list.offset().y, 2000);
}

struct TableViewTest : testing::Test {
    Stage stage;
    TableView& table = stage.add<TableView>(Size{400, 300}, 100);
    // rowCount reads this whenever it is called, so changing it without a reload plays data that
    // has shrunk unannounced.
    size_t count = 10'000;
    Rows filled, tapped;

    TableViewTest() {
        table.rowCount = [this] { return count; };
        table.onFill = [this](TableCell& cell, int row) { filled.push_back(cell.reuse<Node>().tag = row); };
        table.onRowTapped = [this](int row) { tapped.push_back(row); };
        table.reload();
    }
    Rows shown() {
        Rows rows;
        for (Node* cell : table.content().children())
            if (cell->visible) rows.push_back(cell->children().at(0)->tag);
        return rows;
    }
};

TEST_F(TableViewTest, FillsEachRowOnceAsItComesIntoViewAndReusesCells) {
    std::set<Node*> cells;
    // A view of 300 cuts across four rows of 100 unless the offset is a multiple of 100, so four
    // cells are enough. Offset 450 shows rows 4 to 7.
    for (int y = 0; y <= 450; y += 25) {
        table.scrollTo({0, y});
        for (Node* cell : table.content().children()) cells.insert(cell);
    }
    EXPECT_EQ(filled, (Rows{0, 1, 2, 3, 4, 5, 6, 7}));
    EXPECT_EQ(cells.size(), 4u);
    table.scrollToRow(9'999);
    EXPECT_EQ(shown(), (Rows{9'997, 9'998, 9'999}));
    EXPECT_EQ(table.cellOf(9'999)->worldBox(), (Rect{{0, 0}, {400, 100}}));
}

TEST_F(TableViewTest, PlacesAndTapsRowsOfDifferentLengthsInBothDirections) {
    count = 3;
    table.lengthOfRow = [](int row) { return 30 * (row + 1); };
    table.reload();
    // Rows are 30, 60 and 90 long, so from the top down they cover y 270-300, 210-270 and 120-210.
    // The tap at 130 hits row 2, the one at 110 falls below the last row, and the drag is no tap.
    EXPECT_EQ(table.cellOf(1)->worldBox(), (Rect{{0, 210}, {400, 60}}));
    stage.tap({10, 280}).tap({10, 130}).tap({10, 110}).drag({10, 280}, {200, 280});

    table.direction = Direction::horizontal;
    table.reload();
    EXPECT_EQ(table.cellOf(2)->worldBox(), (Rect{{90, 0}, {90, 300}}));
    stage.tap({50, 10});
    table.cellOf(1)->add<Pad>(Size{60, 300}, TouchMode::swallows);
    stage.tap({50, 10});
    EXPECT_EQ(tapped, (Rows{0, 2, 1}));
}

TEST_F(TableViewTest, ReloadsToTheStartOrKeepsItsPlaceWithinTheNewContent) {
    using enum TableView::Keep;
    // Row 20 puts the offset at 2000. With 10 rows left the furthest offset is 1000 - 300 = 700,
    // hence rows 7 to 9; two rows don't fill the view, so it starts at 0.
    const std::tuple<size_t, TableView::Keep, Rows> cases[] = {
        {50, offset, {20, 21, 22}}, {10, offset, {7, 8, 9}}, {2, offset, {0, 1}}, {0, offset, {}},
        {50, nothing, {0, 1, 2}},
    };
    for (const auto& [newCount, keep, rows] : cases) {
        count = 100;
        table.reload();
        table.scrollToRow(20);
        count = newCount;
        filled.clear();
        table.reload(keep);
        EXPECT_EQ(filled, rows);
        EXPECT_EQ(shown(), rows);
    }
}

TEST_F(TableViewTest, NeverAsksForARowThatTheDataHasLost) {
    count = 2;
    filled.clear();
    // Without a reload the cell of row 2 still lies under this tap, but the count is now 2.
    stage.tap({10, 10});
    table.scrollToRow(50);
    EXPECT_EQ(filled, Rows{});
    EXPECT_EQ(tapped, Rows{});
}

TEST_F(TableViewTest, ItsCallbacksMayReloadOrRemoveIt) {
    const auto plainFill = table.onFill;
    // Reloads in the middle of a fill. Once row 51 cuts the count to 5, the offset is clamped to
    // 500 - 300 = 200, which shows rows 2 to 4.
    table.onFill = [&](TableCell& cell, int row) {
        plainFill(cell, row);
        if (row == 51) count = 5;
        table.reload(TableView::Keep::offset);
    };
    table.scrollToRow(50);
    EXPECT_EQ(shown(), (Rows{2, 3, 4}));

    table.onFill = plainFill;
    table.onScroll = [&] { table.reload(); };
    table.scrollToRow(1);
    EXPECT_EQ(shown(), (Rows{0, 1, 2}));

    int fills = 0;
    table.onFill = [&](TableCell&, int) {
        ++fills;
        table.remove();
    };
    table.onRowTapped = [&](int) { table.reload(); };
    stage.tap({10, 10});
    // The tap reloads and the first fill removes the table, so no second row may be filled.
    EXPECT_EQ(fills, 1);
}

}  // namespace
