/*
 * Draws pictures from rows, sets, templates and a palette in a temporary folder and checks their
 * names, bytes and error messages, and how many files a repeated run writes. build() replaces the
 * rows but keeps res and its ledger, so calling it again in a test imitates an edit between two
 * runs.
 */
#include "stage/TempFolder.h"
#include "tools/content/Work.h"
#include "tools/content/pictures/Painter.h"
#include "tools/content/pictures/Raster.h"
#include "tools/content/pictures/Sheet.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
using testing::ThrowsMessage;

// The drawing libraries keep caches until the process ends.
extern "C" int __lsan_is_turned_off() {
    // A result other than 0 makes LeakSanitizer skip its leak check at exit, for the whole
    // program.
    return 1;
}

namespace {

class ContentPictures : public testing::Test {
protected:
    ContentPictures() {
        folder.write("palette.json", R"({"jade": "#00aa00", "leaf": "{jade}"})");
        folder.write("templates/plain.svg", "@param color = leaf\n<rect width='{w}' height='{h}' fill='{color}'/>");
        folder.write("templates/framed.svg", "@use frame");
        folder.write("templates/frame.svg", "<rect width='1' height='1'/>");
        folder.write("templates/torn.svg", "<g>");
    }

    Output::Summary build(const std::string& rows) const {
        folder.write("pictures/all.json", "[ // a {comment}\n" + rows + "]");
        Output output({.res = folder / "res"});
        Painter painter(folder.path(), output, {});
        painter.addListed();
        return output.write();
    }

    // Draws the expected picture directly, without rows or templates, so that tests can compare
    // bytes and not only sizes.
    static std::string plain(const std::string& color, PixelSize size) {
        return rasterize("<rect width='100%' height='100%' fill='" + color + "'/>", size, "a.png");
    }

    TempFolder folder;
};

// What a row says itself beats its set, and a set beats the one it builds on: own.png is blue
// although hero/guan is red, and guan.png is red although tall is #000011. The star gives who the
// names that follow hero/, and the two lists of the last row combine to 2 * 2 files. Without a
// colour, leaf leads to jade and so to #00aa00.
TEST_F(ContentPictures, DrawsFamiliesFromSetsAndThePalette) {
    build(R"({"set": "tall", "size": [2, 6], "color": "#000011"},
             {"set": "hero/guan", "with": "tall", "color": "#ff0000"},
             {"set": "hero/liu", "with": "tall"},
             {"name": "{who}.png", "template": "plain", "each": {"who": "hero/*"}, "with": "hero/{who}"},
             {"name": "own.png", "template": "plain", "with": "hero/guan", "color": "#0000ff"},
             {"name": "n{n}.{as}", "template": "plain", "size": ["{n * 2}", 3],
              "each": {"n": "1..2", "as": ["png", "jpg"]}})");

    const Path res = folder / "res";
    EXPECT_THAT(filesBelow(res), ElementsAre("guan.png", "liu.png", "n1.jpg", "n1.png", "n2.jpg", "n2.png", "own.png"));
    EXPECT_EQ(readFile(res / "guan.png"), plain("#ff0000", {2, 6}));
    EXPECT_EQ(readFile(res / "liu.png"), plain("#000011", {2, 6}));
    EXPECT_EQ(readFile(res / "own.png"), plain("#0000ff", {2, 6}));
    EXPECT_EQ(readFile(res / "n2.png"), plain("#00aa00", {4, 3}));
    EXPECT_NE(readFile(res / "guan.png"), readFile(res / "liu.png"));
    EXPECT_THAT(readSource(res / "n2.jpg"), StartsWith("\xff\xd8"));
    EXPECT_EQ(sizeOfPicture(res / "n2.jpg").width, 4);
}

// A new size for b.png gives 1, and so does the edit of frame.svg, which b.png reaches only
// through framed. The new palette touches just a.png, whose colour is leaf by default.
TEST_F(ContentPictures, DrawsAgainOnlyWhatAChangeTouches) {
    const auto rows = [](const std::string& size) {
        return R"({"name": "a.png", "template": "plain", "size": [2, 2]},
                  {"name": "b.png", "template": "framed", "size": )" +
               size + "}";
    };
    EXPECT_EQ(build(rows("[2, 2]")).written, 2);
    EXPECT_EQ(build(rows("[2, 2]")).written, 0);
    EXPECT_EQ(build(rows("[3, 2]")).written, 1);
    folder.write("templates/frame.svg", "<rect width='2' height='1'/>");
    EXPECT_EQ(build(rows("[3, 2]")).written, 1);
    folder.write("palette.json", R"({"leaf": "#00bb00"})");
    EXPECT_EQ(build(rows("[3, 2]")).written, 1);
    std::filesystem::remove(folder / "templates/frame.svg");
    EXPECT_THAT([&] { build(rows("[3, 2]")); }, ThrowsMessage<DataError>(HasSubstr("unknown template 'frame'")));
}

// Which template is used is known only after expansion. 1.00001 must not be taken for 1, as it
// turns the choice from frame to plain, and a later edit of plain.svg has to reach the picture.
TEST_F(ContentPictures, FollowsATemplateThatAParameterChooses) {
    folder.write("templates/any.svg", "@param n\n@let chosen = n > 1 ? 'plain' : 'frame'\n@use {chosen}");
    const auto row = [](const std::string& n) {
        return R"({"name": "a.png", "template": "any", "size": [2, 2], "n": )" + n + "}";
    };
    build(row("1"));
    EXPECT_EQ(build(row("1.00001")).written, 1);
    folder.write("templates/plain.svg", "<rect width='2' height='2' fill='red'/>");
    build(row("1.00001"));
    EXPECT_EQ(readFile(folder / "res/a.png"), plain("red", {2, 2}));
}

TEST_F(ContentPictures, AWrongRowNamesItsLine) {
    const std::string before = R"({"name": "a{'}'}\".png", "template": "plain", "size": [1, 1]}, {"set": "s"},
        /* two {
           lines */ {"name": "a.png", "template": "plain", "size": [1, 1]},
    )";
    const std::pair<const char*, const char*> cases[] = {
        {R"({"name": "b.png", "template": "plian", "size": [1, 1]})", "unknown template 'plian'"},
        {R"({"name": "a.png", "template": "plain", "size": [1, 1]})",
         "\"a.png\" is given twice, first at pictures/all.json:4"},
        {R"({"name": "b.png", "template": "plain", "size": [1, 1], "colour": 1})", "plain has no parameter 'colour'"},
        {R"({"name": "b.png", "template": "plain", "size": [0, 1]})", "a size is"},
        {R"({"name": "b.png", "template": "plain"})", "the row has no \"size\""},
        {R"({"name": "b.png", "template": "torn", "size": [1, 1]})", "XML"},
        {R"({"name": "b.png", "with": "t"})", "unknown set 't'"},
        {R"({"name": "b.png", "each": {"x": "t*"}})", "no set's name begins with 't'"},
        {R"({"set": "t", "with": "t"}, {"with": "t"})", "sets build on each other without end"},
        {R"({"set": "s"})", "set \"s\" is given twice"},
    };
    for (const auto& [row, message] : cases)
        EXPECT_THAT([&] { build(before + row); },
                    ThrowsMessage<DataError>(StartsWith(std::string("pictures/all.json:5: ") + message)));
}

TEST_F(ContentPictures, ASheetShowsThePicturesThatFitItsPatterns) {
    const auto sheet = [&](const std::string& shown, const std::string& other) {
        build(R"({"name": "ui/a.png", "template": "plain", "size": [9, 9], "color": ")" + shown + R"("},
                 {"name": "b.png", "template": "plain", "size": [9, 9], "color": ")" +
              other + "\"}");
        return contactSheet(folder / "res", std::vector<std::string>{"ui/*"});
    };
    const std::string first = sheet("red", "red");
    EXPECT_TRUE(sheet("red", "blue") == first);
    EXPECT_FALSE(sheet("blue", "red") == first);
    EXPECT_THAT([&] { contactSheet(folder / "res", std::vector<std::string>{"none"}); },
                ThrowsMessage<DataError>(HasSubstr("no picture")));
}

}  // namespace
