/*
 * Checks how sets of game files are loaded and dropped. Two tests start a load, wait until the
 * loading box has gone and watch the completion callback, one with a living owner and one with a
 * removed one. The others cover a set with no files, which completes inside the call, and the
 * cleanup after a battle, which spares a hero that is not on its list.
 */
#include <gtest/gtest.h>

#include "app/Common/Screens/ResDirector.h"
#include "app/TestStage.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/Figures.h"

namespace {

constexpr char background[] = "IMGUI/MainCityRes/KillGeneralRes/killGeneralBG1.jpg";
constexpr char barriers[] = "Img/UiSpine/killGeneral/killGeneral.ExportJson";
constexpr char anyFigure[] = R"({"bones": [], "animations": {}})";

// Has one picture and one figure of the kill-general set for certain.
struct Loading : TestStage {
    Loading() {
        addFile(background, *the<Files>().read("IMGUI/BG/bg_line.jpg"));
        addFile(barriers, anyFigure);
    }
    void awaitLoad() {
        // Looked for first, because waitUntil alone would also pass if the box had not come up.
        EXPECT_TRUE(shows("loadingBox"));
        waitUntil([this] { return !shows("loadingBox"); });
    }
};

}  // namespace

TEST(ResDirector, ASetCompletesWithTheFilesThatExistEachTimeItIsLoaded) {
    Loading stage;
    int calls = 0;
    for (int round = 1; round <= 2; ++round) {
        ResDirector::loadKillGeneralRes(stage.scene(), [&] {
            // Adds 1 only when both files are in and the box has gone, so calls keeps up with
            // round only if the callback comes once per load and not too early.
            calls += the<Pictures>().has(background) && the<Figures>().has(barriers) && !stage.shows("loadingBox");
        });
        stage.awaitLoad();
        EXPECT_EQ(calls, round);
        ResDirector::unLoadKillGeneralRes();
        EXPECT_FALSE(the<Figures>().has(barriers));
    }
}

TEST(ResDirector, TheDialogGoesAlsoWhenItsOwnerHasGone) {
    Loading stage;
    Node& owner = stage.add<Node>();
    ResDirector::loadKillGeneralRes(owner, [] { ADD_FAILURE() << "the owner is gone"; });
    // The owner goes while the load is under way; the box must outlive it and still close.
    owner.remove();
    stage.awaitLoad();
}

TEST(ResDirector, ASetWithoutAnyFileIsDoneAtOnce) {
    Stage stage;  // has none of the game's content
    bool done = false;
    ResDirector::loadUnRes(stage.scene(), [&] { done = true; });
    EXPECT_TRUE(done);
}

TEST(ResDirector, ABattlesEndDropsItsHeroesAndTheCommonEffects) {
    Stage stage;
    const std::pair<std::string, bool> cases[] = {
        {"Hero/a01/a01", false},     {"Skill/20skill/20skill", false},           {"Common/bHit/bHit", false},
        {"Buff/dizzy/dizzy", false}, {"FightItem/fightItem1/fightItem1", false}, {"Hero/7/7", true},
    };
    const auto fileOf = [](const std::string& figure) { return "Img/Fight/armature/" + figure + ".ExportJson"; };
    for (const auto& [figure, stays] : cases) {
        stage.addFile(fileOf(figure), anyFigure);
        the<Figures>().get(fileOf(figure));
    }
    // a01 matches the hero and 20 the skill 20skill. The Common, Buff and FightItem figures go
    // without being named, and Hero/7 stays because 7 is not listed.
    ResDirector::unLoadFightRes({"a01", "20"});
    for (const auto& [figure, stays] : cases) EXPECT_EQ(the<Figures>().has(fileOf(figure)), stays) << figure;
}
