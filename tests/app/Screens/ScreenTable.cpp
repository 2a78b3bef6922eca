/*
 * Puts screen rows through two trials. In one, each row is opened on a fresh HomeStage in three
 * window shapes, checked for blemishes, closed, and checked for errors. In the other, a random
 * player is let loose on it, and whatever he leaves behind counts as a failure. Both take the rows
 * that wantedOf() lets pass, and both open a screen through its row's reach, which counts on
 * starting from home.
 */
#include "app/Screens/ScreenTable.h"

#include <gmock/gmock.h>

#include "app/Screens/HomeStage.h"
#include "app/Screens/RandomPlayer.h"

namespace {

struct WindowShape {
    std::string name;
    Size size;
};

// Works on a copy, so the caller's rows stay whole. An empty SCREENS is found at position 0 of any
// name and erases nothing.
ScreenRows wantedOf(ScreenRows rows) {
    std::erase_if(rows,
                  [](const ScreenRow& row) { return row.name.find(fromEnvironment("SCREENS")) == row.name.npos; });
    return rows;
}

// The limits keep a screen that won't close from hanging the test; the caller then checks
// atHome(). A screen already left by Escape gets no tap.
void leave(HomeStage& stage, const ScreenRow& row) {
    constexpr int mostTaps = 20, mostSeconds = 60;
    if (row.wayOut == ScreenRow::byItself) {
        for (int second = 0; second < mostSeconds && !stage.atHome(); ++second) stage.wait(1);
        return;
    }
    for (int taps = 0; taps < mostTaps && !stage.atHome(); ++taps) {
        stage.tapWayOut(row.wayOut);
        stage.settle();
    }
}

void leaveByKey(HomeStage& stage, const Scene& home) {
    constexpr int mostPresses = 12;
    const auto hasLeft = [&] { return &the<Director>().running() == &home && stage.all<CLayerBase>().empty(); };
    for (int presses = 0; presses < mostPresses && !hasLeft(); ++presses) {
        the<Input>().backKey();
        stage.settle();
    }
    EXPECT_TRUE(hasLeft()) << "Escape doesn't leave it";
}

void lookAt(const ScreenRow& row, const WindowShape& shape) {
    SCOPED_TRACE(row.name + ", " + shape.name);
    HomeStage stage{row.player, {.window = shape.size}, row.featureLevel};
    // Noted before reach, which may push another scene; leaveByKey() compares the running scene
    // with it by address.
    const Scene& home = the<Director>().running();
    row.reach(stage);
    stage.wait(row.lookAfter);
    if (!fromEnvironment("SHOTS_DIR").empty()) stage.shot(shape.name + "-" + row.name);
    EXPECT_FALSE(stage.atHome()) << "nothing has opened";

    std::vector<std::string> blemishes = stage.blemishes();
    for (const std::string& meant : row.meant)
        std::erase_if(blemishes, [&](const std::string& blemish) { return blemish.find(meant) != blemish.npos; });
    EXPECT_THAT(blemishes, testing::IsEmpty());

    // Only the tall shape leaves by Escape, so the other two still try the row's own way out.
    if (row.heedsEscape && shape.name == "tall") leaveByKey(stage, home);
    leave(stage, row);
    EXPECT_TRUE(stage.atHome()) << "it hasn't closed";
    EXPECT_THAT(stage.takeErrors(), testing::IsEmpty());
}

class RowGround final : public Playground {
public:
    RowGround(const ScreenRow& row, uint64_t seed) : row_(row), stage_(row.player, {.seed = seed}, row.featureLevel) {
        name = row.name;
    }

    HomeStage& stage() override { return stage_; }
    bool atHome() override { return stage_.atHome(); }
    bool isOut() override { return stage_.isAstray(); }

    // He comes back when he has closed the screen too soon.
    void setOut() override {
        try {
            if (atHome()) row_.reach(stage_);
        } catch (const Stage::NotThere&) {
            // A request on the way was spoilt, or he has used up what the row counts on: he plays on from there.
        }
    }

    void comeBack() override {
        stage_.logInAgain();
        stage_.enterHome();
    }

private:
    const ScreenRow& row_;
    HomeStage stage_;
};

// Unless told, the more there is to press, the longer he stays.
void playAtRandom(const ScreenRow& row, const ScreenRows& itsFellows) {
    // The same name and PLAYER_SEED give the same seed, so a game can be repeated, while each row
    // gets its own.
    const uint64_t seed = std::hash<std::string>()(row.name + fromEnvironment("PLAYER_SEED"));
    RowGround ground{row, seed};
    // Taken from the unfiltered rows, since one screen may lead to another that SCREENS leaves
    // out.
    for (const ScreenRow& fellow : itsFellows) ground.waysOut.insert(fellow.wayOut);
    HomeStage& stage = ground.stage();
    RandomPlayer player{ground, seed};
    ground.setOut();
    const std::string taps = fromEnvironment("PLAYER_TAPS");
    const int64_t controls = std::ranges::count_if(stage.all<Control>(), &Node::shown);
    // No control gives 8 taps, 3 give 32, and 12 or more give 104.
    player.play(taps.empty() ? 8 + 8 * std::min<int64_t>(controls, 12) : std::stoll(taps));
    // What comes by itself just then, such as the banner of a red gift, goes by itself, too.
    for (int frame = 0; frame < 20 || (frame < 40 && stage.holdsMoreThanAtFirst()); ++frame) stage.frame(0.25);
    EXPECT_FALSE(stage.holdsMoreThanAtFirst()) << row.name << " has left something unseen behind";
}

}  // namespace

void lookAtScreens(const ScreenRows& rows) {
    for (const ScreenRow& row : wantedOf(rows))
        for (const WindowShape& shape :
             {WindowShape{"design", designSize}, {"tall", {1024, 768}}, {"flat", {1280, 640}}})
            lookAt(row, shape);
}

void playScreensAtRandom(const ScreenRows& rows) {
    // After the first failure the remaining rows are skipped.
    for (const ScreenRow& row : wantedOf(rows))
        if (!testing::Test::HasFailure()) playAtRandom(row, rows);
}
