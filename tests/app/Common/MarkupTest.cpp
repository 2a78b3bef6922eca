/*
 * Checks the markup parser on its own and then the rich label built on it. The parser tests
 * flatten a whole parse into one string, so a single table row compares elements, attributes and
 * text at once. The label tests set markup on a real stage and look at the outcome: the painted
 * pixel, the line count, the nodes drawn or the size. The last test feeds thousands of damaged
 * texts to one label to see that its layout stays bounded.
 */
#include <gmock/gmock.h>

#include "app/Common/Labels/Markup.h"
#include "app/Common/Labels/RichLabel.h"
#include "app/TestStage.h"
#include "stage/Mutations.h"

namespace {

// Each element as name{attributes}text.
std::string described(std::string_view markup) {
    std::string all;
    for (const Markup::Element& element : Markup::parse(markup)) {
        all += element.name + "{";
        // Dumping the value keeps its type visible: a string comes out in quotes and a number
        // bare, so a='012' reads "012" while b=012 reads 12.
        for (const auto& [name, value] : element.attributes) all += name + "=" + value.dump() + ";";
        all += "}" + element.text + "|";
    }
    return all;
}

// The colour that most of what a full block of that markup paints has.
Color paintedBy(TestStage& stage, std::string_view attributes) {
    // The cases of a test share one stage, so the label of the case before has to go first.
    stage.scene().content().removeChildren();
    auto& label = stage.add<RichLabel>(RichLabel::Params{});
    label.setString("<div fontsize=200 " + std::string(attributes) + ">\u2588</div>");
    label.anchor = {0.5, 0.5};
    label.pos = designSize.center();
    const Image picture = stage.shot();
    // The label is anchored by its middle at the centre of the design area, so the middle pixel
    // falls inside the block and not on its edge.
    return picture.at(picture.width / 2, picture.height / 2);
}

}  // namespace

TEST(Markup, ReadsTagsAttributesAndTheTextBetween) {
    // Text after a nested div continues with the outer attributes, as z does with a=1, while text
    // between two outer divs is dropped. A closing tag without an opening one ends the parse, so c
    // is missing in the last row.
    const std::pair<std::string_view, std::string_view> cases[]{
        {"", ""},
        {"plain\ntext", "div{}plain\ntext|"},
        {"a<DIV Size=3 on=TRUE>b</div>c", "div{}a|div{on=true;size=3;}b|div{}c|"},
        {"<div a=1>x<div>y</div>z</div>", "div{a=1;}x|div{}y|div{a=1;}z|"},
        {"<div>x</div>lost<div>y</div>", "div{}x|div{}y|"},
        {"<img src=a/b.png/>", R"(img{src="a/b.png";}|)"},
        {"<div a='012' b=012 c=0x10 d=\"two words\">x</div>", R"(div{a="012";b=12;c=16;d="\"two";}x|)"},
        {"<img src=a.png></img>.", "div{}.|"},
        {"1 < 2 <div a=1>x</div>", "div{}1 < 2 |div{a=1;}x|"},
        {"a</b>c", "div{}a|"},
    };
    for (const auto& [markup, elements] : cases) EXPECT_EQ(described(markup), elements) << markup;
}

TEST(RichLabel, ReadsColoursFromTheirLastSixCharacters) {
    TestStage stage;
    // Unquoted digits become a number before the colour is read. 0xff0000 turns into 16711680,
    // whose last six characters are 711680, and 008000 turns into 8000, which is too short and
    // leaves the text white.
    const std::pair<std::string_view, Color> cases[]{
        {"fontcolor=#008000", Color::hex(0x008000)}, {"fontcolor='008000'", Color::hex(0x008000)},
        {"fontcolor=008000", Color::white},          {"fontcolor=0xff0000", Color::hex(0x711680)},
        {"fontcolor=#00zz00", Color::white},
    };
    for (const auto& [attributes, color] : cases) EXPECT_EQ(paintedBy(stage, attributes), color) << attributes;
}

TEST(RichLabel, BreaksInsideWordsAndShowsOnlyPicturesOfTheResources) {
    TestStage stage;
    auto& label = stage.add<RichLabel>(RichLabel::Params{.maxWidth = 200});
    label.setString("a wwwwwwwwww");
    EXPECT_EQ(label.lineCount(), 2);

    // This picture exists on disk, yet it must not show: a source counts when it is named by its
    // path within the resources, not by a full path or one that climbs out with "..".
    const std::string absolute = the<Files>().find("IMGUI/Common/gold.png")->string();
    for (const std::string& source : {absolute, std::string("../res/IMGUI/Common/gold.png"), std::string("none.png")}) {
        label.setString("<img src=" + source + "/>");
        EXPECT_TRUE(label.drawOrder().empty()) << source;
    }
    label.setString("<img src=IMGUI/Common/gold.png scale=2/>");
    ASSERT_EQ(label.drawOrder().size(), 1);
    // The scale enlarges the label's line but not the size that the drawn node itself reports,
    // hence the factor 2.
    EXPECT_EQ(label.size.height, 2 * label.drawOrder()[0]->size.height);
}

TEST(RichLabel, TakesThousandsOfDamagedNotices) {
    TestStage stage;
    auto& label = stage.add<RichLabel>(RichLabel::Params{.maxWidth = 720});
    const std::string_view notice =
        "<div fontsize=40 fontname=Arial outline=2,#102030 shadow=2,-2,1,#000000 "
        "glow=#ffcc00>桃园\n<div>Oath</div></div>"
        "<img src=IMGUI/Common/gold.png scale=1.5 rotate=90 visible=true/><div fontcolor='00ff00'>end</div>";
    int count = 0;
    for (const std::string& damaged : mutationsOf(notice, 4000)) {
        label.setString(damaged);
        ASSERT_TRUE(std::isfinite(label.size.width) && label.size.height < 20'000) << damaged;
        // Every damaged text is parsed and laid out, but a picture is taken just once in 400,
        // which keeps the test quick.
        if (++count % 400 == 0) stage.frame().shot();
    }
}
