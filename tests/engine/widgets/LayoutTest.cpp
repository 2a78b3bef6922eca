/*
 * Checks that layout files turn into the right nodes, that lookups find the intended ones and that
 * faults are reported with their place. A test registers JSON text under a file name, loads it
 * into the scene and asks the resulting Layout for nodes by name or path. Files are kept once
 * read, so the fixture drops them before each load. Faults arrive as DataError, whose text is
 * compared.
 */
#include <gtest/gtest.h>

#include "engine/draw/NinePatch.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/ProgressBar.h"
#include "engine/text/DigitLabel.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/LayoutNodes.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextField.h"
#include "stage/Mutations.h"
#include "stage/Stage.h"

namespace {

// Percentages refer to the parent's size: the first child is placed at 50% of 800 = 400 and is 50%
// of 600 = 300 high.
constexpr std::string_view shop = R"(// Every kind of node.
{"node": "Shop", "size": [800, 600], "children": [
    {"ninePatch": "bg", "picture": "frame.png", "pos": ["50%", 300], "size": [400, "50%"], "insets": [1, 2, 3, 4], "children": [
        {"label": "title", "text": "@Title", "pos": ["25%", 9], "fontSize": 30, "color": "#102030", "outline": "#ff0000"},
        {"label": "tip", "text": "@@one two", "box": [60, 0], "align": "right"},
    ]},
    {"sprite": "star1", "picture": "star.png", "anchor": [0, 1], "scale": 2, "scaleX": -2, "z": -5, "opacity": 99},
    {"sprite": "star2", "picture": "star.png", "visible": false},
    {"bar": "exp", "picture": "missing.png", "percent": 40, "from": "top"},
    {"digits": "power", "picture": "star.png", "glyph": [3, 20], "text": "120"},
    {"panel": "cover", "pos": [10, 20], "size": [50, 60], "color": "#00000080", "clips": true, "touch": true},
    {"field": "nick", "size": [200, 40], "text": "Zhao Yun", "maxLength": 4},
    {"list": "rows", "size": [100, 100], "contentSize": [100, 300], "children": [{"node": "title", "pos": [0, "100%"]}]},
]})";

struct LayoutTest : testing::Test {
    Stage stage;

    Layout load(std::string_view text) {
        stage.addFile("CSB/A/X.json", text);
        // Without this a second load in the same test would get the text that was read first.
        the<Layouts>().dropAll();
        return Layout::load(stage.scene().content(), "CSB/A/X.csb");
    }
    static std::string errorOf(const std::function<void()>& attempt) {
        try {
            // Only a DataError becomes text; another exception passes through and fails the test.
            attempt();
            return "no error";
        } catch (const DataError& error) {
            return error.what();
        }
    }
};

TEST_F(LayoutTest, BuildsEveryKind) {
    the<Pictures>().add("star.png", Image(30, 20));
    the<Layouts>().translate = [](std::string_view key) { return "<" + std::string(key) + ">"; };
    const Layout ui = load(shop);

    // Centred on (400, 300) with a size of 400 by 300, so its corner is at (200, 150).
    EXPECT_EQ(ui.get<NinePatch>("bg").box(), Rect({200, 150}, {400, 300}));
    EXPECT_EQ(ui.get<NinePatch>("bg").insets->right, 3);
    const Label& title = ui.get<Label>("title");
    // 25% of the parent's width of 400.
    EXPECT_EQ(title.pos, Point(100, 9));
    // The file gives the outline just a colour; its width of 2 is a default.
    EXPECT_EQ(title.style(), (TextStyle{.size = 30, .color = Color::hex(0x102030), .outline = {{255, 0, 0}, 2}}));
    // One @ asks for a translation, while a doubled one stands for a plain @ and leaves the text
    // as it is.
    EXPECT_EQ(stage.text("bg"), "<Title>");
    EXPECT_EQ(stage.text("tip"), "@one two");
    EXPECT_EQ(ui.get<Label>("tip").lineCount(), 2u);
    // The picture of 30 by 20 is doubled. scaleX overrides scale and mirrors it, so it reaches
    // left from 0 to -60, and the anchor at the top makes it hang from 0 to -40.
    EXPECT_EQ(ui.get("star1").box(), Rect({-60, -40}, {60, 40}));
    // Its z of -5 puts the star before its siblings.
    EXPECT_EQ(ui.root().children().front()->opacity, 99);
    EXPECT_FALSE(stage.shows("star2"));
    EXPECT_EQ(ui.get<ProgressBar>("exp").percent(), 40);
    EXPECT_EQ(ui.get<ProgressBar>("exp").from, Side::top);
    // Three characters, each 3 wide.
    EXPECT_EQ(ui.get<DigitLabel>("power").size, Size(9, 20));
    EXPECT_EQ(ui.get("cover").box(), Rect({10, 20}, {50, 60}));
    EXPECT_TRUE(ui.get("cover").clips && ui.get("cover").touch == TouchMode::swallows);
    EXPECT_EQ(stage.text("nick"), "Zhao");
    // The content is 300 high in a view of 100, which leaves 200 to scroll.
    EXPECT_EQ(ui.get<ScrollView>("rows").maxOffset(), Point(0, 200));
    EXPECT_EQ(ui.get("rows/title").toWorld({}), Point(0, 100));
    // Sorted and without repeats, and a picture that doesn't exist is listed too.
    EXPECT_EQ(*the<Layouts>().picturesOf("CSB/A/X"),
              (std::vector<std::string>{"frame.png", "missing.png", "star.png"}));
}

TEST_F(LayoutTest, LooksAmongChildrenFirstThenSubtreeBySubtree) {
    const Layout ui = load(R"({"node": "", "children": [
        {"node": "a", "children": [{"node": "x", "tag": 1}, {"node": "", "children": [{"node": "y", "tag": 2}]}]},
        {"node": "b", "children": [{"node": "y", "tag": 3}]},
        {"node": "x", "tag": 4}]})");
    // "x" is found among the direct children before the one inside "a". "y" isn't a direct child,
    // so the subtree of "a" wins over "b", even though its "y" lies one level deeper.
    for (const auto& [path, tag] : {std::pair{"x", 4}, {"y", 2}, {"a/x", 1}, {"b/y", 3}})
        EXPECT_EQ(ui.get(path).tag, tag) << path;
    EXPECT_EQ(ui.part("b").get("y").tag, 3);
    // A path doesn't fall back to an "x" outside "b".
    EXPECT_EQ(ui.find("b/x"), nullptr);
}

TEST_F(LayoutTest, ItsOwnNodesComeBeforeThoseAddedLater) {
    const Layout ui = load(R"({"node": "", "children": [
        {"node": "icon"}, {"node": "", "children": [{"label": "name"}]}]})");
    // By subtree order alone this node would be found first, as "icon" comes before the part that
    // holds the label. The kind asked for tells the two apart.
    ui.get("icon").add<Node>().name = "name";
    ui.get("icon").add<Node>().name = "added";
    EXPECT_TRUE(ui.find<Label>("name") && ui.find("added"));
}

TEST_F(LayoutTest, LaysItsMembersOverStylesAndParts) {
    the<Layouts>().font = "house";
    the<Layouts>().stylesFile = "CSB/Styles";
    stage.addFile("CSB/Styles.json", R"({"big": {"fontSize": 40, "color": "#ff0000"}, "calm": {"color": "#00ff00"}})");
    stage.addFile("CSB/Frame.json", R"({"panel": "frame", "size": [100, 100], "tag": 7, "children": [
        {"label": "title", "style": "big", "text": "none", "pos": ["50%+5", "100%-10"]}]})");
    const Layout ui = load(R"({"part": "box", "layout": "CSB/Frame.csb", "size": [300, 200],
        "set": {"title": {"text": "Shop", "style": "calm"}}, "children": [
            {"label": "tip", "style": ["big", "calm"], "fontSize": 20},
            {"part": "inner", "layout": "CSB/Frame.csb"}]})");

    EXPECT_EQ(ui.get("box").tag, 7);
    // The part's own size of 100 is replaced before percentages are worked out: 50% of 300 + 5 =
    // 155 and 200 - 10 = 190.
    EXPECT_EQ(ui.get("title").pos, Point(155, 190));
    // "big" from the part gives the size 40, and "calm" from "set" replaces only its colour.
    EXPECT_EQ(ui.get<Label>("title").style(), (TextStyle{"house", 40, {0, 255, 0}}));
    // Later styles win over earlier ones, and the node's own members over both.
    EXPECT_EQ(ui.get<Label>("tip").style(), (TextStyle{"house", 20, {0, 255, 0}}));
    EXPECT_EQ(stage.text("box"), "Shop");
    // The changes under "set" belong to one use of the part and must not reach another.
    EXPECT_EQ(stage.text("inner"), "none");

    EXPECT_EQ(errorOf([&] { load(R"({"part": "", "layout": "CSB/Frame", "set": {"titel": {}}})"); }),
              "CSB/A/X.json /set/titel: the part has no such node");
    // The file names itself as its part, which has to end in an error instead of endless nesting.
    EXPECT_TRUE(errorOf([&] { load(R"({"part": "", "layout": "CSB/A/X"})"); }).ends_with("takes itself in"));
}

TEST_F(LayoutTest, SaysWhichNodeItLacks) {
    const Layout ui = load(shop);
    // The family is the name followed by 1, 2 and so on, in that order.
    EXPECT_EQ(ui.family<Sprite>("star", 2), (std::vector{&ui.get<Sprite>("star1"), &ui.get<Sprite>("star2")}));
    EXPECT_EQ(errorOf([&] { ui.family("star", 3); }), R"(CSB/A/X.json: there is no node "star3")");
    EXPECT_EQ(errorOf([&] { ui.get<Label>("bg"); }), R"(CSB/A/X.json: the node "bg" is of another kind)");
    EXPECT_NE(the<Layouts>().build("CSB/Gone").error().find("CSB/Gone.json"), std::string::npos);
    ui.root().remove();
    stage.frame();
    // The Layout outlives its nodes and must notice that they are gone.
    EXPECT_EQ(ui.find("bg"), nullptr);
}

TEST_F(LayoutTest, NamesFileNodeAndMemberOfAFault) {
    // An expected text starts after the node's own path: first the member at fault, if there is
    // one, then the problem, then the node's kind and name.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"label": "a", "fontsize": 9})", R"(: unknown member "fontsize" (label "a"))"},
        {R"({"sprite": "a", "text": "x"})", R"(: unknown member "text" (sprite "a"))"},
        {R"({"node": "a", "pos": [1, "x%"]})", R"(/pos/1: "x%" is not a number (node "a"))"},
        {R"({"node": "a", "pos": [1, null]})", R"(/pos: [1,null] is not a list of 2 numbers (node "a"))"},
        {R"({"node": "a", "opacity": 256})", R"(/opacity: 256 is not between 0 and 255 (node "a"))"},
        {R"({"label": "a", "color": "red"})", R"(/color: "red" is not a colour like "#rrggbb" (label "a"))"},
        {R"({"label": "a", "align": "up"})", R"(/align: "up" is none of ["left","center","right"] (label "a"))"},
        {R"({"panel": "a"})", R"(: "size" is missing (panel "a"))"},
        {R"({"node": "a", "children": [7]})", R"(/children: is not a list of nodes (node "a"))"},
        {R"({"button": "a"})",
         ": names none of the kinds node sprite ninePatch bar label digits panel field list part"},
        {R"({"label": "a", "style": "loud"})", R"(/style: "loud" is not a style (label "a"))"},
    };
    for (const auto& [node, error] : cases)
        EXPECT_EQ(errorOf([&] { load(R"({"node": "", "children": [)" + node + "]}"); }),
                  "CSB/A/X.json /children/0" + error);
    // A file with a fault must not leave half a tree in the scene.
    EXPECT_TRUE(stage.scene().content().children().empty());
}

TEST_F(LayoutTest, ReadsAFileOnce) {
    load(shop);
    stage.addFile("CSB/A/X.json", "broken");
    // The broken text goes unnoticed because the file was already read, also when it is asked for
    // without its ending.
    EXPECT_TRUE(the<Layouts>().build("CSB/A/X"));
}

TEST_F(LayoutTest, DamagedFilesBuildOrNameThemselves) {
    int built = 0;
    for (const std::string& text : mutationsOf(shop, 2000)) {
        // Skips the store of files and builds straight from the damaged text. Reading may throw as
        // well, and that error has to name the file too.
        const std::string error = errorOf([&] { buildLayoutNodes(*Json::read(text, "CSB/A/X.json"), {}); });
        built += error == "no error";
        EXPECT_TRUE(error == "no error" || error.starts_with("CSB/A/X.json")) << error;
        stage.frame();
    }
    // Some damaged texts must still build; if nearly all failed in reading, the builder would
    // hardly be tested.
    EXPECT_GT(built, 20);
}

}  // namespace
