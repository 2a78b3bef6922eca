/*
 * Puts the kinds of TapControl on a layer that counts the touches reaching it, and checks when
 * they click, what they let through and how they look. Events are collected as words in one string
 * that take() hands out and empties, so each expectation covers what happened since the last one.
 * Looks are checked by the colour of single pixels, which works because the pictures are plain
 * areas of one colour.
 */
#include <gtest/gtest.h>

#include "app/Common/Buttons/ArmatureBtn.h"
#include "app/Common/Buttons/BtnListNode.h"
#include "app/Common/Buttons/QVButtonEx.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/TestStage.h"
#include "engine/draw/Pictures.h"

namespace {

constexpr Color red = Color::hex(0xff0000), green = Color::hex(0x00ff00), blue = Color::hex(0x0000ff);
constexpr Point middle{400, 300};

// Counts the touches that get through to it.
struct Ground final : Layer {
    int touches = 0;

    Ground() { touch = TouchMode::swallows; }
    // The count is above zero once raised, so this is true for each touch.
    bool touchBegan(const Touch&) override { return ++touches; }
};

struct ButtonsTest : testing::Test {
    TestStage stage;
    // Lives in the stage, so it must be declared after it.
    Ground& ground = stage.add<Ground>();
    std::string heard;

    ButtonsTest() {
        // Buttons name these like files. At 200 by 100 a picture reaches 100 to each side of its
        // middle and 50 up and down, which is what the offsets in the tests are measured against.
        the<Pictures>().add("red", Image(200, 100, red));
        the<Pictures>().add("green", Image(200, 100, green));
        the<Pictures>().add("blue", Image(20, 20, blue));
    }
    template <class T>
    T& put(Owned<T> control) {
        // Settles before the control is added, so none of the control's own sleep is used up here.
        stage.settle();
        control->pos = middle;
        control->onClick = note("click ");
        return ground.add(std::move(control));
    }
    template <class T, class... A>
    T& awake(A&&... args) {
        T& control = put(make<T>(std::forward<A>(args)...));
        // Longer than any of the kinds sleeps after it was added.
        stage.wait(0.2);
        return control;
    }
    std::function<void()> note(std::string event) {
        return [this, event] { heard += event; };
    }
    std::string take() { return std::exchange(heard, {}); }
    // True for exactly one click: two clicks, or a long press beside it, make it false. It also
    // empties what was heard.
    bool clicks(Point offset) { return stage.tap(middle + offset), take() == "click "; }
    Color shown(Point offset = {}) { return stage.shot().colorAt(middle + offset); }
};

// What sets one kind apart from another: how many frames it sleeps at first, how far the finger
// may stray from where it went down, and whether a touch on it is kept from the layer beneath.
struct Kind {
    const char* name;
    // A function rather than a button, as each test needs a new one that has yet to wake.
    std::function<Owned<TapControl>()> build;
    int wakeFrames;
    float travel;
    bool swallows;
};

const Kind kinds[] = {
    {"sprite", [] { return make<QVButton>("red"); }, 9, 10, true},
    {"tab",
     [] {
         return make<QVButtonEx>(QVButtonEx::Params{{"red", "blue"}, {"green", "blue"}});
     },
     9, 40, true},
    {"armature", [] { return make<ArmatureBtn>("none/none.ExportJson", "none"); }, 6, 40, false},
    {"avatar", [] { return make<ComLeaderHead>(); }, 6, 10, false},
};

TEST_F(ButtonsTest, EveryKindWakesLateAndJudgesItsOwnTravel) {
    for (const Kind& kind : kinds) {
        SCOPED_TRACE(kind.name);
        TapControl& control = put(kind.build());
        // Stopping the actions must not wake the control or leave it asleep for good.
        control.stopAllActions();
        // For 9 frames, 7 pass here and the tap still finds the button asleep. That tap uses up
        // the remaining frames, so the next one clicks.
        stage.frames(kind.wakeFrames - 2);
        EXPECT_FALSE(clicks({}));
        ground.touches = 0;
        EXPECT_TRUE(clicks({}));
        EXPECT_EQ(ground.touches, kind.swallows ? 0 : 1);

        for (const Point way : {Point{1, 0}, Point{0, -1}}) {
            stage.press(middle).moveTo(middle + way * kind.travel).release();
            EXPECT_EQ(take(), "click ");
            // One step beyond the limit spoils the click for good, even if the finger comes back:
            // with a travel of 10, moving by 10 clicks and by 11 doesn't.
            stage.press(middle).moveTo(middle + way * (kind.travel + 1)).moveTo(middle).release();
            EXPECT_EQ(take(), "");
        }
        control.remove();
    }
}

TEST_F(ButtonsTest, AButtonThatFallsAsleepUnderTheFingerIsNotClicked) {
    auto& button = awake<QVButton>("red");
    stage.press(middle);
    // Falls asleep between press and release. The release is lost and isn't made up for on waking,
    // yet the next tap counts.
    button.sleep(1);
    stage.release().wait(1.1);
    EXPECT_EQ(take(), "");
    EXPECT_TRUE(clicks({}));
}

TEST_F(ButtonsTest, ADoubleTapTurnsASwitchOnceAndALaterOneTurnsItBack) {
    awake<QVButton>("red").isSwitch = true;
    // The second tap comes too soon after the first and is dropped; the one 0.6 s after it counts
    // again.
    stage.tap(middle).wait(0.3).tap(middle);
    EXPECT_EQ(take(), "click ");
    stage.wait(0.6).tap(middle);
    EXPECT_EQ(take(), "click ");
}

TEST_F(ButtonsTest, EveryKindCanBePointedAtAndClickedFromCode) {
    for (const Kind& kind : kinds) {
        SCOPED_TRACE(kind.name);
        TapControl& control = put(kind.build());
        control.isOpenGuide = true;
        EXPECT_TRUE(control.wholeBox().contains(middle + Point{45, -45}));
        stage.wait(0.2).tap(middle);
        control.setBtnDisable(true);
        control.triggerTouch();
        // A single click for both: while isOpenGuide is set the tap gives none, and triggerTouch()
        // fires even though the button is disabled.
        EXPECT_EQ(take(), "click ");
        control.remove();
    }
}

TEST_F(ButtonsTest, EveryKindLosesItsPressedLookWithoutAClickWhenCancelled) {
    for (const Kind& kind : kinds) {
        SCOPED_TRACE(kind.name);
        TapControl& control = put(kind.build());
        // The comma lets the button wake first, so the box is measured at rest. Comparing it again
        // after the cancelled touch shows that the pressed size has been undone.
        const Rect atRest = (stage.wait(0.2), control.wholeBox());
        stage.press(middle);
        EXPECT_TRUE(control.pressed());
        the<Input>().fingerCancelled();
        stage.release();
        EXPECT_FALSE(control.pressed());
        EXPECT_EQ(control.wholeBox(), atRest);
        EXPECT_EQ(take(), "");
        control.remove();
    }
}

TEST_F(ButtonsTest, ASpriteButtonJudgesTheReleaseByItsShrunkenOrZoomedBox) {
    auto& button = awake<QVButton>("red");
    // A press shrinks the button, and the release is judged by the smaller box: 89 from the middle
    // is still inside, 95 is not. With a scale of 1 the 95 is inside too.
    EXPECT_TRUE(clicks({89, 0}));
    EXPECT_FALSE(clicks({95, 0}));
    button.setSelectSacle(1);
    EXPECT_TRUE(clicks({95, 0}));
    button.zoomRect();
    // The zoomed box reaches twice as far as the picture, to 200 and 100 from the middle.
    EXPECT_TRUE(clicks({199, 99}));
    button.zoomRectByType(QVButton::ZoomType::bar);
    // This box is off centre: it holds a point 169 to the left but not one 35 to the right.
    EXPECT_TRUE(clicks({-169, 0}));
    EXPECT_FALSE(clicks({35, 0}));
}

TEST_F(ButtonsTest, ASwitchedOffSpriteButtonIsOnlyFiredFromCode) {
    // The number says how many touches get through to the layer. A disabled button lets them pass,
    // while one with isOpenGuide keeps them although it doesn't click.
    const std::tuple<std::function<void(QVButton&)>, int> ways[] = {
        {[](QVButton& button) { button.setBtnDisable(true); }, 1},
        {[](QVButton& button) { button.setBtnEnabled(false), button.setTouchSwallowed(false); }, 1},
        {[](QVButton& button) { button.isOpenGuide = true; }, 0},
    };
    for (const auto& [switchOff, touchesBeneath] : ways) {
        auto& button = put(make<QVButton>("red"));
        switchOff(button);
        stage.wait(0.2);
        ground.touches = 0;
        EXPECT_FALSE(clicks({}));
        EXPECT_EQ(ground.touches, touchesBeneath);
        button.triggerTouch();
        EXPECT_EQ(take(), "click ");
        button.remove();
    }
}

TEST_F(ButtonsTest, ALongPressTakesTheClicksPlaceAndAlwaysEnds) {
    auto& button = awake<QVButton>("red");
    button.onLongPress = note("long ");
    button.onLongPressEnd = note("end ");
    // Released before the long press begins, which lies between 0.25 and 0.35 s. The wait
    // afterwards shows that it doesn't start late.
    stage.press(middle).wait(0.25).release().wait(0.5);
    EXPECT_EQ(take(), "click ");
    stage.press(middle).wait(1).release();
    EXPECT_EQ(take(), "long end ");
    // 11 is beyond the sprite button's travel of 10, so neither the click nor the long press is
    // left.
    stage.press(middle).moveTo(middle + Point{11, 0}).wait(1).release();
    EXPECT_EQ(take(), "");
    stage.press(middle).wait(0.35);
    // Removed under the finger: the end must still be told, or whatever the long press opened
    // would stay.
    button.remove();
    EXPECT_EQ(take(), "long end ");
}

TEST_F(ButtonsTest, AnotherPictureKeepsTheCaptionAndNothingElse) {
    auto& button = awake<QVButton>("red", "green");
    // There is no caption yet, and setTextEx() only changes one that setText() has made.
    EXPECT_EQ(button.setTextEx("Go"), nullptr);
    button.setText({.text = "Go", .labOutLine = blue, .labLinesize = 5});
    button.setTextEx("Buy");
    const Weak<Node> icon = button.btnSp().add<Node>();
    button.btnSp().anchor = {0, 0.5};
    stage.press(middle + Point{5, 0});
    EXPECT_EQ(shown({10, 40}), green);
    stage.release();
    // This keeps the node that hangs on the picture; setImg() below drops it, together with the
    // dark look and the shifted anchor.
    button.setNormalImage("red");
    EXPECT_TRUE(icon);

    button.setDark(true);
    button.setImg("green");
    EXPECT_FALSE(icon);
    // With the anchor still at the left edge the picture would begin at the middle, and this point
    // would lie outside it.
    EXPECT_EQ(shown({-90, 40}), green);
    EXPECT_EQ(button.textLb()->text(), "Buy");
    EXPECT_EQ(button.textLb()->style().outline, (Outline{blue, 4}));
}

TEST_F(ButtonsTest, ADarkButtonStillClicksAndGetsItsColoursBack) {
    auto& button = awake<QVButton>("red", QVButton::Caption{.labOutLine = blue});
    button.DarkBtn();
    EXPECT_EQ(shown(), (Color{102, 102, 102}));
    EXPECT_TRUE(clicks({}));
    button.unDarkBtn();
    EXPECT_EQ(shown(), red);
    // The outline has lost its colour along with the picture and must come back as well.
    EXPECT_EQ(button.textLb()->style().outline, (Outline{blue, 2}));
}

TEST_F(ButtonsTest, ATabKeepsItsLabelOnTopAndShowsTheStateThatItIsGiven) {
    auto& tab = awake<QVButtonEx>(QVButtonEx::Params{{"red", "blue"}, {"green", "blue"}, true});
    // Built as selected, and a selected tab doesn't click.
    EXPECT_FALSE(clicks({}));
    tab.setNormalImage("green");
    // 50 to the side lies the plate alone, as the label is 20 wide and covers only the middle.
    EXPECT_EQ(shown({50, 0}), green);
    EXPECT_EQ(shown(), blue);
    // Gives a plate and no label, so the label stays. The tab can be clicked again, and that click
    // turns it to its selected look.
    tab.upState({.plate = "red"});
    EXPECT_EQ(shown({50, 0}), red);
    EXPECT_EQ(shown(), blue);
    EXPECT_TRUE(clicks({}));
    EXPECT_EQ(shown({50, 0}), green);
}

TEST_F(ButtonsTest, ATabGroupSelectsOneTabUnlessItsOwnerRefuses) {
    // Set only after the items are built, so the callback takes it by reference and must not run
    // before then.
    BtnListNode* tabs = nullptr;
    const auto open = [&](int tag) {
        heard += std::to_string(tag);
        // Changes the selection from within the callback of another tab. Tab 4 stays selected, and
        // its own callback runs too, hence "34" at the end.
        if (tag == 3) tabs->setState(4);
    };
    BtnListNode::Items items;
    for (int tag = 1; tag <= 4; ++tag)
        items.push_back({.spOn = "green",
                         .spOff = "red",
                         .itag = tag,
                         .pt = {tag * 250, 300},
                         .autoSelect = tag != 2,
                         .fucb = open});
    tabs = &ground.add<BtnListNode>(items);
    const auto selected = [&] {
        std::string tags;
        // A tab counts as selected if it shows its green picture.
        for (const QVButton* tab : tabs->myBtnList())
            if (tab->btnSp().file() == "green") tags += std::to_string(tab->tag);
        return tags;
    };

    stage.wait(0.2).tap("tab1").settle().tap("tab1").tap("tab2");
    // The second tap on tab1 calls nothing, since it is already selected. Tab 2 is called but,
    // without autoSelect, not selected.
    EXPECT_EQ(take(), "12");
    EXPECT_EQ(selected(), "1");
    EXPECT_EQ(ground.touches, 1);
    EXPECT_EQ(stage.audio().effects.size(), 2);

    tabs->setState(2);
    EXPECT_EQ(selected(), "2");
    stage.tap("tab3");
    EXPECT_EQ(selected(), "4");
    // No tab has this tag, so none remains selected.
    tabs->setState(9);
    EXPECT_EQ(selected(), "");
    EXPECT_EQ(take(), "34");
}

TEST_F(ButtonsTest, AFlagLetsTheButtonBeneathItClick) {
    awake<QVButton>("red");
    // Lies on top of the button at the same place, but its kind doesn't swallow touches, so the
    // tap reaches both.
    ground.add<ArmatureBtn>("none/none.ExportJson", "none").pos = middle;
    stage.wait(0.2);
    EXPECT_TRUE(clicks({}));
}

}  // namespace
