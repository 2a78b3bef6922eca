/*
 * Walks through the screen table once for each window shape, opening, picturing, checking and
 * closing each wanted row. One HomeStage serves all rows of a shape, so a row must lead back home
 * before the next can start. A second test plants blemishes on a stage and checks that just the
 * visible ones are reported.
 */
#include <gmock/gmock.h>

#include "app/Language/Language.h"
#include "app/Screens/HomeStage.h"
#include "app/Screens/ScreenTable.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace {

struct WindowShape {
    // Becomes part of the test's name, so it has to be unique and made of letters, digits or
    // underscores.
    std::string name;
    Size size;
};

class Screens : public testing::TestWithParam<WindowShape> {};

}  // namespace

// SCREENS=Tip plays only the rows whose names hold that; SHOTS_DIR=FOLDER saves their pictures.
TEST_P(Screens, EachOpensLooksWholeAndCloses) {
    HomeStage stage{{.window = GetParam().size}};
    const char* wanted = std::getenv("SCREENS");
    for (const ScreenRow& row : allScreens()) {
        if (wanted && row.name.find(wanted) == row.name.npos) continue;
        SCOPED_TRACE(row.name);
        row.reach(stage);
        stage.wait(row.lookAfter).shot(GetParam().name + "-" + row.name);
        EXPECT_FALSE(stage.atHome()) << "nothing has opened";
        EXPECT_THAT(stage.blemishes(), testing::IsEmpty());

        stage.tapWayOut(row.wayOut);
        if (row.wayOut == ScreenRow::byItself) stage.waitUntil([&] { return stage.atHome(); });
        stage.settle();
        // Fatal, since the next row's reach starts from home on this same stage.
        ASSERT_TRUE(stage.atHome()) << "it hasn't closed";
        EXPECT_THAT(stage.takeErrors(), testing::IsEmpty());
    }
}

INSTANTIATE_TEST_SUITE_P(In, Screens,
                         testing::Values(WindowShape{"design", designSize}, WindowShape{"tall", {1024, 768}},
                                         WindowShape{"flat", {1280, 640}}),
                         [](const auto& shape) { return shape.param.name; });

TEST(ScreenTable, MissingPicturesAndBareKeysAreFoundWhereTheyShow) {
    HomeStage stage;
    stage.add<Sprite>("IMGUI/none.png");
    // Missing from the expected list below, as a hidden node is no blemish.
    stage.add<Sprite>("IMGUI/hidden.png").visible = false;
    stage.add<Label>(Language::getLanText("NoSuchTip") + ": 5");
    stage.add<Label>("T_sure");
    EXPECT_THAT(stage.blemishes(), testing::ElementsAre("no picture IMGUI/none.png", "a bare key in NoSuchTip: 5",
                                                        "a bare key in T_sure"));
}
