/*
 * Checks which nodes get a touch, in what order, and how it ends for them. Probes of 100 by 100
 * note their name with the event, and the Stage plays the finger; comparing the whole text also
 * proves who was left out. Quick taps on one spot form a series, whose later taps are meant for
 * what lay there at the first, so several tests wait a second to begin afresh.
 */
#include <gmock/gmock.h>

#include "engine/scene/Input.h"
#include "engine/scene/Probe.h"
#include "stage/Stage.h"

namespace {

constexpr Point inside{50, 50};

struct Touches : testing::Test {
    Diary diary;
    Stage stage;

    Probe& add(Node& parent, const char* name, TouchMode mode) {
        Probe& probe = parent.add<Probe>(diary, name);
        probe.size = {100, 100};
        probe.touch = mode;
        // Drops the note of the probe's entry, along with everything noted before. A probe added
        // in the middle of a touch thus removes the "began" from what a test reads later.
        diary.take();
        return probe;
    }
    Probe& add(const char* name, TouchMode mode) { return add(stage.scene().content(), name, mode); }
    std::string tapped(Point point = inside) {
        stage.tap(point);
        return diary.take();
    }
};

}  // namespace

TEST_F(Touches, GoFrontToBackUntilATakerSwallows) {
    add("bottom", TouchMode::swallows);
    Probe& list = add("list", TouchMode::swallows);
    // With z below 0 this child lies behind its own parent, so it is asked after the list.
    add(list, "under", TouchMode::swallows).z = -1;
    // Full transparency does not keep a node from being touched, unlike visible = false.
    add(list, "row", TouchMode::shares).opacity = 0;
    add("declines", TouchMode::swallows).takes = false;
    // The finger leaves all probes, yet those that took the touch still get its move and its end.
    stage.press(inside).moveTo({500, 500}).release();
    EXPECT_EQ(diary.take(), "declines:began row:began list:began row:moved list:moved row:ended list:ended");
    list.takes = false;
    EXPECT_EQ(tapped(), "declines:began row:began list:began under:began row:ended under:ended");
}

TEST_F(Touches, MissWhatIsHiddenPausedOrClippedAway) {
    Probe& panel = add("panel", TouchMode::off);
    Probe& button = add(panel, "button", TouchMode::swallows);
    // The button now spans x from 80 to 180 and sticks out of the panel: 150 hits the button
    // alone, 90 hits both. Clipping therefore takes away the first point and not the second.
    button.pos = {80, 0};
    EXPECT_EQ(tapped({150, 50}), "button:began button:ended");
    panel.clips = true;
    EXPECT_EQ(tapped({150, 50}), "");
    panel.pause();
    // Pausing the panel does not reach its child, which stays touchable until it is paused itself.
    EXPECT_EQ(tapped({90, 50}), "button:began button:ended");
    button.pause();
    EXPECT_EQ(tapped({90, 50}), "");
    button.resume();
    panel.visible = false;
    EXPECT_EQ(tapped({90, 50}), "");
}

TEST_F(Touches, StayWithTheirTakerWhenSomethingOpensAboveUnlessTheyRepeatATap) {
    add("button", TouchMode::swallows);
    stage.press(inside);
    Probe& dialog = add("dialog", TouchMode::swallows);
    stage.release();
    EXPECT_EQ(diary.take(), "button:ended");

    dialog.remove();
    // The second press on the same spot in quick succession, which makes it a repeated tap: unlike
    // the single one above, it is cancelled when the dialog appears.
    stage.press(inside);
    add("dialog", TouchMode::swallows);
    stage.release();
    EXPECT_EQ(diary.take(), "button:cancelled") << "the first tap may have asked for the dialog";
}

TEST_F(Touches, AreCancelledOnceWhenTheirHolderLosesThem) {
    Lock::Token token;
    const std::function<void(Probe&)> ways[] = {
        [](Probe& panel) { panel.remove(); },           [](Probe& panel) { panel.visible = false; },
        [](Probe& panel) { panel.vetoes = true; },      [](Probe& panel) { panel.cancelTouchesBelow(); },
        [](Probe&) { the<Input>().fingerCancelled(); }, [&](Probe&) { token = stage.scene().inputLock.hold(); },
        [](Probe&) { the<Director>().push<Scene>(); },
    };
    for (const auto& lose : ways) {
        SCOPED_TRACE(&lose - ways);
        // The lock taken by an earlier way would otherwise block the touches of the next.
        token = nullptr;
        stage.scene().content().removeChildren();
        Probe& panel = add("panel", TouchMode::off);
        add(panel, "button", TouchMode::swallows);
        stage.press(inside);
        lose(panel);
        // The frame gives the loss time to be noticed; the move and the release after it must add
        // nothing.
        stage.frame().moveTo({60, 60}).release();
        // The optional tail allows for probes that leave the scene, such as "button-".
        EXPECT_THAT(diary.take(), testing::MatchesRegex("button:began button:cancelled( [a-z]+-)*"));
    }
}

TEST_F(Touches, HandlersMayRemoveThemselvesAndOtherHolders) {
    Probe& list = add("list", TouchMode::shares);
    Probe& row = add(list, "row", TouchMode::shares);
    // The list still holds the same touch when it is removed, so it gets "cancelled" in place of
    // "ended".
    row.ended = [&] { list.remove(); };
    EXPECT_EQ(tapped(), "row:began list:began row:ended list:cancelled row- list-");

    add("bottom", TouchMode::swallows);
    Probe& popup = add("popup", TouchMode::swallows);
    // Although the popup is gone at once, it counts as the taker: "bottom" behind it gets nothing.
    popup.began = [&] { popup.remove(); };
    stage.wait(1);
    EXPECT_EQ(tapped(), "popup:began popup- popup:cancelled");
}

TEST_F(Touches, BeginOnceForANodeThatMovesItselfFurtherBack) {
    Probe& tray = add("tray", TouchMode::off);
    Probe& card = add("card", TouchMode::shares);
    // The tray lies behind the card, so the search for takers comes past the card a second time
    // and must not ask it again.
    card.began = [&] { tray.add(card.detach()); };
    EXPECT_EQ(tapped(), "card:began card- card+ card:ended");
}

TEST_F(Touches, ALockedSceneBlocksItsContentButNotItsWatchersOrWhatLiesAbove) {
    add("button", TouchMode::swallows);
    add("view", TouchMode::watches);
    // Added to the scene itself and not to its content, the dialog is beyond the reach of the
    // lock.
    add(stage.scene(), "dialog", TouchMode::shares);
    Lock::Token first = stage.scene().inputLock.hold(), second = stage.scene().inputLock.hold();
    // The lock is held as long as one token is left, so the button remains blocked.
    first = nullptr;
    EXPECT_EQ(tapped(), "dialog:began view:began dialog:ended");
    second = nullptr;
    EXPECT_EQ(tapped(), "dialog:began view:began button:began dialog:ended button:ended");
    EXPECT_EQ(the<Input>().lastTouch(), inside);
}

TEST_F(Touches, OfOneSeriesAreForWhatLayUnderTheFirst) {
    Probe& list = add("list", TouchMode::swallows);
    Probe* row = &add(list, "row", TouchMode::swallows);
    // Declining the first tap does not shut the row out: it lay under the finger then, so it may
    // take the second.
    row->takes = false;
    EXPECT_EQ(tapped(), "row:began list:began list:ended");
    row->takes = true;
    EXPECT_EQ(tapped(), "row:began row:ended");
    row->remove();
    row = &add(list, "row", TouchMode::swallows);
    EXPECT_EQ(tapped(), "row:began row:ended") << "the list was built anew";

    Probe& dialog = add("dialog", TouchMode::swallows);
    // Shares its name with the list's row but has another parent, so it does not pass for the one
    // that was there at the first tap.
    add(dialog, "row", TouchMode::swallows);
    add("view", TouchMode::watches);
    EXPECT_EQ(tapped(), "view:began") << "the dialog has come since, and covers the list";
    dialog.remove();
    list.visible = false;
    // Comes within reach now that the list is hidden, but it was not there at the first tap and
    // gets nothing.
    add("behind", TouchMode::swallows).z = -1;
    EXPECT_EQ(tapped(), "view:began");
    list.visible = true;
    EXPECT_EQ(tapped(), "view:began row:began row:ended");
}

TEST_F(Touches, BeginANewSeriesElsewhereAndAfterAPauseOrADrag) {
    // Ways to end a series. After each of them the dialog, which came after the first tap and
    // ignored the second, has to accept a tap.
    const std::function<void()> ways[] = {
        [&] { stage.wait(0.55); },
        [&] {
            // The finger ends where it began, so it is the distance covered in between that makes
            // this a drag.
            stage.press(inside).moveTo({50, 75}).moveTo(inside).release();
        },
        [&] {
            tapped({50, 75});
        },
        [&] { the<Input>().tap(inside); },
        [&] {
            // The pauses of 0.25 are each too short to end a series, but together they last a
            // second: quick tapping cannot prolong it for ever.
            for (int quick = 0; quick < 4; ++quick) tapped(), stage.wait(0.25);
        },
    };
    for (const auto& pass : ways) {
        SCOPED_TRACE(&pass - ways);
        stage.wait(1).scene().content().removeChildren();
        tapped();
        add("dialog", TouchMode::swallows);
        EXPECT_EQ(tapped(), "");
        pass();
        diary.take();
        EXPECT_EQ(tapped(), "dialog:began dialog:ended");
    }
}

TEST_F(Touches, LearnWhetherAnEarlierOneOfTheirSeriesHasActed) {
    std::string repeats;
    bool acts = false;
    add("button", TouchMode::swallows).ended = [&] {
        repeats += the<Input>().repeatsDeed() ? "yes " : "no ";
        if (acts) the<Input>().noteDeed();
        // A deed counts for later taps of the series, not for the one that did it: the second tap
        // notes "no" without "still", the third "yes still", and the fourth, after a second's
        // wait, "no" again.
        if (the<Input>().repeatsDeed()) repeats += "still ";
    };
    tapped();
    acts = true;
    tapped();
    tapped();
    EXPECT_FALSE(the<Input>().repeatsDeed()) << "no touch is being handled";
    stage.wait(1);
    tapped();
    EXPECT_EQ(repeats, "no no yes still no ");
}

TEST_F(Touches, TheBackKeyGoesFrontToBackUntilItIsTaken) {
    add("city", TouchMode::off);
    add("dialog", TouchMode::off).takesBackKey = true;
    add("toast", TouchMode::off);
    the<Input>().backKey();
    // The city is not asked, since the dialog in front of it takes the key. TouchMode::off has no
    // bearing on this.
    EXPECT_EQ(diary.take(), "toast:back dialog:back");
}

TEST_F(Touches, AccelerationReachesOnlyNodesThatRun) {
    double sum = 0;
    the<Input>().listenToAcceleration(stage.add<Node>(), [&](const Acceleration& sample) { sum += sample.x; });
    the<Input>().accelerated({.x = 1});
    // Covers the listener's scene, so the second sample does not reach it and the sum stays at 1.
    the<Director>().push<Scene>();
    stage.frame();
    the<Input>().accelerated({.x = 10});
    EXPECT_EQ(sum, 1);
}
