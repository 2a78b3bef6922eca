/*
 * Follows pictures through the cache: found, missing or broken, dropped by hand or over the
 * budget, and loaded in the background. The question throughout is what the cache keeps, compared
 * with what sprites and callers still hold. Each file has the same small content, so names alone
 * tell them apart.
 */
#include "engine/draw/Pictures.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/Sprite.h"

namespace {

struct PicturesTest : testing::Test {
    Stage stage;
    Pictures& pictures = the<Pictures>();

    PicturesTest() {
        for (const char* name : {"a.png", "b.png", "c.png"}) stage.addFile(name, quarters().toPng());
        // The signature and header are still whole, so it is recognised as a PNG and fails only
        // later.
        stage.addFile("broken.png", quarters().toPng().substr(0, 60));
    }
};

TEST_F(PicturesTest, AMissingFileIsQuietAndABrokenOneIsLoggedOnce) {
    EXPECT_FALSE(pictures.get("later.png"));
    EXPECT_EQ(stage.log(), "");
    // A miss isn't remembered, so a file that appears later is found.
    stage.addFile("later.png", quarters().toPng());
    EXPECT_EQ(pictures.get("later.png").size(), Size(40, 40));
    EXPECT_EQ(pictures.get("later.png"), pictures.get("later.png"));

    EXPECT_EQ(pictures.get("broken.png").alphaAt({5, 5}), 0);
    EXPECT_EQ(pictures.get("broken.png").alphaAt({35, 35}), 0);
    stage.frame();
    // The pattern has to match the whole log, so a second line from the repeated request would
    // fail.
    EXPECT_THAT(stage.log(), testing::MatchesRegex("broken.png: a broken picture[^\n]*\n"));
}

TEST_F(PicturesTest, DroppingHarmsNoneThatShowsIt) {
    addAt<Sprite>(stage.scene().content(), {50, 50}, "a.png");
    pictures.get("b.png");
    pictures.add("made", quarters());
    // One picture is on screen and one was added without a file to read it from again; only b.png
    // is neither.
    pictures.dropUnused();
    EXPECT_TRUE(pictures.has("a.png") && pictures.has("made"));
    EXPECT_FALSE(pictures.has("b.png"));
    pictures.drop("a.png");
    EXPECT_FALSE(pictures.has("a.png"));
    expectPixels(stage.shot(), {{{40, 60}, red}});
}

TEST_F(PicturesTest, OverTheBudgetTheLongestUnaskedGoes) {
    // Room for the pixels of one picture. The second request for a.png makes b.png the one unasked
    // for longest.
    pictures.unusedBudget = 40 * 40 * sizeof(Color);
    for (const char* name : {"a.png", "b.png", "a.png", "c.png"}) pictures.get(name);
    EXPECT_TRUE(pictures.has("a.png") && pictures.has("c.png"));
    EXPECT_FALSE(pictures.has("b.png"));
}

TEST_F(PicturesTest, BackgroundLoadingEndsOnceWhateverFailsUnlessItsOwnerIsGone) {
    std::string heard;
    const auto note = [&](std::string text) { return [&heard, text] { heard += text; }; };
    const Picture early = pictures.get("b.png");
    Node& gone = stage.add<Node>();
    pictures.load({"c.png"}, gone, note("gone "));
    pictures.load({}, stage.scene(), note("empty "));
    pictures.load(
        {"a.png", "missing.png", "broken.png", "b.png"}, stage.scene(), note("done"),
        [&](int finished, int total) { heard += std::to_string(finished) + "/" + std::to_string(total) + " "; });
    // Removed before anything was reported, so its callback must never run.
    gone.remove();
    EXPECT_EQ(heard, "");
    // Two more frames would bring out a second end, if there were one.
    stage.waitUntil([&] { return heard.ends_with("done"); }).frames(2);
    // Files that fail count as finished too, and an empty list still reports its end.
    EXPECT_EQ(heard, "empty 1/4 2/4 3/4 4/4 done");
    EXPECT_TRUE(pictures.has("a.png"));
    // The load must not replace a picture that was already there.
    EXPECT_EQ(pictures.get("b.png"), early);

    pictures.load(std::vector<std::string>(500, "c.png"), stage.scene(), {});  // the engine may end meanwhile
}

}  // namespace
