#include "app/Screens/ScreenTable.h"

#include <gmock/gmock.h>

#include "app/Screens/HomeStage.h"
#include "app/Screens/RandomPlayer.h"

namespace {

struct WindowShape {
    std::string name;
    Size size;
};

std::string fromEnvironment(const char* name) {
    const char* text = std::getenv(name);
    return text ? text : "";
}

ScreenRows wantedOf(ScreenRows rows) {
    std::erase_if(rows,
                  [](const ScreenRow& row) { return row.name.find(fromEnvironment("SCREENS")) == row.name.npos; });
    return rows;
}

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

void lookAt(const ScreenRow& row, const WindowShape& shape) {
    SCOPED_TRACE(row.name + ", " + shape.name);
    HomeStage stage{row.player, {.window = shape.size}, row.featureLevel};
    row.reach(stage);
    stage.wait(row.lookAfter);
    if (!fromEnvironment("SHOTS_DIR").empty()) stage.shot(shape.name + "-" + row.name);
    EXPECT_FALSE(stage.atHome()) << "nothing has opened";

    std::vector<std::string> blemishes = stage.blemishes();
    for (const std::string& meant : row.meant)
        std::erase_if(blemishes, [&](const std::string& blemish) { return blemish.find(meant) != blemish.npos; });
    EXPECT_THAT(blemishes, testing::IsEmpty());

    leave(stage, row);
    EXPECT_TRUE(stage.atHome()) << "it hasn't closed";
    EXPECT_THAT(stage.takeErrors(), testing::IsEmpty());
}

}  // namespace

void lookAtScreens(const ScreenRows& rows) {
    for (const ScreenRow& row : wantedOf(rows))
        for (const WindowShape& shape :
             {WindowShape{"design", designSize}, {"tall", {1024, 768}}, {"flat", {1280, 640}}})
            lookAt(row, shape);
}

void playScreensAtRandom(const ScreenRows& rows) {
    const std::string taps = fromEnvironment("PLAYER_TAPS"), seed = fromEnvironment("PLAYER_SEED");
    std::set<std::string> waysOut;
    for (const ScreenRow& row : rows) waysOut.insert(row.wayOut);
    for (const ScreenRow& row : wantedOf(rows)) {
        if (testing::Test::HasFailure()) return;
        const uint64_t rowsSeed = std::hash<std::string>()(row.name + seed);
        RandomPlayer(row, waysOut, rowsSeed).play(taps.empty() ? std::nullopt : std::optional(std::stoll(taps)));
    }
}
