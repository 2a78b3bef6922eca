/*
 * Opens the rules dialog by type and checks its title, text, size, closing and scrolling. The
 * tests let the stage settle before they measure, because the box takes time to open and ignores
 * taps until then.
 */
#include <gtest/gtest.h>

#include "app/Common/Dialogs/CommonRules.h"
#include "app/Language/Language.h"
#include "app/Language/LanguageTable.h"
#include "app/TestStage.h"
#include "engine/text/Label.h"

using Language::getLanTable;

namespace {
// Has to lie clear of the box, as a touch here is what closes it.
constexpr Point outside{20, 20};
}

TEST(CommonRules, TheBoxGrowsWithTheTypesTextOrElseTheCallers) {
    TestStage stage;
    // A type with a text of its own ignores the caller's, so "unused" never shows; wallUp has none
    // and takes it. An unknown type falls back to the "Script error" title.
    const struct {
        std::string type, custom, title, text;
    } cases[] = {
        {"worship", "unused", "Worship", getLanTable("CommonRulesTip2")["worship"].toText()},
        {"wallUp", "Protection: 40", "City Wall", "Protection: 40"},
        {"traceback", "a\nb\nc\nd\ne\nf\ng", "Script error", "a\nb\nc\nd\ne\nf\ng"},
        {"unknown", "", "Script error", ""},
    };
    for (const auto& [type, custom, title, text] : cases) {
        CommonRules::showDlg(type, {}, custom);
        EXPECT_EQ(stage.settle().text("rulesTitle"), title);
        EXPECT_EQ(stage.text("rulesText"), text);
        const Node& box = stage.get("rulesBox");
        EXPECT_FLOAT_EQ(box.size.height, stage.get("rulesText").size.height + 140);
        EXPECT_NEAR(stage.get("rulesText").worldBox().center().y, box.worldBox().center().y, 0.1);
        stage.tap(outside);
    }
}

TEST(CommonRules, OnlyAFingerThatComesDownOutsideTheOpenBoxClosesIt) {
    TestStage stage;
    int calls = 0;
    // Adds 1 only if the box is still shown during the call, so a count of 1 also proves that the
    // callback runs before the box goes.
    CommonRules::showDlg("worship", {stage.scene(), [&] { calls += stage.shows("rulesBox"); }});
    // The tap at 0.2 s comes too early, and the drag starts inside the box; neither may close it.
    stage.wait(0.2).tap(outside).settle().drag(designSize.center(), outside);
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(stage.press(outside).shows("rulesBox"));
    stage.release();
    EXPECT_EQ(calls, 1);
}

TEST(CommonRules, ALongTextScrollsFromItsTopToItsEnd) {
    TestStage stage;
    std::string lines;
    // The doubled backslash puts \n into the JSON source, which its parser turns into a line
    // break.
    for (int line = 0; line < 60; ++line) lines += "A rule.\\n";
    stage.addFile("texts/en/rules.json", R"({"CommonRulesTip2": {"pvp": ")" + lines + R"(The end."}})");
    // Added after the file, so that the new table can pick up the long text.
    the<Session>().add<LanguageTable>(the<Files>());

    CommonRules::showDlgScroll("pvp");
    const Rect area = stage.settle().get("rulesList").worldBox();
    EXPECT_NEAR(stage.get("rulesText").worldBox().top(), area.top() - 5, 0.1);
    // Each pull moves the finger up by 620, and the wait lets the list come to rest. Further pulls
    // must not take the text beyond its end.
    for (int pull = 0; pull < 3; ++pull) stage.drag({667, 120}, {667, 740}).wait(2);
    EXPECT_NEAR(stage.get("rulesText").worldBox().bottom(), area.bottom() + 5, 0.5);
}
