/*
 * Plays a small hero figure described in JSON and checks its poses, events, pictures, loading and
 * error messages. The fixture's stage serves the JSON and two pictures as files, and addFigure
 * puts a figure on it whose callbacks all write to one string, heard, so a test can compare what
 * came and in which order. Time passes when a test asks for frames or a wait. The last two tests
 * damage the same JSON and read it back.
 */
#include <gtest/gtest.h>

#include "engine/draw/Pictures.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Figures.h"
#include "stage/Mutations.h"
#include "stage/Stage.h"

namespace {

constexpr std::string_view heroFile = "Hero/hero.ExportJson";
// At rest the body stands at (0, 10), the arm at (0, 60) and SHOT at (30, 60), as a child's pos
// counts from its parent. The tests rely on these numbers, and one replaces pieces of this text
// literally, so its spacing matters too.
constexpr std::string_view heroText = R"({
"bones": [
    {"name": "body", "pos": [0, 10], "picture": "body.png", "anchor": [0.5, 0]},
    {"name": "arm", "parent": "body", "pos": [0, 50], "z": 1, "anchor": [0, 0.5],
     "displays": ["arm.png", {"picture": "arm.png", "size": [80, 10], "tint": "#00ff00"}]},
    {"name": "SHOT", "parent": "arm", "pos": [30, 0]}],
"animations": {
    "idle": {"length": 0.1, "loop": true, "events": [[0, "a"], [0.1, "b"]]},
    "attack": {"length": 0.6, "events": [[0.3, "hit"], [0.3, "spark"], [0.6, "end"]],
               "tracks": {"arm": {"rotation": [[0, 0, "sineIn"], [0.3, 90], [0.6, 0]], "display": [[0, 0], [0.3, 1]]}}},
    "turn": {"length": 1, "tracks": {
        "body": {"pos": [[0, 0, 0, "in"], [1, 100, 0]], "scale": [[0, -2, 2]], "opacity": [[0, 100, "hold"], [1, 0]]},
        "arm": {"rotation": [[0.75, 90]]}}}}
})";

struct FigureTest : testing::Test {
    Stage stage;
    std::string heard;

    FigureTest() {
        stage.addFile(heroFile, heroText);
        stage.addFile("body.png", Image(40, 60, Color::hex(0xff0000)).toPng());
        stage.addFile("arm.png", Image(30, 10, Color::white).toPng());
    }
    Figure& addFigure(std::string_view name = heroFile) {
        auto& figure = stage.add<Figure>(name);
        figure.onStart = [this](const std::string& animation) { heard += "<" + animation + " "; };
        figure.onComplete = [this](const std::string& animation) { heard += animation + "> "; };
        figure.onLoopComplete = [this](const std::string&) { heard += "| "; };
        figure.onFrameEvent = [this](const std::string& text) { heard += text + " "; };
        return figure;
    }
};

TEST_F(FigureTest, BonesFollowTheirKeysAndTheirParents) {
    Figure& hero = addFigure();
    hero.pos = {500, 0};
    EXPECT_EQ(hero.bone("SHOT")->pos, Point(30, 60));
    // The body covers x -20 to 20 and y 10 to 70, the arm x 0 to 30 and y 55 to 65. These are the
    // figure's own coordinates, whereas hits takes those outside it: 490 becomes -10 and is
    // inside, 470 becomes -30 and is not.
    EXPECT_EQ(hero.bounds(), (Rect{{-20, 10}, {50, 60}}));
    EXPECT_TRUE(hero.hits({490, 20}));
    EXPECT_FALSE(hero.hits({470, 20}));

    hero.play("turn");
    stage.wait(0.5);
    // At half time the "in" easing has come a quarter of the way, so the body is at (25, 10). The
    // arm's only key, at 0.75, counts before its time too: turned by 90, SHOT lies 30 below the
    // arm's joint, at 50 - 30 = 20 on the body, and the scale of 2 makes that 10 + 40 = 50.
    EXPECT_LT(distance(hero.bone("SHOT")->pos, {25, 50}), 0.01);
    EXPECT_EQ(hero.bone("arm")->opacity, 100);
    hero.play("idle");
    // Idle has no tracks, so the rest pose must be back, and without a frame in between.
    EXPECT_EQ(hero.bone("SHOT")->pos, Point(30, 60));
}

TEST_F(FigureTest, ItIsPosedOnlyForThoseWhoLook) {
    Figure& hero = addFigure();
    hero.pos = {500, 0};
    hero.play("turn");
    stage.wait(0.5);
    EXPECT_LT(distance(hero.bonePoint("SHOT").value(), {25, 50}), 0.01);
    EXPECT_FALSE(hero.bonePoint("tail"));
    EXPECT_TRUE(hero.children().empty());

    hero.play("dance");
    stage.wait(0.2);
    const Image shot = stage.shot();
    EXPECT_NE(shot.colorAt({525, 20}), shot.colorAt({900, 500}));
    EXPECT_LT(distance(hero.bone("SHOT")->pos, {25, 50}), 0.01);
}

TEST_F(FigureTest, EveryEventComesOnceAndInOrderAtAnySpeedAlsoWhenHidden) {
    Figure& hero = addFigure();
    hero.visible = false;
    // A frame is 1/60 second: 72 frames at half speed and 36 at full speed both reach the length
    // of 0.6 in their last frame, while at speed 100 one frame runs past the whole animation.
    for (const auto& [speed, frames] : {std::pair{0.5, 72}, {1, 36}, {100, 1}}) {
        heard.clear();
        hero.speed = speed;
        hero.play("attack");
        EXPECT_EQ(heard, "");
        stage.frames(frames - 1);
        EXPECT_TRUE(hero.playing());
        stage.frame();
        EXPECT_FALSE(hero.playing());
        stage.frames(5);
        EXPECT_EQ(heard, "<attack hit spark end attack> ");
    }
    heard.clear();
    hero.speed = 15;
    hero.play("idle");
    stage.frame();
    hero.play("idle", Figure::Loop::once);
    stage.frames(2);
    // At speed 15 a frame covers 0.25 seconds, so idle, 0.1 long, ends two loops and begins a
    // third, which brings a but not yet b. The run cut short reports no completion, and Loop::once
    // overrules the loop in the file.
    EXPECT_EQ(heard, "<idle a b | a b | a <idle a b idle> ");
}

TEST_F(FigureTest, AHandlerSeesThePoseOfItsMomentAndMayInterrupt) {
    const std::pair<std::function<void(Figure&)>, std::string> cases[] = {
        {[](Figure& hero) { hero.play("turn"); }, "<attack <turn turn> "},
        {[](Figure& hero) { hero.remove(); }, "<attack "},
        {[](Figure& hero) { hero.stop(); }, "<attack "},
        {[](Figure& hero) { hero.pause(); }, "<attack resumed spark end attack> "},
    };
    for (const auto& [interrupt, expected] : cases) {
        heard.clear();
        const Weak<Figure> hero = addFigure();
        hero->onFrameEvent = [&, plain = hero->onFrameEvent](const std::string&) {
            // The frame at speed 100 goes far past the end, yet the handler finds the pose of 0.3
            // seconds: the arm turned by 90 puts SHOT at (0, 60 - 30).
            EXPECT_LT(distance(hero->bone("SHOT")->pos, {0, 30}), 0.01);
            // With the plain handler back, only the first event interrupts. That event, hit, is
            // not written to heard, so the expected texts lack it.
            hero->onFrameEvent = plain;
            interrupt(*hero);
        };
        hero->speed = 100;
        hero->play("attack");
        stage.frames(3);
        if (hero && hero->paused()) heard += "resumed ";
        if (hero) hero->resume();
        stage.frames(3);
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(FigureTest, WhatIsMissingOrBrokenCompletesAtTheNextFrame) {
    stage.addFile("broken.ExportJson", "{");
    for (const std::string_view file : {heroFile, {"absent.ExportJson"}, {"broken.ExportJson"}}) {
        heard.clear();
        Figure& figure = addFigure(file);
        // At speed 0 a looping animation would never end. One that cannot be found still starts
        // and completes in the next frame, so whoever waits for onComplete is not stuck.
        figure.speed = 0;
        figure.play("dance", Figure::Loop::forever);
        stage.frame();
        EXPECT_EQ(heard, "<dance dance> ");
    }
    EXPECT_NE(stage.log().find("broken.ExportJson"), std::string::npos);
}

TEST_F(FigureTest, DisplaysAreKeyedSwappedOrForcedForOneFigureAlone) {
    Figure &hero = addFigure(), &twin = addFigure();
    Bone& arm = *hero.bone("arm");
    arm.setDisplay(1, "body.png");
    hero.play("attack");
    twin.play("attack");
    EXPECT_EQ(arm.wholeBox().size, Size(30, 10));
    stage.wait(0.6);
    // The arm's anchor (0, 0.5) holds for the swapped picture too: 60 high around the joint at y
    // 60, it starts at 60 - 30 = 30. The rotation is back at 0 by now.
    EXPECT_EQ(arm.wholeBox(), (Rect{{0, 30}, {40, 60}}));
    EXPECT_EQ(twin.bone("arm")->wholeBox().size, Size(80, 10));

    auto icon = make<Node>();
    icon->size = {7, 7};
    const Weak<Node> shown = *icon;
    arm.setDisplay(5, std::move(icon));
    arm.force(5);
    hero.play("attack");
    EXPECT_EQ(arm.wholeBox().size, Size(7, 7));
    arm.force({});
    // Once nothing is forced the keys rule again, so the icon is hidden but still owned by the
    // bone, until another display takes its number.
    EXPECT_FALSE(shown->visible);
    arm.setDisplay(5, "arm.png");
    EXPECT_FALSE(shown);
}

TEST_F(FigureTest, ItsLookReachesAllItsParts) {
    const auto addAt = [&](float x) -> Figure& {
        Figure& figure = addFigure();
        figure.pos = {x, 100};
        return figure;
    };
    addAt(100).tint = Color::hex(0x800000);
    addAt(200).opacity = 0;
    addAt(300).grey = Grey::stone;
    const Image shot = stage.shot("figures");
    EXPECT_EQ(shot.colorAt({100, 130}), Color::hex(0x800000));
    // x 125 is 25 from the figure's pos, beyond the body's 20, so this is the white arm, which
    // takes on the tint itself.
    EXPECT_EQ(shot.colorAt({125, 160}), Color::hex(0x800000));
    EXPECT_EQ(shot.colorAt({200, 130}), shot.colorAt({900, 500}));
    EXPECT_EQ(shot.colorAt({300, 130}), Color::hex(0x666666));
}

TEST_F(FigureTest, DroppedDataHarmsNoOneAndComesBackByItsBareName) {
    // The bare name finds nothing until the file has been loaded by its path. After that it is
    // remembered, even when the data is dropped, as the last check shows.
    EXPECT_FALSE(addFigure("hero").bone("arm"));
    Figure& hero = addFigure();
    hero.play("attack");
    the<Figures>().drop(heroFile);
    EXPECT_FALSE(the<Figures>().has("hero"));
    stage.wait(1);
    EXPECT_EQ(heard, "<attack hit spark end attack> ");
    EXPECT_TRUE(addFigure("hero").bone("arm"));
}

TEST_F(FigureTest, BackgroundLoadsEndInOrderWhateverFailsUnlessTheOwnerIsGone) {
    stage.addFile("broken.ExportJson", "[]");
    Figures& figures = the<Figures>();
    Node& gone = stage.add<Node>();
    figures.load({"absent.ExportJson", "broken.ExportJson", std::string(heroFile)}, stage.scene(), [&] {
        EXPECT_TRUE(figures.has("hero") && the<Pictures>().has("arm.png"));
        heard += "1";
        // Asked for inside the first callback, this load queues behind the one already waiting,
        // hence 3 after 2.
        figures.load({"hero"}, stage.scene(), [&] { heard += "3"; });
    });
    figures.load({}, gone, [&] { heard += "gone"; });
    figures.load({}, stage.scene(), [&] { heard += "2"; });
    gone.remove();
    EXPECT_EQ(heard, "");
    stage.waitUntil([&] { return heard.size() >= 3; });
    EXPECT_EQ(heard, "123");
    figures.drop("hero");
    figures.load({"hero"}, stage.scene(), [] { ADD_FAILURE() << "the engine has ended"; });
}

TEST_F(FigureTest, LoadsThatQueueUpDoNotTakeTheirFramesOneAfterTheOther) {
    the<Pictures>().lazy = true;
    int ended = 0;
    for (int load = 0; load < 30; ++load) the<Figures>().load({std::string(heroFile)}, stage.scene(), [&] { ++ended; });
    stage.frames(6);
    EXPECT_EQ(ended, 30);
}

TEST(FigureDataTest, AWrongFileSaysWhere) {
    const std::array<std::string, 3> cases[] = {
        {R"("parent": "body")", R"("parent": "SHOT")", R"(/bones/1/parent: no bone "SHOT" stands before this)"},
        {R"("name": "SHOT")", R"("name": "arm")", R"(/bones/2/name: two bones are named "arm")"},
        {R"("loop")", R"("lop")", R"(/animations/idle: unknown member "lop")"},
        {R"("length": 0.1)", R"("length": 0)", "/animations/idle/length: 0 is not between 0.001 and 100000"},
        {R"([0.6, "end"])", R"([0.7, "end"])", "/animations/attack/events/2/0: 0.7 is not between 0.3 and 0.6"},
        {"[1, 100, 0]", "[1, 100]", "/animations/turn/tracks/body/pos/1: the key has too few or too many values"},
        {"sineIn", "sine", R"(/animations/attack/tracks/arm/rotation/0/2: "sine" is not an easing)"},
    };
    for (const auto& [right, wrong, error] : cases) {
        std::string text(heroText);
        // The first match is replaced, which settles the place in the error: the first "parent":
        // "body" belongs to bone 1, counted from 0. If heroText lacked the piece, replace would
        // throw rather than let an intact text through.
        text.replace(text.find(right), right.size(), wrong);
        EXPECT_EQ(FigureData::read(text, "f").error(), "f " + error);
    }
}

TEST_F(FigureTest, ADamagedFileIsRefusedByNameOrPlays) {
    int played = 0;
    for (const std::string& text : mutationsOf(heroText, 2000)) {
        if (const auto read = FigureData::read(text, "f"); !read) {
            EXPECT_TRUE(read.error().starts_with("f")) << read.error();
            continue;
        }
        stage.addFile(heroFile, text);
        // The file has changed under the same name, so the data read from the previous text must
        // go before the next figure asks for it.
        the<Figures>().drop(heroFile);
        Figure& figure = addFigure();
        figure.speed = 20;
        for (const char* animation : {"idle", "attack", "turn"}) {
            figure.play(animation);
            the<Director>().frame(0.02);
        }
        figure.remove();
        ++played;
    }
    EXPECT_GT(played, 0);
}

}  // namespace
