/*
 * Drives the engine with random changes and checks after each frame that nodes, input and scenes
 * still agree. A Walk owns the stage and the random numbers, and its actors call back into it from
 * their own enter, exit and touch handlers. Changes therefore nest: one made in a callback can set
 * off further callbacks that make more. A budget per frame shared by all depths ends this. The
 * choices come from the seed, so a failing seed can be run again.
 */
#include <gmock/gmock.h>

#include "engine/base/Random.h"
#include "engine/widgets/TableView.h"
#include "stage/Stage.h"

namespace {

// Does anything to any node, from the loop and from inside every kind of callback, and checks the rules of their lives.
class Walk {
public:
    struct Member {
        // The Member lives inside its actor, so this reference can't outlast the node.
        Node& node;
        bool entered = false, touched = false;
    };

    explicit Walk(uint64_t seed) : random_(seed) {}
    ~Walk();

    void playFrame();
    void meddle();
    bool chance(double probability) { return random_.chance(probability); }

    // Actors enter themselves here when made and strike themselves out when destroyed, so the list
    // has to outlive the stage and the detached nodes.
    std::vector<Member*> members;  // all that are not destroyed yet, the removed ones too

private:
    Node& anyNode() { return members.empty() ? stage_->scene() : random_.pick(members)->node; }
    Point anyPoint() { return {random_.real(0, 400), random_.real(0, 400)}; }
    void changeTree(Node&);
    void changeTime(Node&);
    void changeScenes();
    void attach(Owned<Node>);
    void addTable(Node& parent);
    void moveFinger();
    void check(const Member&);

    Random random_;
    // Counts down over nested calls too; at 0 meddle() returns without drawing a random number.
    int meddlingsLeft_ = 0;
    // Optional so that the destructor can take the stage down first and then look at what is left.
    std::optional<Stage> stage_{std::in_place};
    std::vector<Owned<Node>> detached_;
};

template <class Base>
class Actor final : public Base {
public:
    explicit Actor(Walk& walk) : walk_(walk) {
        walk.members.push_back(&self_);
        // Points are drawn from 0 to 400 on both axes, so actors of this size are hit often and
        // overlap.
        this->size = {300, 300};
        this->touch = walk.chance(0.2) ? TouchMode::swallows : TouchMode::shares;
    }
    ~Actor() override {
        // Exit and the end of a touch must both have come before destruction.
        EXPECT_FALSE(self_.entered || self_.touched);
        std::erase(walk_.members, &self_);
    }

private:
    void onEnter() override {
        EXPECT_TRUE(this->running() && this->alive());
        turn(self_.entered, true);
    }
    void onExit() override { turn(self_.entered, false); }
    bool touchBegan(const Touch&) override {
        EXPECT_FALSE(std::exchange(self_.touched, true));
        // A throw from meddle() must not skip the return, because touched is already set and the
        // touch has to count as taken.
        guarded([this] { walk_.meddle(); });
        return true;
    }
    void touchMoved(const Touch&) override {
        EXPECT_TRUE(self_.touched && this->running());
        walk_.meddle();
    }
    void touchEnded(const Touch&) override {
        EXPECT_TRUE(this->running());
        turn(self_.touched, false);
    }
    void touchCancelled(const Touch&) override { turn(self_.touched, false); }

    void turn(bool& state, bool to) {
        // The old state must differ from the new one, which catches a second enter or an exit
        // without an enter. The state turns before the meddling, so nested callbacks find it up to
        // date.
        EXPECT_NE(std::exchange(state, to), to);
        walk_.meddle();
    }

    Walk& walk_;
    Walk::Member self_{*this};
};

Walk::~Walk() {
    // Tearing down still calls exit handlers; without a budget they change nothing more.
    meddlingsLeft_ = 0;
    detached_.clear();
    stage_.reset();
    EXPECT_THAT(members, testing::IsEmpty());
}

void Walk::playFrame() {
    meddlingsLeft_ = 30;
    stage_->add<Actor<Node>>(*this);
    // This call comes from no engine callback, so the exceptions that meddle() throws on purpose
    // are caught here.
    guarded([this] { meddle(); });
    moveFinger();
    // A frame of 0.2 seconds spans several 0.05 second ticks and the longest delay of 0.1.
    stage_->frame(chance(0.1) ? 0.2 : Stage::frameTime);
    for (const Member* member : members) check(*member);
    EXPECT_THAT(stage_->takeErrors(), testing::Each(testing::StartsWith("meant")));
}

void Walk::check(const Member& member) {
    const Node& node = member.node;
    Director& director = the<Director>();
    // running() is asked for just when there is a scene at all.
    const bool inRunningScene = director.sceneCount() > 0 && director.running().holds(node);
    EXPECT_EQ(node.running(), inRunningScene || director.background().holds(node));
    EXPECT_EQ(member.entered, node.running());
    EXPECT_TRUE(!member.touched || (node.running() && the<Input>().fingerIsDown()));
    // A removed node may wait for its destruction, but neither running nor with actions left.
    EXPECT_TRUE(node.alive() || !(node.running() || node.hasActions()));
    EXPECT_TRUE(!node.parent() || node.parent()->alive() == node.alive());
}

void Walk::meddle() {
    while (meddlingsLeft_ > 0 && chance(0.6)) {
        // Paid before the change, as the change may call meddle() again.
        --meddlingsLeft_;
        // playFrame() accepts errors with this text alone; anything else thrown fails the walk.
        if (chance(0.01)) throw std::runtime_error("meant");
        if (chance(0.02)) changeScenes();
        chance(0.6) ? changeTree(anyNode()) : changeTime(anyNode());
    }
}

void Walk::changeTree(Node& node) {
    // Scenes mostly just gain an actor, so that they are not constantly emptied or removed.
    if (dynamic_cast<Scene*>(&node) && !chance(0.1)) return void(node.add<Actor<Node>>(*this));
    switch (random_.between(0, 11)) {
    case 0: return node.remove();
    case 1: return dynamic_cast<Scene*>(&node) ? void() : node.removeChildren();
    case 2:
    case 3: return attach(node.detach());
    case 4: return detached_.push_back(node.detach());
    case 5:
        // Attaching can run callbacks that detach more nodes into the same list. Taking the list
        // out first keeps the loop's iterators valid; what isn't attached dies with the taken
        // list.
        for (Owned<Node>& one : std::exchange(detached_, {}))
            if (chance(0.8)) attach(std::move(one));
        return;
    case 6: node.z = int(random_.between(-2, 2)); return;
    case 7: return chance(0.5) ? node.cancelTouchesBelow() : the<Input>().claimTouch(node);
    case 8: return addTable(node);
    default: node.add<Actor<Node>>(*this).add<Actor<Node>>(*this);
    }
}

void Walk::attach(Owned<Node> node) {
    Node& parent = chance(0.05) ? the<Director>().background() : anyNode();
    // A parent whose root is the moved node lies inside it, and adding there would close a circle.
    // A node that can't be placed is destroyed on return.
    const Node* root = &parent;
    while (root->parent()) root = root->parent();
    const bool inSpareCell = dynamic_cast<const TableCell*>(root);  // its table may be among what is moved
    if (node && root != node.get() && !inSpareCell) parent.add(std::move(node));
}

void Walk::addTable(Node& parent) {
    auto& table = parent.add<TableView>(Size{300, 300}, 200);
    // Shared by the table's handlers, so a change made in one of them is seen by the others.
    const auto rows = std::make_shared<int64_t>(9);
    const auto meddleWithRows = [this, &table, rows] {
        if (chance(0.1)) *rows = random_.between(0, 9);
        if (chance(0.1)) table.reload(chance(0.5) ? TableView::Keep::offset : TableView::Keep::nothing);
        // The row may lie past the current end, since the count can have dropped to 0.
        if (chance(0.1)) table.scrollToRow(int(random_.between(0, 9)), chance(0.5) ? 0 : 0.1);
        meddle();
    };
    table.rowCount = [rows] { return *rows; };
    table.onFill = [=, this](TableCell& cell, int row) {
        // The count can shrink between reloads and even during one, yet no row beyond it may be
        // filled.
        EXPECT_LT(row, *rows);
        cell.reuse<Actor<Node>>(*this);
        meddleWithRows();
    };
    table.onScroll = meddleWithRows;
    table.reload();
}

void Walk::changeTime(Node& node) {
    // The node is captured through a reference and so stays valid after this function returns. A
    // tick reaching a paused, removed or idle node is a failure.
    const auto tick = [this, &node] {
        EXPECT_TRUE(node.running() && node.alive() && !node.paused());
        meddle();
    };
    switch (random_.between(0, 7)) {
    case 0: return void(node.after(random_.real(0, 0.1), tick));
    case 1: return void(node.every(chance(0.5) ? 0 : 0.05, tick));
    case 2: return void(node.everyFrame([tick](double) { tick(); }));
    case 3: return void(node.run(repeat(2, together(moveBy(0.05, {1, 1}), seq(call(tick), call(tick))))));
    // Nothing in a sequence may run after the step that removes its node.
    case 4: return void(node.run(seq(call(tick), removeSelf(), call([] { ADD_FAILURE() << "removed"; }))));
    case 5: return node.stopAllActions();
    case 6: return node.paused() ? resumeTree(node) : node.pause();
    // The posted call can come after the node's removal, so it is wrapped to fall silent then.
    default: the<Director>().post(node.whileAlive([this] { meddle(); }));
    }
}

void Walk::changeScenes() {
    Director& director = the<Director>();
    switch (random_.between(0, 6)) {
    case 0: return void(director.replace<Actor<Scene>>(*this));
    case 1: return director.popToRoot();
    case 2: return director.startOver([this] { return make<Actor<Scene>>(*this); });
    case 3:
    case 4: return director.pop(director.running());
    default: director.push<Actor<Scene>>(*this);
    }
}

void Walk::moveFinger() {
    Input& input = the<Input>();
    // Now and then a finger goes down while one is down already; touchBegan then demands that the
    // earlier touch was closed first.
    if (!input.fingerIsDown() || chance(0.05)) return input.fingerDown(anyPoint());
    chance(0.7) ? input.fingerMoved(anyPoint()) : input.fingerUp(anyPoint());
}

TEST(RandomWalk, NoCallbackCanBreakTheRulesOfANodesLife) {
    for (uint64_t seed = 1; seed <= 15 && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        // Made after the trace and so destroyed before it, which puts the seed on failures from
        // the destructor as well. The loops allow at most 15 * 100 * 30 = 45000 changes.
        Walk walk(seed);
        for (int frame = 0; frame < 100 && !HasFailure(); ++frame) walk.playFrame();
    }
}

}  // namespace
