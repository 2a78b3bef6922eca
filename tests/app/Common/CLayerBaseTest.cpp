/*
 * Plays a user's part against popup layers on a simulated stage: taps, drags, passing time and a
 * served request go in, and what is still open, which layer darkens and what the opener was told
 * come out. The first tests run one complete screen from its entry through a purchase to its
 * callback. The later ones use a bare layer to pin the base class's rules on closing, stacking and
 * handing over. A layer is opened on some node, gets its onClose after that, and may answer only
 * once its entry or the next frame has passed, so the waits between steps matter.
 */
#include <gmock/gmock.h>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Screens/BaseDlg1.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/HttpComm.h"
#include "app/TestStage.h"
#include "engine/draw/ColorLayer.h"
#include "server/Call.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// A whole screen as screens are written, with rules of its own.
namespace example {

namespace ComFunc {
int64_t ticketPrice(int count) {
    return 40 * count;
}
bool canPay(int64_t price) {
    return the<UserData>().getUserInfo().coin_ >= price;
}
void jumpToCharge() {
    QuickAlert::showDlg("Top up first.");
}
}  // namespace ComFunc

// A tap on btnBuy runs buy(), which sends the request; the reply comes to cbRequest(), which
// closes the screen with Changed::yes so that the opener knows to refresh. A refused request
// leaves the screen open for another try.
class BuyTicketLayer final : public CLayerBase {
public:
    BuyTicketLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void updateUI() override { ui_.text("price", ComFunc::ticketPrice(count_)); }
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void buy();

    int count_ = 1;
};

void BuyTicketLayer::initUI() {
    loadDialog("CSB/MainCity/BuyTicket/BuyTicketLayer.csb");
    ui_.button("btnBuy", {anniu(2), "Buy"}, [this] { buy(); });
}

void BuyTicketLayer::buy() {
    const int64_t price = ComFunc::ticketPrice(count_);
    // A balance equal to the price is enough. Without this return an order that can't be paid
    // would still be sent after the top-up notice.
    if (!ComFunc::canPay(price)) return ComFunc::jumpToCharge();
    send(Req::BuyBuyTicket, {{"num", count_}}, Shown{price});
}

}  // namespace example

using example::BuyTicketLayer;

constexpr Point outside{20, 20};

// A player with 100 diamonds, and tickets at 40.
struct TicketShop : TestStage {
    // The balance covers two purchases but not a third: 100, 60, 20. The tests tell from it how
    // many orders went through.
    TicketShop() : TestStage(account().coin(100)) {
        // The layout has to be there before the screen opens, since initUI() loads it. The names
        // price and btnBuy are the ones that the screen looks up.
        addFile("CSB/MainCity/BuyTicket/BuyTicketLayer.json", R"(
            {"part": "bg_04", "layout": "CSB/Common/Dialog.csb", "children": [
                {"label": "price", "pos": ["50%", 220]}, {"node": "btnBuy", "pos": ["50%", 90]}]})");
        // The charge is fixed and ignores the number sent, so it agrees with ticketPrice() only
        // for one ticket, which is what count_ holds.
        server().serve(Req::BuyBuyTicket, [](Call& call) { call.account.pay("coin", 40); });
    }

    // Uses the free open() so that the screen is handed over while its entry still runs; the
    // stage's own open() returns after the entry. The callback is set afterwards and holds this
    // stage, which must outlive the screen.
    BuyTicketLayer& begin() {
        auto& screen = ::open<BuyTicketLayer>(scene());
        screen.onClose = [this](Changed changed) { closes.push_back(changed); };
        return screen;
    }
    static int64_t coin() { return the<UserData>().getUserInfo().coin_; }

    // Has one entry per callback, so a test can check both how often the opener was called and
    // with what.
    std::vector<Changed> closes;
};

// A layer without content. The using line makes the base class's members callable from the tests.
struct Plain final : CLayerBase {
    explicit Plain(Params params = {.bDark = true}) : CLayerBase(params) {}
    using CLayerBase::goOn, CLayerBase::hideWhile, CLayerBase::markChanged, CLayerBase::closeOnTouchOutside;
    void cbEnterAnim() override { ++entries; }
    int entries = 0;
};

}  // namespace

TEST(ExampleScreen, ScalesInSendsAndTellsItsOpener) {
    TicketShop stage;
    BuyTicketLayer& screen = stage.begin();
    // No frame has been waited for yet, so this is the scale at which the entry starts; 0.3 s
    // later it has reached 1.
    EXPECT_FLOAT_EQ(screen.contentNode().scaleX, 0.2f);
    EXPECT_TRUE(screen.showsDarkCover());
    EXPECT_EQ(stage.wait(0.3).text("price"), "40");
    EXPECT_FLOAT_EQ(screen.contentNode().scaleX, 1);

    stage.tap("btnBuy").settle();
    EXPECT_FALSE(stage.isOpen<BuyTicketLayer>());
    EXPECT_THAT(stage.closes, ElementsAre(Changed::yes));
    EXPECT_EQ(stage.coin(), 60);
}

TEST(ExampleScreen, StaysAndWorksAfterARefusal) {
    TicketShop stage;
    stage.open<BuyTicketLayer>();
    stage.server().failNext(Fault::refuse(1));
    // The refusal puts up a message that must be closed with netClose before the screen's own
    // button can be tried again.
    stage.tap("btnBuy").settle().tap("netClose").settle();
    EXPECT_TRUE(stage.isOpen<BuyTicketLayer>());
    EXPECT_EQ(stage.coin(), 100);

    stage.tap("btnBuy").settle();
    EXPECT_FALSE(stage.isOpen<BuyTicketLayer>());
    EXPECT_EQ(stage.coin(), 60);
}

TEST(ExampleScreen, ClosedTwiceInAFrameCallsBackOnceAndNotBeforeItsEntryEnds) {
    // The entry lasts longer than 0.1 s and is over by 0.3 s, so the first age closes the screen
    // in the middle of it and the second well after it.
    for (const double age : {0.1, 0.5}) {
        TicketShop stage;
        BuyTicketLayer& screen = stage.begin();
        stage.wait(age);
        screen.deleteMe();
        screen.deleteMe();
        if (age < 0.3) {
            // Closing during the entry is put off until its end. The tap on btnBuy falls into that
            // gap and must not buy anything; the wait then brings the age to 0.3 s.
            EXPECT_THAT(stage.closes, IsEmpty());
            stage.tap("btnBuy").wait(0.2);
        }
        // After the entry the callback has come by the time deleteMe() returns, as no time passes
        // here for the age of 0.5. The second deleteMe() adds no second entry.
        EXPECT_THAT(stage.closes, ElementsAre(Changed::no));
        EXPECT_FALSE(stage.isOpen<BuyTicketLayer>());
        EXPECT_EQ(stage.coin(), 100) << "a closing screen takes no orders";
    }
}

TEST(ExampleScreen, ThePlayerCantLeaveBeforeItsReplyAndTheProgramLeavesTheStoresMergedAndNothingStuck) {
    TicketShop stage;
    BuyTicketLayer& screen = stage.begin();
    stage.server().failNext(Fault::late(1));
    // The first settle() ends the entry, as touches outside are ignored before that. While the
    // reply is pending, the second tap on the button sends no second order and the tap outside
    // doesn't close.
    stage.settle().tap("btnBuy").tap("btnBuy").tap(outside);
    EXPECT_THAT(stage.closes, IsEmpty());
    screen.deleteMe();
    stage.settle();
    EXPECT_THAT(stage.closes, ElementsAre(Changed::no));
    // One order was paid, 100 - 40, although its screen had gone before the reply: the player's
    // data is updated without it. The opener heard Changed::no, because cbRequest() never ran for
    // that screen.
    EXPECT_EQ(stage.coin(), 60);
    EXPECT_FALSE(the<HttpComm>().isHttpConn);

    stage.open<BuyTicketLayer>();
    stage.tap("btnBuy").settle();
    EXPECT_EQ(stage.coin(), 20);
}

TEST(ExampleScreen, OnlyWhereTheFingerLiftsCountsAsOutsideAndNotDuringTheEntry) {
    TicketShop stage;
    bool clickedBeneath = false;
    // This button lies exactly where the outside touches land, so a touch that got through the
    // popup would click it.
    auto& beneath = stage.add<UIButtonEx>("IMGUI/Common/close.png");
    beneath.pos = outside;
    beneath.onClick = [&] { clickedBeneath = true; };
    const Point inside = designSize.center();

    stage.begin();
    // None of these may close the screen: a tap outside during the entry, a tap inside after it,
    // and a drag that starts outside but lifts inside.
    stage.tap(outside).settle().tap(inside).drag(outside, inside);
    EXPECT_TRUE(stage.isOpen<BuyTicketLayer>());
    stage.drag(inside, outside);
    EXPECT_FALSE(stage.isOpen<BuyTicketLayer>());
    EXPECT_FALSE(clickedBeneath);
}

TEST(CLayerBase, EachKindOfPopupClosesByItsOwnTouchOutside) {
    const Point inside{600, 400};
    // The order of these pairs is the order of the marks in the expected strings below.
    const std::pair<Point, Point> touches[]{{outside, outside}, {inside, outside}, {outside, inside}, {inside, inside}};
    // An x means that the touch closed the popup. With Outside::lift the marks are "xx..": the
    // first two touches end outside and close it, wherever they began. Outside::press looks at the
    // start instead, and Outside::tap needs both ends outside.
    const std::pair<Outside, std::string> cases[]{
        {Outside::lift, "xx.."}, {Outside::press, "x.x."}, {Outside::tap, "x..."}, {Outside::never, "...."}};
    TestStage stage;
    for (const auto& [kind, expected] : cases) {
        std::string closed;
        for (const auto& [from, to] : touches) {
            const Weak<Plain> popup = open<Plain>(stage.scene());
            Node& frame = popup->add<ColorLayer>(Color::white, Size{200, 200});
            frame.pos = {500, 300};
            popup->closeOnTouchOutside(frame, kind);
            stage.drag(from, to);
            closed += popup ? '.' : 'x';
            // A popup that survived is taken away here, or it would lie beneath the next one and
            // could take part in the next touch.
            if (popup) popup->remove();
        }
        EXPECT_EQ(closed, expected);
    }
}

TEST(CLayerBase, EscapePressedTwiceLeavesTwoAndADoubleTapOnTheCrossOne) {
    TicketShop stage;
    the<Director>().replace<BaseScene>();
    // Opens one ticket screen on top of another, leaves twice 0.2 s apart and returns how many are
    // still open. Closing all layers first keeps an earlier run's leftovers out of the count.
    const auto left = [&](const std::function<void()>& leave) {
        stage.settle();
        for (CLayerBase* screen : stage.all<CLayerBase>()) screen->deleteMe();
        ::open<BuyTicketLayer>(stage.open<BuyTicketLayer>());
        stage.settle();
        for (int time = 0; time < 2; ++time) leave(), stage.wait(0.2);
        return stage.all<BuyTicketLayer>().size();
    };
    EXPECT_EQ(left([] { the<Input>().backKey(); }), 0);
    // Unlike the second press of the back key, the second tap on the cross must not close the
    // screen beneath, whose own cross has just come to light under the finger.
    EXPECT_EQ(left([&] { stage.tap("btnClose"); }), 1);
}

TEST(CLayerBase, TheFrontMostDarkScreenAloneDarkens) {
    TestStage stage;
    stage.add<ColorLayer>(Color::white);
    auto& parent = open<Plain>(stage.scene());
    auto& first = open<Plain>(parent);
    auto& second = open<Plain>(parent);
    // Default parameters ask for no dark cover, so this front layer leaves the cover to the one
    // beneath it.
    open<Plain>(second, CLayerBase::Params{});
    const auto covers = [&] {
        std::string marks;
        for (const Plain* screen : stage.all<Plain>()) marks += screen->showsDarkCover() ? '#' : '.';
        return marks;
    };
    EXPECT_EQ(first.parent(), &parent);
    // The marks stand for parent, first, second and second's own popup, in that order.
    EXPECT_EQ(covers(), "..#.");
    // The cover is black with opacity 200 over white, which leaves 255 - 200 = 55.
    EXPECT_NEAR(stage.shot().at(600, 300).r, 255 - 200, 1);
    second.visible = false;
    // Hiding a screen passes the cover to the next dark one behind it, though the hidden one still
    // counts as open and keeps its mark.
    EXPECT_EQ(covers(), ".#..");
    second.visible = true;
    first.deleteMe();
    EXPECT_EQ(covers(), ".#.");
    second.remove();
    // Removing second takes its popup along, so one mark is left of three.
    EXPECT_EQ(covers(), "#");

    parent.z = 123;
    // It must lie in front of parent although that was raised to 123 beforehand; otherwise the
    // cover would stay with parent.
    auto& neighbour = open<Plain>(stage.scene());
    EXPECT_EQ(covers(), ".#");
    neighbour.setDarkCoverVisible(false);
    EXPECT_EQ(covers(), "#.");
}

TEST(CLayerBase, ItGoesAlsoWhenItsOpenerIsGoneOrItsCallbackThrows) {
    TestStage stage;
    Node& opener = stage.add<Node>();
    auto& orphan = open<Plain>(opener);
    orphan.onClose = [](Changed) { ADD_FAILURE() << "the opener is gone"; };
    // The callback belongs to the opener and may use what went with it, so it is skipped once the
    // opener is gone. The layer itself still has to close.
    opener.remove();
    orphan.deleteMe();

    auto& screen = open<Plain>(stage.scene());
    screen.onClose = [](Changed) { throw std::runtime_error("out of rice"); };
    screen.deleteMe();
    // The exception is caught and recorded, and the layer goes all the same.
    EXPECT_EQ(stage.takeErrors().size(), 1);
    EXPECT_FALSE(stage.isOpen<Plain>());
}

TEST(CLayerBase, OneThatClosesWhileItIsBuiltNeverShowsAndStillCallsBack) {
    struct Expired final : CLayerBase {
        explicit Expired(LBAnimType entry) : CLayerBase{{.bDark = true, .animType = entry}} {}
        void initUI() override { deleteMe(Changed::yes); }
        void updateUI() override { ADD_FAILURE() << "there is nothing to draw on"; }
        // Forwards to updateUI(), so that a reported entry would fail the test too.
        void cbEnterAnim() override { updateUI(); }
    };
    TestStage stage;
    for (const LBAnimType entry : {LBAnimType::DEFAULT, LBAnimType::SCALEOUT}) {
        std::vector<Changed> closes;
        auto& screen = open<Expired>(stage.scene(), entry);
        // The layer asked to close inside open(), before this line could run. The callback
        // therefore has to wait for the next frame, or the opener would never hear of it.
        screen.onClose = [&](Changed changed) { closes.push_back(changed); };
        EXPECT_FALSE(screen.shown());
        stage.frame();
        EXPECT_THAT(closes, ElementsAre(Changed::yes));
        EXPECT_FALSE(stage.isOpen<Expired>());
    }
}

TEST(CLayerBase, WhatItOpensWhileItIsBuiltLiesInFrontOfIt) {
    struct Greeting final : CLayerBase {
        void initUI() override {
            open<Plain>(*this).name = "own";
            // Greeting is still being built here, yet what it opens on the scene must end up in
            // front of it, just like what it opens on itself.
            open<Plain>(the<Director>().running()).name = "scene's";
        }
    };
    TestStage stage;
    open<Plain>(stage.scene()).z = 123;
    open<Greeting>(stage.scene()).name = "greeting";
    open<Plain>(stage.scene()).name = "later";
    std::vector<std::string> order;
    for (const CLayerBase* screen : stage.all<CLayerBase>()) order.push_back(screen->name);
    EXPECT_THAT(order, ElementsAre("", "greeting", "own", "scene's", "later"));
}

TEST(CLayerBase, WhatItOpensAsItClosesOutlivesIt) {
    TestStage stage;
    auto& list = open<Plain>(stage.scene());
    auto& popup = open<Plain>(list);
    popup.onClose = [&](Changed) {
        // The popup is already closing, so what is opened on it is attached to its own opener
        // instead of going down with it.
        EXPECT_EQ(open<Plain>(popup).parent(), &list);
        list.deleteMe();
        // The list has just been told to close as well. Of the two layers opened in this callback
        // one is left at the end.
        open<Plain>(list);
    };
    popup.deleteMe();
    EXPECT_FALSE(list.alive() || popup.alive());
    EXPECT_EQ(stage.all<Plain>().size(), 1);
}

TEST(CLayerBase, APopupLiesInFrontOfItsOpenerAndGoesWithTheScreenAboveIt) {
    // Each case puts the opener into another awkward position before a popup is opened on its
    // page. The layer that covers the fourth case's screen stays open and is still there in the
    // fifth.
    const std::pair<const char*, std::function<void(TestStage&, Plain&, Node&)>> cases[]{
        {"a page", [](auto&, auto&, auto&) {}},
        {"a raised node", [](auto&, Plain& screen, Node& page) { screen.add(page.detach()).z = 99'999; }},
        {"a hidden screen", [](auto&, Plain& screen, auto&) { screen.visible = false; }},
        {"a covered screen", [](TestStage& stage, auto&, auto&) { open<Plain>(stage.scene()); }},
        {"a screen above the content",
         [](TestStage& stage, Plain& screen, auto&) {
             stage.scene().add(screen.detach()).z = 5;
             screen.visible = false;
         }},
    };
    TestStage stage;
    for (const auto& [opener, arrange] : cases) {
        auto& screen = open<Plain>(stage.scene());
        Node& page = screen.contentNode().add<Node>();
        arrange(stage, screen, page);
        const Weak<Plain> popup = open<Plain>(page);
        // The second case raises the page to 99'999, so the popup has to follow its opener's depth
        // to stay in front.
        EXPECT_TRUE(popup->showsDarkCover() && popup->z >= page.z) << opener;
        // A scene pushed on top and popped again must not cost the popup its life; only its
        // screen's closing does.
        Scene& battle = the<Director>().push<Scene>();
        stage.frame();
        the<Director>().pop(battle);
        stage.frame();
        ASSERT_TRUE(popup) << opener;
        screen.deleteMe();
        EXPECT_FALSE(popup) << opener;
    }
}

TEST(CLayerBase, WhatLiesOverAllScreensStaysThereInItsOrder) {
    TestStage stage;
    auto& bag = open<Plain>(stage.scene());
    open<Plain>(bag, CLayerBase::Params{.over = Over::levelUp}).name = "levelUp";
    auto& award = open<Plain>(bag, CLayerBase::Params{.over = Over::award});
    award.name = "award";
    open<Plain>(award).name = "award's";
    bag.deleteMe();
    open<Plain>(stage.scene()).name = "later";
    std::vector<std::string> order;
    for (const CLayerBase* screen : stage.all<CLayerBase>()) order.push_back(screen->name);
    // levelUp was opened before award and still lies in front, so the rank decides here and not
    // the time of opening. award's popup stays directly in front of its opener and below levelUp.
    // Both ranked layers outlive the bag on which they were opened.
    EXPECT_THAT(order, ElementsAre("later", "award", "award's", "levelUp"));
}

TEST(CLayerBase, TheScreenThatTakesItsPlaceReportsForBoth) {
    TestStage stage;
    auto& hub = open<Plain>(stage.scene());
    auto& first = open<Plain>(hub, CLayerBase::Params{.animType = LBAnimType::SCALEOUT});
    std::vector<Changed> closes;
    first.onClose = [&](Changed changed) { closes.push_back(changed); };
    first.markChanged();
    // The new screen inherits the callback and the mark set just before. The first one goes
    // without calling back, since for the hub the errand isn't over yet.
    auto& second = first.goOn<Plain>();
    stage.settle();
    EXPECT_THAT(stage.all<Plain>(), ElementsAre(&hub, &second));
    EXPECT_THAT(closes, IsEmpty());

    // Hides the hub's content only: second must stay visible though it was opened from the same
    // hub.
    hub.hideWhile(second);
    EXPECT_TRUE(!hub.contentNode().shown() && second.shown());
    second.deleteMe();
    stage.frame();
    // second itself was never marked as changed; the yes comes from first.
    EXPECT_THAT(closes, ElementsAre(Changed::yes));
    EXPECT_TRUE(hub.contentNode().shown());
}

TEST(CLayerBase, OneThatGivesWayWhileItIsBuiltStillPassesItsOpenerOn) {
    struct Gate final : CLayerBase {
        void initUI() override { goOn<Plain>(); }
    };
    TestStage stage;
    auto& hub = open<Plain>(stage.scene());
    int closes = 0;
    // The gate has already given way to its successor when its callback is set here, and the
    // callback must still reach that successor.
    for (int i = 0; i < 2; ++i) open<Gate>(hub).onClose = [&](Changed) { ++closes; };
    stage.settle();
    EXPECT_FALSE(stage.isOpen<Gate>() || closes > 0);
    stage.all<Plain>().back()->deleteMe();
    hub.deleteMe();
    // Closing the last successor calls back once. The other one goes together with the hub, its
    // opener, and so stays silent.
    EXPECT_EQ(closes, 1);
    EXPECT_FALSE(stage.isOpen<Plain>());
}

TEST(CLayerBase, ASceneThatIsBeingBuiltOpensOnItself) {
    struct City final : Scene {
        // The scene is not on show yet while init() runs, so open() has to take the node it is
        // given rather than rely on the running scene.
        void init() override { open<Plain>(*this); }
    };
    TestStage stage;
    the<Director>().replace<City>();
    stage.frame();
    EXPECT_TRUE(stage.isOpen<Plain>());
}

TEST(CLayerBase, OnlyAScaleInIsReported) {
    TestStage stage;
    EXPECT_EQ(stage.open<Plain>().entries, 0);
    EXPECT_EQ(stage.open<Plain>(CLayerBase::Params{.animType = LBAnimType::SCALEOUT}).entries, 1);
}

TEST(BaseDlg1, ClosesOnlyByItsButtonWhichComesAfterTheEntry) {
    struct Bag final : BaseDlg1 {};
    TestStage stage;
    open<Bag>(stage.scene());
    // The close button is put into its node only when the entry is over; after 0.25 s the node is
    // still empty.
    EXPECT_THAT(stage.wait(0.25).get("closeBtnNode").children(), IsEmpty());
    stage.settle().tap(outside);
    EXPECT_TRUE(stage.isOpen<Bag>());
    stage.tap("closeBtnNode");
    EXPECT_FALSE(stage.isOpen<Bag>());
}
