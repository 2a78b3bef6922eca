/*
 * Draws one card for each exhibit into a single picture and judges the cards by their pixels. The
 * content comes first: painted pictures and small JSON files are registered under names that the
 * exhibits then ask for. Each exhibit builds its nodes around the centre of its own card, and one
 * shot is taken after they have run for a while. The same area calculation places the cards and
 * later measures them, so the two loops must go through the exhibits in the same order.
 */
#include <gtest/gtest.h>

#include "engine/draw/Clips.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/FrameAnimation.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Polygon.h"
#include "engine/draw/ProgressBar.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/RichText.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/TableView.h"
#include "engine/widgets/TextField.h"
#include "stage/Stage.h"

namespace {

constexpr Color ink = Color::hex(0x33261c), paper = Color::hex(0xf0e2c0), vermilion = Color::hex(0xc8402c),
                jade = Color::hex(0x3c8c6c), gold = Color::hex(0xe8b040);

// Colours are sampled at pixel centres, hence the added half, which keeps symmetrical shapes
// symmetrical.
Image painted(int width, int height, const std::function<Color(Point)>& colorAt) {
    Image image(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) image.at(x, y) = colorAt({x + 0.5, y + 0.5});
    return image;
}

// A rounded box with a rim.
Image plate(int width, int height, float radius, Color fill, Color rim) {
    return painted(width, height, [=](Point p) {
        // The core is the nearest point of the box shrunk by the radius on every side, so depth is
        // how far p lies inside the rounded edge. The radius may be at most half of either side,
        // or the bounds given to std::clamp would cross; the 20 high bar with radius 10 is just at
        // that limit.
        const Point core{std::clamp(p.x, radius, float(width) - radius),
                         std::clamp(p.y, radius, float(height) - radius)};
        const float depth = radius - distance(p, core);
        // Up to depth 3 the rim colour shows, from 4 on the fill, with a blend between them. Alpha
        // rises from 0 to 255 over the first unit of depth, which smooths the outline.
        return Color::mix(rim, fill, std::clamp(depth - 3, 0.f, 1.f))
            .withAlpha(uint8_t(255 * std::clamp(depth, 0.f, 1.f)));
    });
}

// Ten digits of 3 x 5 blocks, each in a box of 32 x 40.
Image digitStrip() {
    return painted(320, 40, [](Point p) {
        // The numbers are octal: after the leading 0, each digit is one row of three blocks, first
        // row first, with the highest bit at the left. 026227 gives the rows 010, 110, 010, 010
        // and 111, a one.
        constexpr int blocks[] = {075557, 026227, 071747, 071717, 055711, 074717, 074757, 071111, 075757, 075717};
        const int column = int(p.x) % 32 / 8, row = int(p.y) / 8;
        // A box has four columns of 8 pixels, and the fourth is the gap between digits. The column
        // test must come first, since in the last row the fourth column would shift by 14 - 12 - 3
        // = -1.
        const bool set = column < 3 && blocks[int(p.x) / 32] >> (14 - 3 * row - column) & 1;
        return set ? Color::mix(gold, vermilion, p.y / 40) : Color::clear;
    });
}

void addContent(Stage& stage) {
    Pictures& pictures = the<Pictures>();
    pictures.add("coin", plate(72, 72, 36, gold, vermilion));
    pictures.add("frame", plate(48, 48, 14, jade, ink));
    pictures.add("button", plate(140, 52, 14, vermilion, gold));
    pictures.add("bar", plate(150, 20, 10, jade, ink));
    pictures.add("bead", plate(30, 30, 15, gold, ink));
    pictures.add("digits", digitStrip());
    // Four squares of 12 pixels make one tile, so copies laid side by side continue the pattern.
    pictures.add("checks", painted(24, 24, [](Point p) { return (p.x < 12) == (p.y < 12) ? jade : gold; }));
    stage.addFile("sparks.json", R"({"picture": "bead", "count": 40, "life": 0.8, "angle": [0, 180], "speed": [45, 15],
        "size": 16, "endSize": 4})");
    stage.addFile("arm.json", R"({"bones": [
        {"name": "upper", "pos": [-50, -25], "rotation": -15, "picture": "bar", "size": [70, 20], "anchor": [0, 0.5]},
        {"name": "lower", "parent": "upper", "pos": [62, 0], "picture": "bar", "size": [55, 20], "anchor": [0, 0.5]},
        {"name": "hand", "parent": "lower", "pos": [52, 0], "picture": "bead"}],
        "animations": {"wave": {"length": 1, "tracks": {"lower": {"rotation": [[0, 0], [1, -50]]}}}}})");
    // The layout exhibit asks for this file under the ending .csb, so it also covers finding the
    // .json in its place.
    stage.addFile("CSB/Card.json", R"({"ninePatch": "", "picture": "frame", "size": [170, 90], "children": [
        {"sprite": "", "picture": "bead", "pos": [30, "50%"]},
        {"label": "", "text": "From a file", "pos": [105, "50%"], "fontSize": 20, "shadow": "#00000080"}]})");
}

// The clip exhibits pass 400 x 400, larger than a whole card, so checks would reach the card's
// edge if the clipping failed.
void addChecks(Node& parent, Size size) {
    Sprite& checks = parent.add<Sprite>("checks");
    checks.repeats = true;
    checks.size = size;
}

void addWrapped(Node& at, Align align) {
    Label& label = at.add<Label>("The empire, long divided, must unite. 天下大势，分久必合。", 18, ink);
    // A width of 185 leaves 14 on either side of a card 213 wide, which stays clear of the strip
    // that must remain empty.
    label.setBox({185, 0});
    label.setAlign(align);
}

void addRichText(Node& at) {
    auto& rich = at.add<RichText>(185);
    // Exhibits are built around the origin, so the text is centred on it.
    rich.anchor = {0.5, 0.5};
    rich.addText("Zhao Yun ", {.size = 24, .color = vermilion});
    rich.addText("has won ", {.size = 18, .color = ink});
    rich.addNode(make<Sprite>("bead"));
    rich.addText(" 1,200", {.size = 22, .color = gold, .outline = {ink, 2}});
    rich.addText(" at the ford of the river.", {.size = 18, .color = ink});
}

void addFields(Node& at) {
    // Three states from top to bottom: the empty field shows its placeholder, the middle one has
    // text and is being edited, and the lowest masks its text.
    for (const int y : {36, 0, -36}) {
        at.add<NinePatch>("frame", Size{180, 34}).pos.y = float(y);
        auto& field = at.add<TextField>(Size{164, 30}, TextStyle{.size = 20});
        field.pos.y = float(y);
        field.setPlaceholder("Your name");
        field.setMasked(y < 0);
        if (y <= 0) field.setText("Guan Yu 关羽");
        if (y == 0) field.beginEditing();
    }
}

void addTable(Node& at) {
    auto& table = at.add<TableView>(Size{160, 104}, 30);
    // Minus half the table's size, which centres it on the origin.
    table.pos = {-80, -52};
    table.rowCount = [] { return 1000; };
    table.onFill = [](TableCell& cell, int row) {
        cell.reuse<NinePatch>("bar", Size{160, 28}).pos = cell.size.center();
        Label& label = cell.reuse<Label>("", 18);
        label.pos = cell.size.center();
        // The text is set on every fill and not through reuse, because a label kept from another
        // row must get its new number.
        label.setText("Row " + std::to_string(row));
    };
    table.reload();
    table.scrollToRow(500);
}

void addGreyLooks(Node& at) {
    for (const Grey grey : {Grey::stone, Grey::filter}) {
        Sprite& coin = at.add<Sprite>("coin");
        // The coins are 72 wide, so centres 84 apart leave a gap of 12.
        coin.pos.x = grey == Grey::stone ? -42 : 42;
        coin.grey = grey;
    }
}

void addTurnedClip(Node& at) {
    Node& clip = at.add<Node>();
    clip.size = {120, 70};
    clip.anchor = {0.5, 0.5};
    // The turn makes this a test of a slanted clip, which an upright rectangle on the screen could
    // not reproduce.
    clip.rotation = 12;
    clip.clips = true;
    addChecks(clip, {400, 400});
}

// A plain function pointer is enough because the builders are named functions or lambdas without
// captures; anything an exhibit needs must come from the registered content.
struct Exhibit {
    const char* title;
    void (*build)(Node& at);  // around the origin of `at`
};

const Exhibit exhibits[] = {
    {"Sprite", [](Node& at) { at.add<Sprite>("coin"); }},
    {"Repeated sprite",
     [](Node& at) {
         addChecks(at, {156, 84});
     }},
    {"Nine-patch",
     [](Node& at) {
         at.add<NinePatch>("frame", Size{160, 90});
     }},
    {"Colour layer",
     [](Node& at) {
         // With its anchor ignored the layer would not be centred on the origin like the other
         // exhibits.
         at.add<ColorLayer>(vermilion.withAlpha(160), Size{140, 80}).ignoresAnchor = false;
     }},
    {"Polygon",
     [](Node& at) {
         at.add<Polygon>(std::vector<Point>{{0, 45}, {60, -40}, {0, -15}, {-60, -40}}, jade);
     }},
    {"Grey looks", addGreyLooks},
    {"Progress bar", [](Node& at) { at.add<ProgressBar>("bar").setPercent(70); }},
    {"Progress ring", [](Node& at) { at.add<ProgressRing>("coin").setPercent(70); }},
    {"Rectangle clip", addTurnedClip},
    {"Disc clip",
     [](Node& at) {
         addChecks(at.add<DiscClip>(90), {400, 400});
     }},
    {"Picture clip",
     [](Node& at) {
         addChecks(at.add<PictureClip>("button"), {400, 400});
     }},
    {"Frame animation",
     [](Node& at) {
         at.add<FrameAnimation>(std::vector<std::string>{"coin", "frame"}, 0.5);
     }},
    {"Label", [](Node& at) { at.add<Label>("AWAY, Lv.42\njiffy 三国 é", 28, ink); }},
    {"Outline",
     [](Node& at) {
         at.add<Label>("Victory\n胜利", TextStyle{.size = 36, .outline = {ink, 3}});
     }},
    {"Glow", [](Node& at) { at.add<Label>("Level up!", TextStyle{.size = 36, .glow = vermilion}); }},
    {"Shadow", [](Node& at) { at.add<Label>("Red Cliffs", TextStyle{.size = 36, .color = gold, .shadow = {ink}}); }},
    {"Wrapped", [](Node& at) { addWrapped(at, Align::left); }},
    {"Centred", [](Node& at) { addWrapped(at, Align::center); }},
    {"Digit label",
     [](Node& at) {
         at.add<DigitLabel>("digits", Size{32, 40}, '0', "20864");
     }},
    {"Rich text", addRichText},
    {"Button",
     [](Node& at) {
         at.add<Button>("button").setLabel("Confirm", {.size = 28, .outline = {ink, 2}});
     }},
    {"Text fields", addFields},
    {"Slider",
     [](Node& at) {
         at.add<Slider>(Slider::Options{"bar", "bead"}).setValue(30);
     }},
    {"Table view", addTable},
    {"Particles", [](Node& at) { at.add<Particles>("sparks.json"); }},
    {"Figure", [](Node& at) { at.add<Figure>("arm.json").play("wave"); }},
    {"Layout", [](Node& at) { Layout::load(at, "CSB/Card.csb"); }},
};

constexpr int columns = 6;
// The pitch exceeds the card by 8 both ways, which is the gap between neighbours.
constexpr Size pitch{221, 148}, card{213, 140};
constexpr float titleHeight = 24;

// Below its title, in world space.
Rect showArea(int index) {
    // Rows are counted from the top while y grows upwards. Index 7 is column 1 of row 1, so its
    // corner is at x = 8 + 221 = 229 and y = designSize.height - 1 - 296.
    const Point corner{8 + index % columns * pitch.width, designSize.height - 1 - (index / columns + 1) * pitch.height};
    // The title takes the top 24 of the card's 140, leaving 116 for the exhibit.
    return {corner, {card.width, card.height - titleHeight}};
}

// Anything that differs from the paper counts, so an exhibit drawn in exactly that colour would
// pass for empty.
int paintedPixels(const Image& shot, Rect area) {
    int count = 0;
    for (float y = area.bottom(); y < area.top(); ++y)
        for (float x = area.left(); x < area.right(); ++x) count += shot.colorAt({x, y}) != paper;
    return count;
}

TEST(Gallery, DrawsEveryKindOfNode) {
    Stage stage;
    addContent(stage);
    stage.add<ColorLayer>(ink);
    for (int index = 0; const Exhibit& exhibit : exhibits) {
        const Rect area = showArea(index++);
        stage.add<ColorLayer>(paper, area.size).pos = area.origin;
        // The title lies above the paper, on the ink background, and is therefore written in the
        // paper colour.
        stage.add<Label>(exhibit.title, 16, paper).pos = {area.center().x, area.top() + titleHeight / 2};
        Node& at = stage.add<Node>();
        at.pos = area.center();
        exhibit.build(at);
    }

    // The wait lets moving exhibits get going: it outlasts two pictures of the frame animation at
    // 0.5 each and the figure's wave of length 1.
    const Image shot = stage.wait(1.2).shot("gallery");
    for (int index = 0; const Exhibit& exhibit : exhibits) {
        const Rect area = showArea(index++);
        // The threshold is about 2 % of the 213 x 116 pixels, enough to rule out a few stray ones.
        EXPECT_GT(paintedPixels(shot, area), 500) << exhibit.title;
        // The leftmost four columns must stay bare paper, so content that is too wide or not
        // clipped is noticed here.
        EXPECT_EQ(paintedPixels(shot, {area.origin, {4, area.size.height}}), 0) << exhibit.title << " spills over";
    }
}

}  // namespace
