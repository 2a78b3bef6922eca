/*
 * Drives the question dialog by taps and checks the answer, the sound and the closing that follow.
 * Asking opens a dialog on the stage's scene and gathers in answers what its callback reports. The
 * tests go through the ways out, the usual pair of OK and Cancel, a button that only toasts, and
 * presses that come while the dialog is still growing.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/TestStage.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Answer = TipNode::Answer;

namespace {

constexpr Point outside{20, 20};

struct Asking : TestStage {
    TipNode& ask(TipNode::Params params) {
        params.fncb = [this](Answer answer) { answers.push_back(answer); };
        // The leading colons pick the free function, which the stage's own open would otherwise
        // hide.
        return ::open<TipNode>(scene(), std::move(params));
    }

    std::vector<Answer> answers;
};

}  // namespace

TEST(TipNode, EachWayOutHasItsAnswerAndItsSound) {
    const struct {
        TipNode::Type type;
        std::string button;
        Answer answer;
        void (*sound)();
    } cases[] = {
        {TipNode::typeOne, "midBtnNode", Answer::one, MusicDirector::playUIRecall},
        {TipNode::typeTwo, "leftBtnNode", Answer::one, MusicDirector::playUIRecall},
        {TipNode::typeTwo, "rightBtnNode", Answer::two, MusicDirector::playUISure},
        {TipNode::noButton, "closeBtnNode", Answer::closed, MusicDirector::playUIClose},
        {TipNode::typeTwo, "", Answer::closed, MusicDirector::playUIClose},
    };
    Asking stage;
    MusicDirector::initVolume();
    for (const auto& [type, button, answer, sound] : cases) {
        stage.ask({.mytype = type});
        stage.settle();
        EXPECT_EQ(stage.shows("midBtnNode"), type == TipNode::typeOne);
        EXPECT_EQ(stage.shows("rightBtnNode"), type == TipNode::typeTwo);
        // An empty name in the table stands for a tap beside the dialog.
        button.empty() ? stage.tap(outside) : stage.tap(button);
        EXPECT_THAT(std::exchange(stage.answers, {}), ElementsAre(answer));
        EXPECT_FALSE(stage.isOpen<TipNode>());
        // Plays the expected sound as well, so that heard holds the tap's sound first and the
        // expected one second, and no file name has to be written here.
        sound();
        const std::vector<std::string> heard = std::exchange(stage.audio().effects, {});
        ASSERT_EQ(heard.size(), 2);
        EXPECT_EQ(heard[0], heard[1]);
    }
}

TEST(TipNode, TheUsualQuestionHasOkOnTheLeftAndActsOnlyOnIt) {
    TestStage stage;
    int oks = 0;
    // 837 is the right button and 497 the left. The check at the top of the second pass shows that
    // the first tap closed the dialog without counting as an OK.
    for (const float x : {667 + 170, 667 - 170}) {
        EXPECT_EQ(oks, 0);
        stage.open<TipNode>(TipNode::okCancel("Really?", [&] { ++oks; }));
        stage.tap(Point{x, Stage::middleOf(stage.get("leftBtnNode")).y});
        EXPECT_FALSE(stage.isOpen<TipNode>());
    }
    EXPECT_EQ(oks, 1);
}

TEST(TipNode, ARefusingButtonOnlyToastsAndWithoutSideCloseTheOtherIsTheWayOut) {
    Asking stage;
    stage.ask({.mytype = TipNode::typeTwo, .btnTextTwoTipText = "Not yet.", .bSideClose = false});
    // The right button shows its tip instead of answering, and with bSideClose false neither the
    // close button nor a tap outside ends the dialog.
    stage.settle().tap("rightBtnNode").tap("closeBtnNode").tap(outside);
    EXPECT_TRUE(stage.toasted("Not yet."));
    EXPECT_THAT(stage.answers, IsEmpty());
    stage.tap("leftBtnNode");
    EXPECT_THAT(stage.answers, ElementsAre(Answer::one));
}

TEST(TipNode, TheFirstPressDuringTheScaleInCountsOnceAtItsEnd) {
    Asking stage;
    stage.ask({.mytype = TipNode::typeTwo, .animType = LBAnimType::SCALEOUT});
    stage.wait(0.17).tap("rightBtnNode").tap("leftBtnNode");
    EXPECT_THAT(stage.answers, IsEmpty());
    // The scale-in ends within this wait. The press on the right button was kept until then and
    // the later one on the left dropped, so two is the single answer.
    stage.wait(0.1);
    EXPECT_THAT(stage.answers, ElementsAre(Answer::two));
    EXPECT_FALSE(stage.isOpen<TipNode>());
}
