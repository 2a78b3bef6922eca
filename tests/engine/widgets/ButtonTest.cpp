/*
 * Checks which events a button reports for a finger's path, and which picture it shows in each
 * state. The fixture registers three pictures of one colour each, so a single pixel tells the
 * state, and the handlers append words to a string that gives the order of events.
 */
#include <gtest/gtest.h>

#include "engine/draw/Pictures.h"
#include "engine/widgets/Button.h"
#include "stage/Stage.h"

namespace {

constexpr Color up = Color::hex(0xff0000), down = Color::hex(0x00ff00), off = Color::hex(0x0000ff);
// The button is 100 wide and spans x 150 to 250, so the edge point is just 2 inside it.
constexpr Point middle{200, 100}, edge{248, 100}, outside{400, 100};

// Shrinks under the finger, as the game's buttons do.
struct Springy final : Button {
    using Button::Button;
    // Pressed, the button spans only x 155 to 245. A finger at 248 is then off the shrunken shape,
    // though it never left the button as it was.
    void pressChanged() override { setScale(pressed() ? 0.9f : 1); }
};

struct ButtonTest : testing::Test {
    Stage stage;
    Button* button = nullptr;
    std::string events;

    ButtonTest() {
        the<Pictures>().add("up", Image(100, 40, up));
        the<Pictures>().add("down", Image(100, 40, down));
        the<Pictures>().add("off", Image(100, 40, off));
        // The pictures have to be registered first, since the button is given their names.
        button = &stage.add<Springy>(Button::Faces{"up", "down", "off"});
        button->pos = middle;
        button->onPress = [this] { events += "press "; };
        button->onRelease = [this] { events += "release "; };
        button->onClick = [this] { events += "click "; };
    }
};

TEST_F(ButtonTest, ClicksWhenTheFingerLiftsOnIt) {
    // Sliding off counts as a release without a click, and coming back presses anew. A touch that
    // starts elsewhere never presses, and the last path must click although the button shrinks
    // away from it.
    const std::pair<std::vector<Point>, const char*> cases[] = {
        {{middle}, "press release click "},
        {{middle, outside}, "press release "},
        {{middle, outside, middle}, "press release press release click "},
        {{outside, middle}, ""},
        {{edge, edge + Point{1, 0}}, "press release click "},
    };
    for (const auto& [path, expected] : cases) {
        events.clear();
        stage.press(path[0]);
        for (const Point point : std::span(path).subspan(1)) stage.moveTo(point);
        stage.release();
        EXPECT_EQ(events, expected);
    }
}

TEST_F(ButtonTest, NeverClicksAfterAnInterruption) {
    // The third entry interrupts nothing by itself: it makes the release remove the button, and
    // the click due right after must then be dropped. It has to come last, because the button is
    // gone afterwards.
    const std::function<void()> interruptions[] = {
        [] { the<Input>().fingerCancelled(); },
        [&] { button->setEnabled(false), button->setEnabled(true); },
        [&] { button->onRelease = [&] { events += "release ", button->remove(); }; },
    };
    for (const auto& interrupt : interruptions) {
        events.clear();
        stage.press(middle);
        interrupt();
        stage.moveTo(middle).release();
        // The finger still moves and lifts after each interruption, and neither may bring a second
        // release or a click.
        EXPECT_EQ(events, "press release ");
    }
}

TEST_F(ButtonTest, ShowsItsStateAndIsOnlyFiredFromCodeWhileDisabled) {
    EXPECT_EQ(stage.shot().colorAt(middle), up);
    EXPECT_EQ(stage.press(middle).shot().colorAt(middle), down);
    stage.release();
    events.clear();
    button->setEnabled(false);
    EXPECT_EQ(stage.tap(middle).shot().colorAt(middle), off);
    EXPECT_EQ(events, "");
    // Only the click is fired, without a press or release, and being disabled doesn't stop it.
    button->triggerTouch();
    EXPECT_EQ(events, "click ");
}

TEST_F(ButtonTest, StretchesWithItsLabelInTheMiddle) {
    button->name = "buy";
    button->setLabel("Buy");
    button->stretchTo({420, 60});
    EXPECT_EQ(stage.text("buy"), "Buy");
    EXPECT_EQ(Stage::middleOf(*button->label()), middle);
    // At a width of 420 the button spans x -10 to 410, so the point at 400 now lies on it, though
    // off it again while pressed: 420 * 0.9 reaches only to 389.
    EXPECT_EQ(stage.tap(outside).shot().colorAt(outside), up);
    EXPECT_EQ(events, "press release click ");
}

}  // namespace
