/*
 * Checks how actions and timers play on nodes: on which frame a step comes, where left-over time
 * goes, how a sequence is stopped, paused or survives an exception, and which values movements and
 * curves pass through. Callbacks write words into the Diary while the Stage advances time by
 * frames. Taking the diary also empties it, so an expectation covers just what happened since the
 * one before.
 */
#include <gmock/gmock.h>

#include "engine/scene/Action.h"
#include "engine/scene/Probe.h"
#include "stage/Stage.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

// Outside the unnamed namespace, so that a trace can name it.
[[gnu::noinline]] void failingCallback() {
    (void)std::vector<int>().at(1);
}

namespace {

struct Actions : testing::Test {
    Diary diary;
    Stage stage;
    Node& node = stage.add<Node>();

    // Keeps the pointer and not a copy of the text, so event has to outlive the closure, as a
    // string literal does.
    std::function<void()> note(const char* event) {
        return [this, event] { diary.note(event); };
    }
};

}  // namespace

TEST_F(Actions, TheFirstStepComesOnTheNextFrame) {
    node.after(0, [&] {
        diary.note("outer");
        // Started during a frame, the inner timer waits for the next one, although its delay is 0.
        node.after(0, note("inner"));
    });
    EXPECT_EQ(diary.take(), "");
    stage.frame(0.2);
    EXPECT_EQ(diary.take(), "outer");
    stage.frame();
    EXPECT_EQ(diary.take(), "inner");
}

TEST_F(Actions, TimersFireOnTheirVeryFrameAndCarryTheirRemainder) {
    int fast = 0, slow = 0;
    // Hiding a node does not stop its timers.
    node.visible = false;
    node.after(0.5, note("due"));
    node.every(0.004, [&] { ++fast; });
    node.every(0.07, [&] { ++slow; });
    // Thirty frames make half a second, so the timer is not due after 29 and fires on the next.
    stage.frames(29);
    EXPECT_EQ(diary.take(), "");
    stage.frame();
    EXPECT_EQ(diary.take(), "due");
    stage.wait(6.5);
    // Seven seconds have passed in all: 7 / 0.004 = 1750 and 7 / 0.07 = 100. The fast timer has to
    // tick about four times in a frame and carry over the rest, or ticks would be lost.
    EXPECT_EQ(fast, 1750);
    EXPECT_EQ(slow, 100);
}

TEST_F(Actions, ALongOrFastFrameKeepsTheOrderOfTicks) {
    std::vector<double> frames;
    node.every(0.1, note("a"));
    stage.add<Node>().every(0.14, note("b"));
    node.everyFrame([&](double dt) { frames.push_back(dt); });
    the<Director>().timeScale = 1.5;
    stage.frame(60);  // counts a quarter of a second
    // The frame lasts 0.25 * 1.5 = 0.375 seconds, with "a" due at 0.1, 0.2 and 0.3 and "b" at 0.14
    // and 0.28. Ticks of different nodes are merged by due time, while everyFrame is called once
    // with the whole span.
    EXPECT_EQ(diary.take(), "a b a b a");
    EXPECT_THAT(frames, ElementsAre(0.375));
}

TEST_F(Actions, ARoundThatTakesNoTimeIsPlayedOnceAFrame) {
    // Repeating an interval of 0 until the frame's time is used up would never end, hence one tick
    // per frame, even in a frame of length 0.
    node.every(0, note("tick"));
    stage.frame(0.25).frame(0);
    EXPECT_EQ(diary.take(), "tick tick");
}

TEST_F(Actions, LeftOverTimeGoesToTheNextStep) {
    // The first part lasts as long as its longer half, 2 * 0.01 seconds, and moves x by 10. The
    // remaining 0.01 of the frame is a tenth of the second move, so y gains 10.
    node.run(seq(together(delay(0.01), repeat(2, moveBy(0.01, {5, 0}))), moveBy(0.1, {0, 100})));
    stage.frame(0.03);
    EXPECT_PRED2(near, node.pos, Point(10, 10));
}

TEST_F(Actions, ACallbackMayEndItsOwnSequenceInAnyWay) {
    Handle handle;
    const std::function<void(Node&)> ways[] = {
        [&](Node&) { handle.stop(); },
        [](Node& actor) { actor.stopAllActions(); },
        [](Node& actor) { actor.remove(); },
        [](Node& actor) { actor.parent()->remove(); },
    };
    for (const auto& end : ways) {
        // The actor gets a parent of its own, which the last way can remove without touching the
        // rest of the scene.
        Node& actor = stage.add<Node>().add<Node>();
        // The string belongs to the closure, so reading it after end() would touch freed memory if
        // stopping destroyed the running action at once.
        auto ending = [&, last = std::string("ended")] {
            end(actor);
            diary.note(last);  // the closure is still there
        };
        // The handle is assigned in time for the first way, since nothing plays before the next
        // frame.
        handle = actor.run(forever(seq(call(ending), call(note("too late")))));
        stage.frames(3);
        EXPECT_EQ(diary.take(), "ended");
        EXPECT_FALSE(handle.running());
    }
}

TEST_F(Actions, AThrowIsReportedWithItsTraceAndTheSequenceGoesOn) {
    node.run(seq(call(failingCallback), call(note("next"))));
    stage.frame();
    EXPECT_EQ(diary.take(), "next");
    EXPECT_THAT(stage.takeErrors(), ElementsAre(AllOf(HasSubstr("range"), HasSubstr("in failingCallback()"))));
}

TEST_F(Actions, PauseHoldsOneNodeAndPauseTreeSparesItsExceptions) {
    Node &child = node.add<Node>(), &spared = node.add<Node>();
    node.every(0, note("node"));
    child.every(0, note("child"));
    spared.add<Node>().every(0, note("spared"));

    node.pause();
    // Pauses are not counted: a single resume() below undoes both.
    node.pause();
    stage.frame();
    EXPECT_EQ(diary.take(), "child spared");
    node.resume();
    // The exception covers the whole branch, since the timer that goes on belongs to a child of
    // spared.
    pauseTree(node, [&](const Node& one) { return &one == &spared; });
    stage.frame();
    EXPECT_EQ(diary.take(), "spared");
    stage.scene().add(node.detach());  // entering resumes
    stage.frame();
    EXPECT_EQ(diary.take(), "node child spared");
}

TEST_F(Actions, ATokenInATimersClosureIsReleasedWithTheTimer) {
    Lock lock;
    node.after(0.1, [token = lock.hold()] {});
    Handle longer = node.after(9, [token = lock.hold()] {});
    stage.wait(0.2);
    // The first timer has fired and let go of its token; the second still holds the lock until
    // stop() releases it, with no frame in between.
    EXPECT_TRUE(lock.held());
    longer.stop();
    EXPECT_FALSE(lock.held());
}

TEST_F(Actions, PathsPassTheirMiddleAndEndExactly) {
    // Where a movement from (10, 10) should be after half a second and after a whole one.
    // ease::in(2) has covered 0.5 * 0.5 of 100 by the middle, so x is 35; two jumps touch the
    // ground there, so y is back at 10. The Catmull-Rom path starts at its own first point instead
    // of the node's position.
    struct Case {
        Action action;
        Point middle, end;
    } cases[] = {
        {moveTo(1, {110, 10}, ease::in(2)), {35, 10}, {110, 10}},
        {together(moveBy(1, {100, 0}), moveBy(1, {0, 50})), {60, 35}, {110, 60}},
        {jumpBy(1, {100, 0}, 40), {60, 50}, {110, 10}},
        {jumpTo(1, {110, 10}, 40, 2), {60, 10}, {110, 10}},
        {bezierTo(1, {10, 90}, {110, 90}, {110, 10}), {60, 70}, {110, 10}},
        {bezierBy(1, {0, 80}, {100, 80}, {100, 0}, ease::sineInOut), {60, 70}, {110, 10}},
        {catmullRomTo(1, {{0, 0}, {30, 70}, {90, 0}}), {30, 70}, {90, 0}},
    };
    for (Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        node.pos = {10, 10};
        node.run(std::move(c.action));
        stage.wait(0.5);
        EXPECT_PRED2(near, node.pos, c.middle);
        stage.wait(0.5);
        EXPECT_PRED2(near, node.pos, c.end);
        EXPECT_FALSE(node.hasActions());
    }
}

TEST_F(Actions, LooksChangeFromWhereTheNodeIsWhenTheirTurnComes) {
    node.run(seq(delay(1), together(rotateTo(1, 10), scaleBy(1, 3), fadeOut(1), tintTo(1, {255, 55, 255}))));
    stage.wait(0.5);
    node.rotation = 350;
    node.scaleX = -1;
    node.opacity = 200;
    // The changes start from the values set just above and are half done now: opacity goes from
    // 200 to 100, green from 255 to 155, and scaleX from -1 to -2 on its way to -3, keeping its
    // sign.
    stage.wait(1);
    EXPECT_NEAR(node.rotation, 0, 0.01);  // the shorter way round
    EXPECT_PRED2(near, Point(node.scaleX, node.scaleY), Point(-2, 2));
    EXPECT_EQ(node.opacity, 100);
    EXPECT_EQ(node.tint.g, 155);

    stage.wait(0.5);
    node.run(fadeIn(1, ease::backOut));  // overshooting must not wrap round
    stage.wait(0.7);
    EXPECT_EQ(node.opacity, 255);
}

TEST(Ease, CurvesHaveTheirShape) {
    // share is the part of the time that has passed, way the part of the distance covered.
    // ease::out(2) is a square root, 0.25 to 0.5, and not the mirror image of ease::in(2), which
    // would give 0.4375.
    const struct {
        Ease ease;
        double share, way;
    } cases[] = {
        {ease::sineIn, 0.5, 0.2929},   {ease::sineOut, 0.5, 0.7071},        {ease::sineInOut, 0.25, 0.1464},
        {ease::backIn, 0.5, -0.0877},  {ease::backOut, 0.5, 1.0877},        {ease::out(2), 0.25, 0.5},
        {ease::inOut(2), 0.75, 0.875}, {ease::elasticOut(1), 0.5, 1.03125}, {ease::elasticOut(), 1, 1},
    };
    for (const auto& c : cases) EXPECT_NEAR(c.ease(c.share), c.way, 1e-4) << &c - cases;
}
