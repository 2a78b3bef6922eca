/*
 * Checks that loaded files are kept until they are forgotten. Both versions go under the same
 * names, and new nodes of four kinds reveal which one they were built from, while the earlier
 * nodes stay on the stage.
 */
#include <gmock/gmock.h>

#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"
#include "engine/widgets/Layout.h"
#include "stage/Stage.h"

namespace {

// Every file tells its version by a number.
void addFiles(Stage& stage, int version) {
    // The version becomes the picture's width, the animation's length, the particle count and the
    // layout's tag.
    stage.addFile("dot.png", Image(version, 1).toPng());
    stage.addFile("hero.json", formatText(R"({"bones": [], "animations": {"idle": {"length": %d}}})", version));
    stage.addFile("sparks.json", formatText(R"({"count": %d, "life": 1})", version));
    stage.addFile("Shop.json", formatText(R"({"node": "shop", "tag": %d})", version));
}

std::vector<double> versionsOfNewNodes(Stage& stage) {
    return {stage.add<Sprite>("dot.png").size.width, stage.add<Figure>("hero.json").lengthOf("idle"),
            double(stage.add<Particles>("sparks.json").style.count),
            double(Layout::load(stage.scene(), "Shop").root().tag)};
}

TEST(Engine, ForgottenFilesAreReadAnewEvenWhileOlderNodesShowThem) {
    Stage stage;
    addFiles(stage, 1);
    EXPECT_THAT(versionsOfNewNodes(stage), testing::Each(1));
    addFiles(stage, 2);
    // The files already say 2 here, so reading 1 proves that the kept copies were used.
    EXPECT_THAT(versionsOfNewNodes(stage), testing::Each(1));

    Engine::forgetLoadedFiles();
    EXPECT_THAT(versionsOfNewNodes(stage), testing::Each(2));
}

}  // namespace
