/*
 * Exercises the helpers that fill a loaded screen: buttons, grids, countdowns, marks and bars. The
 * fixture puts a small screen and a cell layout among the stage's files and loads the screen, so
 * the tests know its names and places. They set a part through ui, move touch and time through
 * stage, and read the result from the nodes. The last test checks that callbacks bound to a
 * removed owner stay silent.
 */
#include <gmock/gmock.h>

#include <numeric>

#include "app/Common/Toolkit.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"

using testing::ElementsAre;

namespace {

struct UiTest : testing::Test {
    UiTest() {
        // Added as .json but loaded as .csb. The places matter: list covers x 100 to 700 and y 100
        // to 300, from which the grid test's taps are reckoned.
        stage.addFile("CSB/T/Screen.json", R"({"node": "", "pos": [100, 100], "children": [
            {"label": "time"}, {"node": "btn", "pos": [800, 300]}, {"node": "list", "size": [600, 200]},
            {"sprite": "star1"}, {"sprite": "star2"}, {"bar": "exp"}]})");
        stage.addFile("CSB/T/Cell.json", R"({"node": "cell", "size": [180, 90], "children": [{"label": "n"}]})");
        ui = Ui::load(stage.scene().content(), "CSB/T/Screen.csb");
    }

    TestStage stage;
    Ui ui;
};

TEST_F(UiTest, AButtonThatIsSetAgainStaysTheOneUnderTheFinger) {
    std::string clicks;
    ui.button("btn", {anniu(2), "Buy"}, [&] { clicks += "buy"; });
    stage.settle().press(Stage::middleOf(ui.get("btn")));
    // Set again in the middle of a press, the button must remain the same node for the release to
    // reach it; the click then goes to the newest callback.
    auto& button = ui.button("btn", {anniu(5), "A caption far too long for it"}, [&] { clicks += "claim"; });
    stage.release();
    EXPECT_EQ(clicks, "claim");
    EXPECT_EQ(stage.audio().effects.size(), 1u);
    button.setBtnEnabled(false);
    EXPECT_LT(button.textLb()->textSize().width, button.btnSp().size.width);
    EXPECT_EQ(button.textLb()->style().outline.color, AnniuOLColor[5]);
}

TEST_F(UiTest, AButtonThatSaysSomethingElseTakesNoQuickSecondTap) {
    std::string clicks;
    ui.button("btn", {anniu(2), "Add"}, [&] {
        clicks += "add ";
        ui.button("btn", {anniu(3), "Delete"}, [&] { clicks += "delete "; });
    });
    // The second tap comes too soon after the caption changed and is ignored; the third one
    // counts.
    stage.settle().tap("btn").wait(0.2).tap("btn").wait(1).tap("btn");
    EXPECT_EQ(clicks, "add delete ");
}

TEST_F(UiTest, AGridReusesItsCellsAndFollowsItsItems) {
    std::vector<int> ids(2000), tapped;
    std::iota(ids.begin(), ids.end(), 100);
    // Cells of 200 by 100 give three columns and two visible rows. The tap at 600, 150 meets the
    // last column of the second row: item 5, id 105.
    GridView& grid = ui.grid("list", {200, 100}, "CSB/T/Cell.csb", ids, [&](const Ui& cell, int id) {
        cell.text("n", id);
        cell.onTap("cell", [&tapped, id] { tapped.push_back(id); });
    });
    stage.settle().tap(Point{600, 150});
    // Item 901 is in row 300, which comes to the top, so the tap in the first column meets item
    // 900, id 1000.
    grid.scrollToItem(901);
    stage.settle().tap(Point{200, 250});
    EXPECT_EQ(stage.all<UiNode>().size(), 6u);
    stage.drag({200, 150}, {200, 290}).settle();

    // The grid reads this same vector, so refresh finds ids 100 to 103. Item 3 now stands alone in
    // the second row: the tap at 400, 150 meets nothing, and the one at 200, 150 gives 103.
    ids.resize(4);
    grid.refresh();
    stage.settle().tap(Point{400, 150}).tap(Point{200, 150});
    EXPECT_THAT(tapped, ElementsAre(105, 1000, 103));
    EXPECT_EQ(Stage::middleOf(*grid.cellAt(3)->seek("cell")), Point(200, 150));
    EXPECT_EQ(grid.cellAt(4), nullptr);
}

TEST_F(UiTest, ACountdownFollowsTheServersClockAndEndsOnce) {
    ServerClock& clock = the<ServerClock>();
    int ends = 0;
    ui.countdown("time", clock.getTimeStamp() + 3601, {.pattern = "in %s", .onEnd = [&] { ++ends; }});
    EXPECT_EQ(stage.text("time"), "in 01:00:01");
    clock.setServerNow(clock.getTimeStamp() + 3599);
    EXPECT_EQ(stage.frame().text("time"), "in 00:00:02");
    EXPECT_EQ(stage.wait(4).text("time"), "in 00:00:00");

    // An end already past shows zero without calling onEnd. Further down, a plain text takes the
    // label from its countdown, which then stays silent too, so ends remains 1.
    ui.countdown("time", clock.getTimeStamp() - 5, {.form = Countdown::minutes, .onEnd = [&] { ++ends; }});
    EXPECT_EQ(stage.wait(1).text("time"), "00:00");
    ui.countdown("time", clock.getTimeStamp() + 1, {.onEnd = [&] { ++ends; }});
    ui.text("time", "full");
    EXPECT_EQ(stage.wait(2).text("time"), "full");
    EXPECT_EQ(ends, 1);
}

TEST_F(UiTest, MarksAndBarsBearAnyNumber) {
    ui.marks("star", 1);
    EXPECT_TRUE(stage.shows("star1") && !stage.shows("star2"));
    // Without pictures, marks beyond the count are hidden; with two, they stay and take the second
    // picture. A count below zero reaches no mark.
    ui.marks("star", -3, "on.png", "off.png");
    EXPECT_TRUE(stage.shows("star2") && ui.get<Sprite>("star1").file() == "off.png");
    ui.bar("exp", 5, 0);
    EXPECT_EQ(ui.get<ProgressBar>("exp").percent(), 0);
}

TEST_F(UiTest, KeptCallbacksFallSilentWithTheirOwner) {
    Node& owner = stage.add<Node>();
    const auto never = [](auto&&...) { ADD_FAILURE() << "its owner is gone"; };
    showToast("Farewell.", {owner, never});
    CommonRules::showDlg("worship", {owner, never});
    the<Replies>().take(owner, Merge::user, never);
    the<Replies>().on(owner, {Req::KREQMERGETAG}, never);
    the<Replies>().onRedPoint(owner, "mails", never);
    owner.remove();
    // The reply, the wait and the tap give the kept callbacks their occasions to run.
    stage.merge(R"({"property": {}})");
    stage.wait(3).tap(Point{5, 5});
    EXPECT_FALSE(stage.shows("rulesBox") || stage.shows("toast"));
}

}  // namespace
