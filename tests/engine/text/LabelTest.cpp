/*
 * Checks how text is measured, wrapped, drawn and cached, for plain labels, digit strips and rich
 * text. Sizes are read straight from the nodes, while colours and positions are read from a
 * picture of the stage. There Ink gathers the pixels of one pure colour, so a test gives fill,
 * outline and shadow colours of their own and compares their boxes and counts. Expected sizes
 * mostly come from a second label or an earlier state rather than from fixed numbers, as they
 * depend on the font.
 */
#include <gtest/gtest.h>

#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Fonts.h"
#include "engine/text/Label.h"
#include "engine/text/RichText.h"
#include "stage/Mutations.h"
#include "stage/Stage.h"

namespace {

constexpr Color red = Color::hex(0xff0000), green = Color::hex(0x00ff00), blue = Color::hex(0x0000ff);

// The pixels of exactly one colour.
struct Ink {
    int count = 0;
    Rect box;

    Ink(const Image& image, Color color) {
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x) {
                if (image.at(x, y) != color) continue;
                ++count;
                // Image rows count from the top and points from the bottom: in a picture 667 high,
                // row 0 becomes y 666.
                box = box.united({{x, image.height - 1 - y}, {1, 1}});
            }
    }
};

// A low window keeps the pictures small. Nodes go on the scene itself, where a point is that pixel of a picture.
struct LabelTest : testing::Test {
    Stage stage{{.window = {1334, 667}}};

    Label& add(std::string_view text, const TextStyle& style) {
        Label& label = stage.scene().add<Label>(text, style);
        // The lower left corner sits at the position, so offsets inside the label can be added to
        // it directly.
        label.anchor = {};
        label.pos = {100, 50};
        return label;
    }
};

TEST_F(LabelTest, MeasuresAtOnce) {
    Label& label = add("", {.size = 20});
    EXPECT_EQ(label.size, Size());
    label.setText("Three Kingdoms");
    const Size line = label.size;
    EXPECT_NEAR(line.width, 140, 20);
    EXPECT_NEAR(line.height, 24, 2);

    // A box exactly as wide as the line must not wrap it, whatever the rounding; a height of 0
    // leaves the height free.
    label.setBox({line.width, 0});
    EXPECT_EQ(label.size, line);
    label.setBox({100, 0});
    // With a box the width is the box's, not that of the longest line.
    EXPECT_EQ(label.size, Size(100, 2 * line.height));
    label.setBox({});
    label.setFontSize(40);
    EXPECT_FLOAT_EQ(label.size.width, 2 * line.width);
}

TEST_F(LabelTest, KernsPairs) {
    const auto width = [](const char* text) { return make<Label>(text, 100)->size.width; };
    // At size 100 the pair must close up by more than 2 points, while two upright stems, in the
    // line below, stay as they are.
    EXPECT_LT(width("AV"), width("A") + width("V") - 2);
    EXPECT_NEAR(width("HH"), 2 * width("H"), 0.3);
}

TEST_F(LabelTest, AlignsInItsBox) {
    Label& label = add("H", {.size = 40, .color = red});
    label.setBox({300, 120});
    const Size glyph = label.textSize();
    // The last value is where the middle of the letter should lie in the box, with y pointing up:
    // at the top left it is half a letter in from the left and half a letter below 120.
    const std::tuple<Align, VAlign, Point> cases[] = {
        {Align::left, VAlign::top, {glyph.width / 2, 120 - glyph.height / 2}},
        {Align::center, VAlign::center, {150, 60}},
        {Align::right, VAlign::bottom, {300 - glyph.width / 2, glyph.height / 2}},
    };
    for (const auto& [align, vAlign, middle] : cases) {
        label.setAlign(align);
        label.setVAlign(vAlign);
        EXPECT_LT(distance(Ink(stage.shot(), red).box.center(), label.pos + middle), 2);
    }
}

TEST_F(LabelTest, ShrinksOnlyAsFarAsItMust) {
    Label& label = add("A name that is far too long", {.size = 30});
    label.setShrinksToFit(true);
    label.setBox({200, 0});
    EXPECT_EQ(label.lineCount(), 1u);
    // Accepts 180 to 200: the text has to fit the box but also nearly fill it.
    EXPECT_NEAR(label.textSize().width, 190, 10);
    label.setBox({200, 60});
    // With height to spare, wrapping into two lines allows larger letters than one line would.
    EXPECT_EQ(label.lineCount(), 2u);
    EXPECT_NEAR(label.textSize().height, 57, 3);
    label.setText("Shortbreadbakery");
    EXPECT_EQ(label.lineCount(), 1u) << "a word is not split while shrinking helps";
    label.setText("Short");
    // The shrinking is worked out anew for each text, so a short one returns to the full size of
    // 30.
    EXPECT_EQ(label.textSize(), make<Label>("Short", 30)->size);
}

TEST_F(LabelTest, OutlinesLieEvenlyAroundAndUnderAllFills) {
    Label& label = add("Hjmf关", {.size = 60, .color = red});
    const Ink plain(stage.shot(), red);
    label.setOutline(green, 8);
    const Image outlined = stage.shot();
    const Ink outline(outlined, green);
    // An unchanged count means that no letter's outline covers its neighbour's fill.
    EXPECT_EQ(Ink(outlined, red).count, plain.count);
    EXPECT_LE(distance(outline.box.center(), plain.box.center()), 1);
    // The outline adds 8 above and 8 below.
    EXPECT_NEAR(outline.box.size.height, plain.box.size.height + 16, 2);
}

TEST_F(LabelTest, CastsAShadowAndGlows) {
    Label& label = add("H", {.size = 60, .color = red, .shadow = {blue, {70, -9}}});
    const Image shadowed = stage.shot();
    const Rect fill = Ink(shadowed, red).box;
    // The fill is drawn over the shadow, so the shadow is moved further right than the letter is
    // wide and its left edge stays visible.
    EXPECT_EQ(Ink(shadowed, blue).box.origin, fill.origin + Point(70, -9));

    // Four points left of the letter, where only a glow can bring in green.
    const Point beside{fill.left() - 4, fill.center().y};
    EXPECT_EQ(shadowed.colorAt(beside).g, 0);
    label.setGlow(green);
    EXPECT_GT(stage.shot().colorAt(beside).g, 60);
}

TEST_F(LabelTest, TakesMissingGlyphsFromTheFallbackFont) {
    Label& label = add("一", {.size = 60, .color = red});
    // The sign is as wide as the font size, which a replacement box need not be.
    EXPECT_NEAR(label.size.width, 60, 0.5);
    const Size stroke = Ink(stage.shot(), red).box.size;
    EXPECT_GT(stroke.width, 5 * stroke.height);  // the sign for a missing glyph is an upright box
}

TEST_F(LabelTest, BatchesWithSprites) {
    const Picture dot(Image(8, 8, blue));
    for (int i = 0; i < 20; ++i) {
        stage.scene().add<Sprite>(dot).pos = {i * 50, 20};
        add("Gold " + std::to_string(i), {.outline = {green, 2}}).pos.x = float(i * 50);
    }
    // Drawn twice so that the count is taken from a picture whose glyphs were already made by the
    // first.
    stage.shot();
    stage.shot();
    // Twenty sprites and twenty outlined labels alternate, so one call is possible only if both
    // kinds share their texture and state.
    EXPECT_EQ(the<Renderer>().stats().drawCalls, 1);
}

TEST_F(LabelTest, KeepsItsGlyphsWhenTheCacheOverflows) {
    add("Stays", {.size = 40, .color = red});
    const int before = Ink(stage.shot(), red).count;
    Font& font = the<Fonts>().get("");
    size_t made = 0;
    // Ever new letters at a huge size are asked for until their pixels add up to more than the
    // budget, which forces the cache to drop something.
    for (char32_t code = 'A'; made <= Font::glyphBudget; ++code) {
        const Size size = font.glyph(code, {.size = 900}).picture.size();
        made += size_t(size.width * size.height) * sizeof(Color);
    }
    EXPECT_LE(font.glyphBytes(), Font::glyphBudget);
    // The label's own glyphs may have been among those dropped, and must come back as they were.
    EXPECT_EQ(Ink(stage.shot(), red).count, before);
}

TEST_F(LabelTest, SurvivesDamagedText) {
    Label& label = add("", {.outline = {green, 2}});
    label.setBox({90, 0});
    for (const std::string& text : mutationsOf("Guan Yu 关羽，\r\n\tthe 😀 é", 300)) {
        label.setText(text);
        // The box is 90 wide; the extra 0.1 allows for rounding.
        EXPECT_LE(label.textSize().width, 90.1f);
    }
    // The length is given because the text holds a zero byte. 0xFF is never valid in UTF-8, and
    // 0xE5 opens a three-byte character that "z" cuts short.
    label.setText(std::string_view("a\0\xFF\xE5z", 5));
    EXPECT_GT(Ink(stage.shot(), green).count, 0);
}

TEST(Fonts, DrawAtTheWindowsDensity) {
    const auto solidShare = [](float density) {
        Stage stage{{.window = {1334 * density, 667 * density}}};
        // The fractions put the text off the pixel grid.
        stage.scene().add<Label>("Hill", 24, red).pos = {100.3, 50.4};
        const Ink ink(stage.shot(), red);
        // Twice the density gives four times the pixels, so the count is brought back to the same
        // area. Sharper glyphs then show a larger share of pure red.
        return float(ink.count) / (density * density);
    };
    // Enlarged glyphs would have as many blurred pixels as before, or more.
    EXPECT_GT(solidShare(2), 1.2f * solidShare(1));
}

TEST(Fonts, OnlyAnAliasLeadsAwayFromTheStandardFont) {
    Stage stage;
    stage.addFile("broken.ttf", "no font");
    Fonts& fonts = the<Fonts>();
    fonts.alias("Title", "Cabin:bold:italic");
    fonts.alias("Broken", "broken.ttf");
    EXPECT_EQ(&fonts.get("TrebuchetMS"), &fonts.get(""));
    EXPECT_EQ(&fonts.get("broken.ttf"), &fonts.get(""));
    EXPECT_NE(fonts.get("Title").advance('a'), fonts.get("").advance('a'));
    // The alias leads to a file that is no font; text must still get a width, and the log has to
    // name the file.
    EXPECT_GT(fonts.get("Broken").advance('a'), 0);
    EXPECT_NE(stage.log().find("broken.ttf"), std::string::npos);
}

TEST_F(LabelTest, DigitsComeFromTheirStrip) {
    Image strip(30, 12);
    for (int x = 0; x < strip.width; ++x)
        for (int y = 0; y < strip.height; ++y) strip.at(x, y) = std::array{red, green, blue}[x / 10];
    the<Pictures>().add("digits.png", strip);
    auto& digits = stage.scene().add<DigitLabel>("digits.png", Size{10, 12}, '/', "1+/90");
    digits.pos = {125, 50};
    // Five cells of 10, including those whose character has no picture.
    EXPECT_EQ(digits.size, Size(50, 12));

    const Image shot = stage.shot();
    // "+" comes before "/" and "9" lies past the strip's end, so both stay blank; "1" is the third
    // picture, "/" the first and "0" the second.
    const Color none = shot.at(0, 0), expected[] = {blue, none, red, none, green};
    // The label spans x 100 to 150, so the samples fall in the middle of each cell.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(shot.colorAt({105 + 10 * i, 50}), expected[i]) << i;
}

TEST_F(LabelTest, RichTextWrapsRunsAndNodesAsOneText) {
    auto& rich = stage.scene().add<RichText>(200);
    rich.pos = {100, 180};
    rich.addText("You win ", {.size = 30, .color = red});
    Sprite& icon = rich.addNode(make<Sprite>(Picture(Image(40, 60, blue))));
    const float lead = make<Label>("You win ", 30)->size.width;
    EXPECT_EQ(icon.box().origin, Point(lead, 0));

    // The word's first letter would still fit, but a change of style is no place to break.
    rich.addText("H", {.size = 20, .color = green});
    rich.addText("undreds", {.size = 20});
    const float secondLine = make<Label>("H", 20)->size.height;
    // The picture sets the first line's height to 60, and the whole word has moved to a second
    // line.
    EXPECT_EQ(rich.size, Size(200, 60 + secondLine));
    EXPECT_EQ(icon.worldBox().top(), 180);
    EXPECT_EQ(rich.text(), "You win Hundreds");
    const Image shot = stage.shot();
    // The text hangs down from y 180, so the first line's middle is 180 - 60 / 2.
    EXPECT_NEAR(Ink(shot, red).box.center().y, 150, 2);
    // The second line starts at x 100 and has its top at 180 - 60 = 120.
    EXPECT_LT(distance(Ink(shot, green).box.center(), {107, 120 - secondLine / 2}), 2);

    const Weak<Sprite> watched = icon;
    rich.clear();
    // Clearing also takes away the nodes placed in the text.
    EXPECT_FALSE(watched);
    EXPECT_EQ(rich.size, Size(200, 0));
    EXPECT_EQ(Ink(stage.shot(), red).count, 0);
}

}  // namespace
