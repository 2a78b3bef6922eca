/*
 * Types, taps and presses keys on a simulated stage and checks a text field's content, its caret
 * and the order of its callbacks. The fixture's callbacks append words to one string, so a test
 * compares the whole sequence at once, doubled or missing calls included. Keys reach a field only
 * while it is edited, and the window takes text just as long.
 */
#include <gtest/gtest.h>

#include "engine/device/Window.h"
#include "engine/widgets/TextField.h"
#include "stage/Stage.h"

namespace {

struct TextFieldTest : testing::Test {
    std::string events;  // outlives the stage, whose end ends the editing
    Stage stage;
    // Its initialiser calls add, which uses the stage, so it has to be declared after it.
    TextField& field = add({300, 300});

    TextField& add(Point pos) {
        auto& added = stage.add<TextField>(Size{200, 40});
        added.pos = pos;
        added.onBegan = [this] { events += "began "; };
        added.onChanged = [this] { events += "changed "; };
        added.onEnded = [this] { events += "ended "; };
        added.onReturn = [this] { events += "return "; };
        return added;
    }
    Label& shown() {
        for (Node* child : field.children())
            if (auto* label = dynamic_cast<Label*>(child); label && label->visible && !label->text().empty())
                return *label;
        throw std::runtime_error("the field shows nothing");
    }
};

TEST_F(TextFieldTest, TakesKeysOnlyWhileItIsEdited) {
    stage.type("before").tap(field);
    EXPECT_TRUE(the<Window>().takesText());
    // Three letters typed together count as one change, a second tap doesn't begin again, and
    // enter ends the editing before it reports the return.
    stage.type("Liu").tap(field).key(Key::enter).type("after").key(Key::backspace);
    EXPECT_EQ(field.text(), "Liu");
    EXPECT_EQ(events, "began changed ended return ");
    EXPECT_FALSE(the<Window>().takesText());
}

TEST_F(TextFieldTest, EditsWholeCharactersAtTheCaret) {
    // 关 takes three bytes in UTF-8, and one backspace removes them all. The line break typed after
    // 羽 is dropped and the editing goes on.
    stage.tap(field).type("a关b").key(Key::right).key(Key::left).key(Key::backspace).type("羽\n");
    EXPECT_EQ(field.text(), "a羽b");
    stage.key(Key::home).key(Key::left).key(Key::backspace).key(Key::del).key(Key::end).key(Key::del).type("!");
    EXPECT_EQ(field.text(), "羽b!");
    stage.tap(shown().toWorld(shown().placeOf(1)) + Point{2, 0}).type("-");
    EXPECT_EQ(field.text(), "羽-b!");
}

TEST_F(TextFieldTest, EndsItsEditingOnce) {
    // Removal comes last: hiding is undone at the start of the next round, but a removed field
    // can't be tapped again.
    const std::function<void()> ends[] = {
        [&] {
            stage.tap(Point{900, 100});
        },
        [&] { the<Input>().backKey(); },
        [&] { field.visible = false; },
        [&] { field.remove(); },
    };
    for (const auto& end : ends) {
        events.clear();
        field.visible = true;
        stage.tap(field);
        end();
        stage.frame().type("x");
        EXPECT_EQ(events, "began ended ");
        EXPECT_FALSE(the<Window>().takesText());
    }
}

TEST_F(TextFieldTest, HandsTheKeyboardToAnotherField) {
    TextField& other = add({300, 200});
    field.beginEditing();
    other.beginEditing();
    stage.type("x");
    EXPECT_EQ(field.text() + "|" + other.text(), "|x");
    // The first field's ending must not switch off the text input that the second has just
    // claimed.
    EXPECT_TRUE(the<Window>().takesText());
}

TEST_F(TextFieldTest, KeepsToItsLimitAndItsMask) {
    field.setPlaceholder("Password");
    field.setMasked(true);
    field.setMaxLength(3);
    EXPECT_EQ(shown().text(), "Password");
    // The limit counts characters, not bytes: after 关 there is room for 羽 and a. The d changes
    // nothing and so isn't reported.
    stage.tap(field).type("关").type("羽abc").type("d");
    EXPECT_EQ(field.text(), "关羽a");
    EXPECT_EQ(shown().text(), "•••");
    EXPECT_EQ(events, "began changed changed ");
    field.setMaxLength(1);
    EXPECT_EQ(field.text(), "关");
}

TEST_F(TextFieldTest, TakesOnlyTheLettersThatItsRuleLeavesStanding) {
    field.setRule([](std::string_view text) {
        std::string kept(text);
        std::erase(kept, ' ');
        return kept.substr(0, 4);
    });
    // An x would make WeixS, which the rule cuts to Weix, so the x is refused rather than push out
    // the S. After the backspace, WeS has room for the o alone.
    stage.tap(field).type("Wei Shu").key(Key::left).type("x").key(Key::backspace).type(" o!");
    EXPECT_EQ(field.text(), "WeoS");
    EXPECT_EQ(events, "began changed changed changed ");
    field.setText(" a b c d e");
    EXPECT_EQ(field.text(), "abcd");
}

TEST_F(TextFieldTest, AHandlerMayMendTheText) {
    int changes = 0;
    field.onChanged = [&] {
        ++changes;
        std::string digits = field.text();
        std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        field.setText(digits);
    };
    // setText from within the handler neither calls it again nor moves the caret to an end: 2 and
    // 3 still land between 1 and 4.
    stage.tap(field).type("1x4").key(Key::left).type("2").type("3");
    EXPECT_EQ(field.text(), "1234");
    EXPECT_EQ(changes, 3);
}

TEST_F(TextFieldTest, ScrollsWithTheCaret) {
    stage.tap(field).type("A text that is much wider than its field");
    EXPECT_NEAR(shown().worldBox().right(), field.worldBox().right(), 5);
    stage.key(Key::home);
    EXPECT_NEAR(shown().worldBox().left(), field.worldBox().left(), 5);
    stage.key(Key::end).key(Key::enter);
    EXPECT_NEAR(shown().worldBox().left(), field.worldBox().left(), 5);
}

}  // namespace
