/*
 * Builds animated figures from rows and a rig in a temporary folder, loads the files into a stage
 * and plays them there. build() turns figures/all.json into files below res and must come before
 * show(), which puts one of those files on the stage. What a figure does is judged by its frame
 * events and by the place of its bones at that moment; wrong rows are judged by the DataError that
 * build() throws.
 */
#include <gmock/gmock.h>

#include "engine/figure/Figure.h"
#include "stage/Stage.h"
#include "tools/content/Steps.h"
#include "tools/content/Work.h"
#include "tools/content/pictures/Raster.h"

namespace {

using namespace testing;

// An arm of two bones, each 30 long, on a body that leans.
constexpr const char* rig = R"([{"rig": "arm",
    "parts": {"fist": {"template": "dot", "box": [-2, -4, 6, 4]}, "glove": {"template": "dot", "box": [0, 0, 2, 2], "if": "{gloved}"}},
    "bones": [{"name": "root"}, {"name": "body", "parent": "root"}, {"name": "upper", "parent": "body", "pos": [0, 50]},
              {"name": "lower", "parent": "upper", "pos": [0, -30]},
              {"name": "hand", "parent": "lower", "pos": [0, -30], "bend": 1, "shows": ["fist"]},
              {"name": "glove", "parent": "hand", "shows": ["glove"]}],
    "poses": {"stance": {"hand": [10, 10]}, "lean": {"body": [5, 0, 20]}, "high": {"hand": [50, 70, 90]}, "low": {"hand": [50, 30, 45]}},
    "motions": {
        "punch": {"blows": [[[3, ""], [1, "lean high", "hit"]], [[1, "low", "hit"]]], "cues": {"flash": "show"}, "end": [[1, ""]]},
        "show": [[1, "", "hit", {"hand": [-20, 90]}]],
        "wave": [[0, "", {"hand": [-6, 109]}], [1, "", {"hand": [20, 106]}]],
        "limp": [[0, ""], [1, "lame"]], "kick": [[0, ""], [1, "", {"leg": 3}]], "jerk": [[0, ""], [1, "high", "jerky"]]},
    "animations": {"attack": {"motion": "punch", "length": 1, "events": [[0.5, "HIT"]]}, "wave": {"motion": "wave", "length": 1}}}])";

class ContentFigureRows : public Test {
protected:
    ContentFigureRows() {
        folder.write("palette.json", "{}");
        folder.write("templates/figure/part.svg", "<g transform='translate(1.5 1.5)'>\n@use {drawing}\n</g>");
        folder.write("templates/dot.svg", "<circle r='{.5 + spill}'/>");
        folder.write("pictures/sets.json", R"([{"set": "bare", "gloved": 0, "spill": 0}])");
        // The rig also holds the motions limp, kick and jerk, which contain mistakes. They do no
        // harm until an animation names them, so the other tests can use the same rig.
        folder.write("figures/rigs/arm.json", rig);
    }

    void build(const std::string& rows) const {
        folder.write("figures/all.json", "[\n" + rows + "]");
        Output output({.res = folder / "res"});
        Workshop workshop{folder.path(), folder.path(), output};
        addFigures(workshop);
        output.write();
    }

    Figure& show(const std::string& file) {
        stage.addFile(file, readSource(folder / "res" / file));
        return stage.add<Figure>(file);
    }

    TempFolder folder;
    Stage stage;
};

// The skill row feeds two figures: 7_b becomes skill2 on Hero/7, which sends the events, and on
// 7skill, which holds the art. The look given to SHOT becomes an animation of its own, skill2.1,
// and the caster's event carries that name, so SHOT~BUFF turns into SHOT_skill2.1~BUFF.
TEST_F(ContentFigureRows, ASkillsRowGivesItsCasterTheEventsAndItsFigureTheArt) {
    folder.write("templates/effect/dot.svg", "<circle cx='2' cy='2' r='1'/>");
    folder.write("pictures/hues.json", R"([{"set": "hue/plain", "mote": "dot"}])");
    std::string rows = R"({"name": "Img/Fight/armature/Hero/7", "template": "striker", "with": "bare"},
        {"rig": "striker", "on": "arm", "motions": {"strike": {"blows": [[[1, "high", "hit"]]], "end": [[1, ""]]}}},
        {"shapes": {"dot": [-8, -8, 16, 16]}},
        {"look": "dart", "reach": 1, "art": {"shape": "{mote}", "life": 1, "pos": [[0, 0], ["{reach * 100}", 0]]}},
        {"skill": "7_b", "tone": "plain", "hit": [], "cast": [[0.2, "SHOT~BUFF", "", "dart"], [0.5, "ATTACK", "show"]],
         "effect": {"events": [[0.5, "ATTACK", {"look": "dart", "reach": 2, "at": -0.5, "cells": [1, 1, 0, 0]}]]}})";
    build(rows);

    std::vector<std::string> heard;
    Figure& caster = show("Img/Fight/armature/Hero/7/7.ExportJson");
    caster.onFrameEvent = [&](const std::string& text) { heard.push_back(text); };
    caster.play("skill2");
    Figure& art = show("Img/Fight/armature/Skill/7skill/7skill.ExportJson");
    float flown = 0;
    // The bone has to be read during the event, as it moves on afterwards. The art flies towards
    // negative x.
    art.onFrameEvent = [&](const std::string&) { flown = -art.bonePoint("0")->x; };
    art.play("skill2");
    stage.wait(1.2);
    EXPECT_THAT(heard, ElementsAre("SHOT_skill2.1~BUFF", "ATTACK"));
    EXPECT_TRUE(art.hasAnimation("skill2.1"));
    EXPECT_NEAR(flown, 139 + 93, 1) << "one cell ahead, and a moment short of half its way";

    // rfind hits the last reach, which the effect's event hands to the look, and not the default
    // in the look's own row.
    rows.replace(rows.rfind("reach"), 5, "raech");
    EXPECT_THAT([&] { build(rows); }, ThrowsMessage<DataError>(HasSubstr("the look dart has no parameter 'raech'")));
}

// Events take the blows in turn and start over when these run out: A gets high, B gets low, C gets
// high again. A cue such as flash plays its own motion and uses up no blow. Size scales positions
// but not angles, so high at 50 70 90 is read as 100 140 90 in f/2.
TEST_F(ContentFigureRows, EachBlowLandsExactlyOnItsEvent) {
    build(R"({"name": "f/{n}", "template": "arm", "with": "bare", "each": {"n": "1..2"}, "size": "{n}"},
             {"amends": ["f/2"], "animations": {"wave": false,
                 "attack": {"length": 3, "events": [[0.1, "flash"], [0.37, "A"], [2, "B"], [2.2, "C"]]}}})");
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"f/1/1.ExportJson", {"HIT 50 70 90", "1 s"}},
        {"f/2/2.ExportJson", {"flash -40 180 0", "A 100 140 90", "B 100 60 45", "C 100 140 90", "3 s"}},
    };
    for (const auto& [file, expected] : cases) {
        Figure& figure = show(file);
        std::vector<std::string> heard;
        figure.onFrameEvent = [&](std::string text) {
            const Bone& hand = *figure.bone("hand");
            for (const float value : {hand.pos.x, hand.pos.y, hand.rotation})
                text += " " + std::to_string(std::lround(value));
            heard.push_back(text);
        };
        figure.play("attack");
        stage.wait(3.1);
        heard.push_back(Json(figure.lengthOf("attack")).toText() + " s");
        EXPECT_EQ(heard, expected);
        EXPECT_EQ(figure.hasAnimation("wave"), figure.id() == "1");
    }
}

// Both ends of the motion lie almost straight above the shoulder at 0 50, nearly the arm's full
// length of 60 away. On the way the arm passes half a turn from its hanging rest, where an angle
// jumps from 180 to -180. The long way round would swing the hand far below 100.
TEST_F(ContentFigureRows, ALimbTakesTheShortWayRound) {
    build(R"({"name": "f", "template": "arm", "with": "bare"})");
    Figure& figure = show("f/f.ExportJson");
    figure.play("wave");
    for (int frame = 0; frame < 60; ++frame) {
        stage.frame();
        ASSERT_GT(figure.bone("hand")->pos.y, 100);
        ASSERT_NEAR(figure.bone("hand")->rotation, 0, 1);
    }
}

// The set bare has gloved 0, so a gets no glove.png, while b overrides it with 1. Size has to
// scale the pictures too, not just the bones.
TEST_F(ContentFigureRows, DrawsThePartsThatAFigureHasAtItsSize) {
    build(R"({"name": "a", "template": "arm", "with": "bare"},
             {"name": "b", "template": "arm", "with": "bare", "gloved": 1, "size": 2})");
    EXPECT_THAT(filesBelow(folder / "res", ".png"), ElementsAre("a/fist.png", "b/fist.png", "b/glove.png"));
    EXPECT_EQ(sizeOfPicture(folder / "res/b/fist.png").width, 2 * sizeOfPicture(folder / "res/a/fist.png").width);
}

TEST_F(ContentFigureRows, AWrongRowNamesItsLine) {
    const auto moving = [](const std::string& entry) {
        return R"({"name": "b", "template": "arm", "with": "bare", "animations": {"attack": )" + entry + "}}";
    };
    // The length 0.4 fails because the rig has HIT at 0.5. A spill of 3 makes the dot 7 wide, too
    // much for the fist's box of 6 by 4. For limp the message goes on with the path inside the
    // rig, counted from 0.
    const std::pair<std::string, const char*> cases[] = {
        {R"({"name": "b", "template": "leg"})", "unknown template 'leg'"},
        {R"({"template": "arm"})", "the row has no \"name\""},
        {R"({"name": "a", "template": "arm", "with": "bare"})", "is given twice, first at figures/all.json:2"},
        {R"({"name": "b", "template": "arm", "with": "bare", "glowed": 1})", "a parameter 'glowed'"},
        {R"({"name": "b", "template": "arm", "with": "bare", "size": 0})", "a size is"},
        {R"({"name": "b", "template": "arm", "with": "bare", "spill": 3})", "b/fist.png outgrows its box: left top"},
        {R"({"amends": ["b"]})", "no row gives the figure \"b\""},
        {R"({"amends": ["a"], "animations": {"attack": {"length": 0.4}}})", "after the end"},
        {moving(R"({"events": [[0.5, "B"], [0.2, "A"]]})"), "out of order"},
        {moving(R"({"events": [0.5, "A"]})"), "expected a list"},
        {moving(R"({"length": 0})"), "its length is not above 0"},
        {moving(R"({"lenght": 2})"), "unknown member \"lenght\""},
        {moving(R"({"motion": "dance"})"), "unknown motion 'dance'"},
        {moving(R"({"motion": "limp"})"), "figures/rigs/arm.json /0/motions/limp/1/1: unknown pose 'lame'"},
        {moving(R"({"motion": "kick"})"), "unknown bone 'leg'"},
        {moving(R"({"motion": "jerk"})"), "\"jerky\" is not an easing"},
        {R"({"rig": "r", "on": "leg"})", "unknown rig \"leg\""},
        {R"({"rig": "r", "on": "r"})", "without end"},
        {R"({"rig": "r", "also": ["r"]})", "rig \"r\" is given twice"},
        {R"({"rig": "r", "on": "arm", "bones": [{"name": "body", "parent": "hand"}]})", "a parent must stand before"},
    };
    const std::string before = "{\"name\": \"a\", \"template\": \"arm\", \"with\": \"bare\"},\n";
    for (const auto& [row, message] : cases)
        EXPECT_THAT([&] { build(before + row); },
                    ThrowsMessage<DataError>(AllOf(StartsWith("figures/all.json:3: "), HasSubstr(message))))
            << row;
}

}  // namespace
