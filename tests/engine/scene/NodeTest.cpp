/*
 * Checks how scene nodes enter, leave, die, sort, search and convert points, and how callbacks and
 * signals fare when a handler changes what is running. The NodeLife tests that use probes build a
 * small tree, trigger a change and compare the diary's text with the expected order of events.
 * Handlers set on a probe run in the middle of such a change, where a wrong order would show.
 * Taking the diary's text empties it, so a comparison covers just what happened since the last
 * take.
 */
#include <gmock/gmock.h>

#include "engine/scene/Node.h"
#include "engine/scene/Probe.h"
#include "stage/Stage.h"

namespace {

struct NodeLife : testing::Test {
    // Declared before the stage and so destroyed after it: probes that leave while the stage goes
    // down still write into a living diary.
    Diary diary;
    Stage stage;
};

Node& named(Node& parent, std::string name, int32_t z = 0) {
    Node& node = parent.add<Node>();
    node.name = std::move(name);
    node.z = z;
    return node;
}

std::string namesOf(const std::vector<Node*>& nodes) {
    std::string names;
    for (const Node* node : nodes) names += node->name;
    return names;
}

}  // namespace

TEST_F(NodeLife, ChildrenEnterAndExitBeforeTheirParent) {
    Owned<Probe> parent = make<Probe>(diary, "parent");
    parent->add<Probe>(diary, "a").add<Probe>(diary, "deep");
    parent->add<Probe>(diary, "b");
    // Adding below a parent that is itself outside the scene enters nothing yet.
    EXPECT_EQ(diary.take(), "");

    Node& added = stage.scene().add(std::move(parent));
    EXPECT_EQ(diary.take(), "deep+ a+ b+ parent+");
    added.remove();
    // The second removal must leave no trace, or the line below would find a second round of
    // exits.
    added.remove();
    EXPECT_EQ(diary.take(), "deep- a- b- parent-");
}

TEST_F(NodeLife, HandlersThatAddAndRemoveLeaveEachNodeOneEnterAndOneExit) {
    Owned<Probe> parent = make<Probe>(diary, "parent");
    Probe& first = parent->add<Probe>(diary, "first");
    Probe& doomed = parent->add<Probe>(diary, "doomed");
    // Runs while the parent is still entering: "doomed" goes before its turn and so notes neither
    // + nor -, while "late" joins in time to enter before the parent.
    first.entered = [&] {
        doomed.remove();
        first.parent()->add<Probe>(diary, "late");
    };
    // Removes the parent from inside the child's own exit. "first" is already leaving and must not
    // exit twice, yet "late" and the parent still follow.
    first.exited = [&] { first.parent()->remove(); };
    stage.scene().add(std::move(parent));
    EXPECT_EQ(diary.take(), "first+ late+ parent+");

    first.remove();
    EXPECT_EQ(diary.take(), "first- late- parent-");
    stage.frame();
}

TEST_F(NodeLife, AParentRemovedWhileItEntersNeverEnters) {
    Owned<Probe> parent = make<Probe>(diary, "parent");
    Probe& child = parent->add<Probe>(diary, "child");
    parent->add<Probe>(diary, "sibling");
    child.entered = [&] { child.parent()->remove(); };
    stage.scene().add(std::move(parent));
    // Neither "sibling" nor the parent had entered when the removal came, so neither may note an
    // exit.
    EXPECT_EQ(diary.take(), "child+ child-");
}

TEST_F(NodeLife, ALeavingNodeDoesNotEnterAgainWithItsParent) {
    Probe& parent = stage.add<Probe>(diary, "parent");
    Probe& child = parent.add<Probe>(diary, "child");
    // While the child is on its way out, its parent leaves the scene and comes back. The parent's
    // new entering must pass over the child, which is being detached.
    child.exited = [&] { stage.scene().add(parent.detach()); };
    diary.take();
    const Owned<Node> detached = child.detach();
    EXPECT_EQ(diary.take(), "child- parent- parent+");
    EXPECT_FALSE(child.running());
}

TEST_F(NodeLife, NothingEntersOnceALeavingAncestorIsRemoved) {
    Probe& dialog = stage.add<Probe>(diary, "dialog");
    Probe &first = dialog.add<Probe>(diary, "first"), &second = dialog.add<Probe>(diary, "second");
    Owned<Probe> late = make<Probe>(diary, "late");
    // The chain is: "first" leaves and puts "late" below "second", which still runs, so "inner"
    // enters. Its handler removes the dialog once more, which sends "inner" out again and keeps
    // "late" from entering at all.
    late->add<Probe>(diary, "inner").entered = [&] { dialog.remove(); };
    first.exited = [&] { second.add(std::move(late)); };
    diary.take();
    dialog.remove();
    EXPECT_EQ(diary.take(), "first- inner+ inner- second- dialog-");
}

TEST_F(NodeLife, RemovalSilencesEverythingBelowAtOnceAndFreesItAtTheFramesEnd) {
    Node& parent = stage.add<Node>();
    Node& child = parent.add<Node>();
    child.name = "still readable";
    const Weak<Node> weak = child;
    auto handler = child.whileAlive([&] { diary.note("handler"); });
    child.every(0.01, [&] { diary.note("tick"); });

    // Weak references, wrapped handlers and timers go dead at this call, but the memory stays
    // until the frame ends, so the plain references below may still be used.
    parent.remove();
    EXPECT_FALSE(weak);
    EXPECT_FALSE(Weak(child.add<Node>()));
    EXPECT_FALSE(child.after(0, [&] { diary.note("late"); }).running());
    EXPECT_EQ(child.name, "still readable");
    handler();
    stage.wait(0.1);
    EXPECT_EQ(diary.take(), "");
}

TEST_F(NodeLife, ADetachedNodeKeepsItsActionsForAnotherParent) {
    Node& node = stage.add<Node>();
    const Weak<Node> weak = node;
    node.run(moveTo(1, {60, 0}));
    stage.wait(0.5);
    Owned<Node> detached = node.detach();
    stage.wait(1);
    // Half of the one-second move is done, 60 * 0.5 = 30; the second spent detached adds nothing.
    EXPECT_PRED2(near, node.pos, Point(30, 0));

    stage.add<Node>().add(std::move(detached));
    stage.wait(0.5);
    EXPECT_PRED2(near, node.pos, Point(60, 0));
    // Destroying a detached node takes effect at once, with no frame in between.
    node.detach().reset();
    EXPECT_FALSE(weak);
}

TEST_F(NodeLife, ANodeThatRemovesItselfWhileItIsMadeIsNeverShown) {
    struct Shy : Node {
        void init() override { remove(); }
    };
    EXPECT_FALSE(stage.add<Shy>().running());
    EXPECT_TRUE(stage.scene().content().children().empty());
}

TEST(Node, OrderIsByZThenByOrderOfAdding) {
    Node parent;
    Node& a = named(parent, "a");
    named(parent, "b");
    named(parent, "c", INT32_MIN);
    // The extreme values would overflow a comparison that subtracts one z from the other.
    named(parent, "d", INT32_MAX);
    EXPECT_EQ(namesOf(parent.children()), "cabd");
    a.z = 1;
    EXPECT_EQ(namesOf(parent.children()), "cbad");
    // Going back to 0 puts "a" before "b" again: ties follow the order of adding, not of the last
    // change to z.
    a.z = 0;
    EXPECT_EQ(namesOf(parent.children()), "cabd");
}

TEST(Node, SeekPrefersChildrenAndThenEarlierSubtrees) {
    Node root;
    Node& first = named(root, "first");
    Node& deep = named(named(first, "inner"), "x");
    Node& shallow = named(named(root, "second"), "x");
    // "second/x" is nearer to the root, but the whole subtree of "first" is searched before that
    // of "second".
    EXPECT_EQ(root.seek("x"), &deep);
    EXPECT_EQ(root.seek("second/x"), &shallow);
    EXPECT_EQ(root.seek("second/inner"), nullptr);
    EXPECT_EQ(first.seek("first"), &first);
    Node& direct = named(root, "x");
    EXPECT_EQ(root.seek("x"), &direct);
}

TEST(Node, ConvertsBetweenSpaces) {
    Node root;
    Node& card = root.add<Node>();
    card.pos = {100, 100};
    card.size = {40, 20};
    card.anchor = {0.5, 0.5};
    card.rotation = 90;
    card.scaleX = 2;
    // The point lies 20 right of the anchor at (20, 10). Scaling makes that 40 and the clockwise
    // quarter turn points it down: (100, 100 - 40).
    EXPECT_PRED2(near, card.toWorld({40, 10}), Point(100, 60));  // its right edge points down
    EXPECT_PRED2(near, card.fromWorld({100, 60}), Point(40, 10));
    EXPECT_PRED2(near, card.box().origin, Point(90, 60));

    Node& layer = root.add<Layer>();
    layer.setScale(0.5);
    EXPECT_PRED2(near, layer.toWorld(designSize.center()), designSize.center());
    // The layer scales about the design's middle, (667, 375). The card's middle is (100, 100) in
    // the world, so the layer sees it at 2 * 100 - 667 = -467 and 2 * 100 - 375 = -175.
    EXPECT_PRED2(near, card.toNode(layer, {20, 10}), Point(-467, -175));

    layer.visible = false;
    // Just the card counts once the layer is hidden: its width 40 * 2 stands upright.
    EXPECT_NEAR(root.wholeBox().size.height, 80, 0.01);
    // A scale of zero has no inverse, so the hit test must cope with a point that can't be
    // converted back.
    card.scaleY = 0;
    EXPECT_FALSE(card.hits({100, 100}));
}

TEST(Callback, ItsHandlerMayDestroyIt) {
    auto callback = std::make_unique<Callback<>>();
    std::string heard;
    *callback = [&, word = std::string(100, 'x')] {
        callback.reset();
        // The captured word is read after its callback is gone, so the call itself must keep the
        // captures alive. A hundred characters are too long to sit inside the string object in the
        // usual libraries.
        heard = word;
    };
    (*callback)();
    EXPECT_EQ(heard.size(), 100u);
}

TEST_F(NodeLife, SignalsSkipDeadListenersAndSurviveThrowingOnes) {
    Signal<int> signal;
    Node &first = stage.add<Node>(), &second = stage.add<Node>(), &third = stage.add<Node>();
    signal.listen(first, [&](int) {
        second.remove();
        signal.forget(first);
        throw std::runtime_error("first fails");
    });
    signal.listen(second, [&](int) { diary.note("second"); });
    signal.listen(third, [&](int number) { diary.note("third" + std::to_string(number)); });
    signal(1);
    signal(2);
    EXPECT_EQ(diary.take(), "third1 third2");
    // One error for two signals shows that the first listener, having forgotten itself, was not
    // called again.
    EXPECT_THAT(stage.takeErrors(), testing::ElementsAre(testing::StartsWith("first fails")));
}
