/*
 * Turns pages by swipes, arrows and direct jumps and compares a written log of the view's
 * callbacks with the expected one. Three containers hold the current page and its neighbours; each
 * callback marks its container with the page's index, so their order can be read back once they
 * are at rest. The neighbours are filled a little after the first page, and until then the view
 * obeys nothing, which is why most tests begin by letting that pass and clearing the log.
 */
#include <gtest/gtest.h>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Lists/ComPageView.h"
#include "app/Language/Language.h"
#include "app/TestStage.h"

namespace {

struct PagesTest : testing::Test {
    TestStage stage;
    Weak<ComPageView> view;
    std::string heard;  // fills as "index/curIndex" with c for changed and r for refresh; "[" and "]" for busy and free

    void build(ComPageView::Params params) {
        if (view) view->remove();
        params.rect = {{100, 100}, {600, 300}};
        params.fncb = [this](const ComPageView::Page& page) {
            page.node.tag = page.index;
            heard += formatText("%d/%d%s%s ", page.index, page.curIndex, page.isChanged ? "c" : "",
                                page.isRefresh ? "r" : "");
        };
        params.touchcb = [this](bool busy) { heard += busy ? "[ " : "] "; };
        view = stage.add<ComPageView>(params);
    }
    // Waits until the neighbours are filled, then drops their entries so that the log holds only
    // what the test causes.
    void ready(const ComPageView::Params& params) {
        build(params);
        stage.wait(0.15);
        heard.clear();
    }
    void swipe(float way) {
        // Starts close to the edge that the finger moves away from, so even the longest swipe, 560
        // to the left, ends at x = 130 and inside the view.
        const Point from{way > 0 ? 110 : 690, 200};
        stage.press(from).moveTo(from + Point{way, 0}).release();
    }
    std::string take() { return std::exchange(heard, {}); }
    // The pages in the three containers, as long as those lie in their places.
    std::vector<int> row() {
        // The view is 600 wide and begins at 100, so its neighbours rest at -500 and 700. A slide
        // that hasn't ended fails here.
        EXPECT_EQ(view->leftNode().worldBox().left(), -500);
        EXPECT_EQ(view->centerNode().worldBox().origin, Point(100, 100));
        EXPECT_EQ(view->rightNode().worldBox().left(), 700);
        return {view->leftNode().tag, view->centerNode().tag, view->rightNode().tag};
    }
};

bool showsText(const Node& node, const std::string& text) {
    const auto* label = dynamic_cast<const Label*>(&node);
    return (label && label->text() == text) ||
           std::ranges::any_of(node.children(), [&](const Node* child) { return showsText(*child, text); });
}

TEST_F(PagesTest, ShowsTheFirstPageAtOnceAndObeysOnlyWhenItHasNeighbours) {
    build({.maxCnt = 10});
    view->setPosRightOrLeft(false);
    view->leftOrRightNoAction(false);
    view->setIndexAndRefresh(4);
    swipe(-300);
    // None of the four commands above left a trace, as the neighbours weren't filled yet.
    EXPECT_EQ(take(), "0/0r ");
    stage.wait(0.5);
    // The first page's left neighbour is the last page, 9, even without bLoop.
    EXPECT_EQ(take(), "9/0 1/0 ");
    EXPECT_THROW(build({.maxCnt = 0}), std::invalid_argument);
}

TEST_F(PagesTest, ASwipeTurnsSpringsBackOrSaysWhyNot) {
    struct Case {
        ComPageView::Params params;
        float way;
        std::string heard;
        int page;
        std::string toast = {};
    };
    // A pull of 60 springs back and one of 61 turns. Turning from 3 to 4 logs "5/4c", since page 4
    // was already filled as a neighbour and only 5 is new. A finished turn writes no "]"; a page
    // that springs back does.
    const Case cases[] = {
        {{.maxCnt = 10, .curIndex = 3}, 0, "", 3},
        {{.maxCnt = 10, .curIndex = 3}, -60, "[ ] ", 3},
        {{.maxCnt = 10, .curIndex = 3}, -61, "[ 5/4c ", 4},
        {{.maxCnt = 10, .curIndex = 3}, 61, "[ 1/2c ", 2},
        {{.maxCnt = 3, .curIndex = 2, .bLoop = true}, -300, "[ 1/0c ", 0},
        {{.maxCnt = 10}, 300, "[ ] ", 0},
        {{.maxCnt = 10, .curIndex = 9}, -300, "[ ] ", 9},
        {{.maxCnt = 10, .curIndex = 9, .limitMax = 12}, -300, "[ ] ", 9},
        {{.maxCnt = 10, .curIndex = 3, .limitMax = 3}, -50, "[ ] ", 3},
        {{.maxCnt = 10, .curIndex = 3, .limitMax = 3}, -560, "[ ] ", 3},
        {{.maxCnt = 10, .curIndex = 3, .limitMax = 3}, -300, "[ ] ", 3, "ComPageVPlease"},
        {{.maxCnt = 10, .curIndex = 1, .limitMin = 1}, 300, "[ ] ", 1, "ComPageVPleaseOne"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(&one - cases);
        ready(one.params);
        swipe(one.way);
        stage.wait(0.25);
        EXPECT_EQ(heard, one.heard);
        EXPECT_EQ(row()[1], one.page);
        for (const char* key : {"ComPageVPlease", "ComPageVPleaseOne"})
            EXPECT_EQ(showsText(stage.scene(), Language::getLanText(key)), key == one.toast) << key;
        // Lets the message fade, or the next case would find it and fail.
        if (!one.toast.empty()) stage.wait(5);
    }
}

TEST_F(PagesTest, ArrowsTurnOnePageAtATimeUpToTheLimit) {
    ready({.maxCnt = 10, .curIndex = 2, .limitMax = 3});
    view->setPosRightOrLeft(false);
    view->setPosRightOrLeft(true);
    // The first arrow's slide is under way, so neither the second arrow nor this press counts. The
    // press stays ignored even when the slide ends before the finger moves.
    stage.press({690, 200}).wait(0.25).moveTo({200, 200}).release().wait(0.25);
    // From page 3, the limit, the arrow is refused with a message and adds nothing to the log.
    view->setPosRightOrLeft(false);
    stage.wait(0.25);
    EXPECT_EQ(heard, "[ 4/3c ");
    EXPECT_EQ(row(), (std::vector{2, 3, 4}));
    EXPECT_TRUE(showsText(stage.scene(), Language::getLanText("ComPageVPlease")));
}

TEST_F(PagesTest, JumpsAtOnceAlsoOutOfASlide) {
    ready({.maxCnt = 10});
    view->leftOrRightNoAction(true);
    // Going back from page 0 wraps to 9. Pages 9 and 0 are already filled, so only 8 is requested.
    EXPECT_EQ(take(), "8/9r ");
    EXPECT_EQ(row(), (std::vector{8, 9, 0}));

    const Weak<Node> old = view->leftNode().add<Node>();
    view->setPosRightOrLeft(true);
    stage.wait(0.1);
    view->setIndexAndRefresh(4);
    stage.wait(0.5);
    // The jump ends the slide and fills all three containers anew, the middle one first. What the
    // left one held before is gone.
    EXPECT_EQ(take(), "[ 4/4r 3/4 5/4 ] ");
    EXPECT_EQ(row(), (std::vector{3, 4, 5}));
    EXPECT_FALSE(old);
}

TEST_F(PagesTest, LeavesSteepGesturesToThePage) {
    // The first move decides: 6 up for 10 across is left to the page's own scrolling, 5 for 10 is
    // a swipe. The long sideways move that follows can't change that.
    for (const auto& [rise, page] : {std::pair{6, 1}, {5, 0}}) {
        ready({.maxCnt = 3, .curIndex = 1, .verticalTouch = true});
        stage.press({200, 200}).moveTo({210, 200 + rise}).moveTo({500, 210}).release().wait(0.25);
        EXPECT_EQ(view->curIndex(), page);
    }
}

TEST_F(PagesTest, ADragHidesWhatLiesPastTheEndClicksNothingAndSpringsBackWhenCancelled) {
    ready({.maxCnt = 3});
    auto& button = view->centerNode().add<UIButtonEx>("IMGUI/Common/anniu1.png");
    button.pos = {100, 100};
    // Lets the view receive the touch as well, so that one press can begin as a click and become a
    // drag.
    button.touch = TouchMode::shares;
    stage.press({200, 200});
    EXPECT_TRUE(button.pressed());
    stage.moveTo({240, 200});
    EXPECT_FALSE(button.pressed());
    EXPECT_FALSE(view->leftNode().visible);
    stage.moveTo({20, 200});
    // The finger is now at x = 20, outside the view, so the page keeps the 40 it was pulled
    // before: 100 + 40.
    EXPECT_EQ(view->centerNode().worldBox().left(), 140);
    the<Input>().fingerCancelled();
    stage.wait(0.25);
    EXPECT_EQ(heard, "[ ] ");
    EXPECT_EQ(row(), (std::vector{2, 0, 1}));
    EXPECT_TRUE(view->leftNode().visible);
}

}  // namespace
