// Small screens that exist only here: they send, open one another and carry the toolkit's controls, as the game's do.

#include <gtest/gtest-spi.h>

#include "app/Common/Buttons/BtnListNode.h"
#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Dialogs/CommonRules.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Labels/NumAddNode.h"
#include "app/Common/Screens/BaseDlg1.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "engine/widgets/ScrollView.h"

namespace {

// Hides its controls while its order is under way, the close button too: a request without an end would trap the
// player.
class OrderLayer final : public CLayerBase {
public:
    OrderLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    // What must vanish during an order hangs from controls_, so one flag hides and shows it all,
    // while the frame and its label stay up.
    void initUI() override {
        auto& frame = contentNode().add<Sprite>("IMGUI/BG/bg_04.png");
        frame.pos = size.center();
        frame.add<Label>("Order", 32).pos = {340, 354};
        controls_ = &frame.add<Node>();
        controls_->add<NumAddNode>(1, 99, [this](int64_t count) { count_ = count; }).pos = {340, 220};
        auto& order = controls_->add<UIButtonEx>("IMGUI/Common/anniu5.png", UIButtonEx::Caption{"Order"});
        order.pos = {340, 90};
        order.name = "order";
        order.onClick = [this] {
            // Hidden before the send, since ended() takes visible controls as a sign that the
            // request was over already.
            controls_->visible = false;
            send(Req::MainEnterTitle, {{"num", count_}});
        };
        Node& close = addCloseButton(*controls_);
        close.name = "closeBtnNode";
        close.pos = {656, 370};
    }
    // ended() comes before deleteMe(), as it still uses controls_; Changed::yes tells onClose that
    // there is something to refresh.
    void cbRequest(Request, const Json&) override {
        ended();
        deleteMe(Changed::yes);
    }
    // The layer stays open with count_ as it was, so the same order can be tapped again.
    void cbRefused(Request) override { ended(); }
    // The exchange shows the controls and returns whether they showed before: false at the first
    // end of a request, true at a second, which fails the test.
    void ended() { EXPECT_FALSE(std::exchange(controls_->visible, true)) << "a request has ended twice"; }

    Node* controls_ = nullptr;
    int64_t count_ = 1;
};

// Covers the home scene with all that is open there, and sends as it comes and as it goes.
class OutpostScene final : public BaseScene {
    void init() override {
        auto& back = addHomeChild(make<QVButton>("IMGUI/Common/back.png"), 0, "closeBtnNode");
        back.pos = {1270, 660};
        back.onClick = [this] {
            send(Req::MainEnterTitle);
            the<Director>().pop(*this);
        };
        send(Req::LeaderGetAvatarInfo);
    }
};

// Tabs over a list whose rows open popups, ask, toast and send.
class ErrandList final : public BaseDlg1 {
    void initUI() override {
        titleNode->add<Label>("Errands", 32);
        // Tab 1 gives 7 rows, each errand once; tab 2 gives 28, each errand four times.
        const auto showPage = [this](int tab) { fill(tab * tab * 7); };
        leftNode
            ->add<BtnListNode>(BtnListNode::Items{{.itag = 1, .pt = {100, 222}, .text = "Few", .fucb = showPage},
                                                  {.itag = 2, .pt = {280, 222}, .text = "Many", .fucb = showPage}})
            .setState(1);
    }

    void fill(int rows) {
        // fill() also runs from onClose and from the rules' callback, so an earlier list may still
        // be there and has to go first.
        if (list_) list_->remove();
        list_ = conetenttNode->add<ScrollView>(Size{1158, 440});
        list_->pos = {-579, -258};
        // Two buttons share a line of 90: 28 rows need 14 * 90 + 20 = 1280, while 7 rows need only
        // 380 and get the view's 440.
        list_->setContentSize({1158, std::max(440, (rows + 1) / 2 * 90 + 20)});
        for (int row = 0; row < rows; ++row) {
            const Errand& errand = errands_[size_t(row) % errands_.size()];
            auto& button =
                list_->content().add<QVButton>("IMGUI/Common/anniu1.png", QVButton::Caption{errand.name, 28});
            // Even rows stand at x 420, odd ones at 738, from the top down: with 28 rows the first
            // lies at y 1225 and the last at 55.
            button.pos = {420 + row % 2 * 318, list_->content().size.height - 55 - float(row / 2 * 90)};
            button.onClick = errand.run;
        }
    }

    void order() {
        // Each opening makes a new lambda with its own heard flag, so two orders in turn don't
        // pass for one screen closing twice.
        open<OrderLayer>(*this).onClose = [this, heard = false](Changed changed) mutable {
            EXPECT_FALSE(std::exchange(heard, true)) << "a screen has closed twice";
            if (changed == Changed::yes) fill(14);
        };
    }

    void askFirst(Callback<> onOk) {
        TipNode::Params question = TipNode::okCancel("Really?", std::move(onOk));
        question.animType = LBAnimType::SCALEOUT;
        open<TipNode>(*this, std::move(question));
    }

    void sendAndLeave() {
        send(Req::LeaderGetAvatarInfo);
        deleteMe();
    }

    void cbRequest(Request, const Json&) override { QuickAlert::showDlg("Done.", QuickAlert::Turn::oneAtATime); }

    struct Errand {
        std::string name;
        Callback<> run;
    };
    const std::vector<Errand> errands_{
        {"Order", [this] { order(); }},
        {"Ask, order", [this] { askFirst([this] { order(); }); }},
        {"Ask, leave", [this] { askFirst([this] { sendAndLeave(); }); }},
        {"Send", [this] { send(Req::LeaderGetAvatarInfo); }},
        {"Rules",
         [this] {
             CommonRules::showDlg("worship", {*this, [this] { fill(7); }});
         }},
        {"Ride out", [] { the<Director>().push<OutpostScene>(); }},
        {"Another", [this] { open<ErrandList>(*this); }},
    };
    Weak<ScrollView> list_;
};

}  // namespace

// Both rows keep the default wayOut, which is why OrderLayer calls its close button closeBtnNode.
SCREENS(Sample) {
    return {
        {"Sample-order", [](TestStage& stage) { open<OrderLayer>(stage.scene()); }},
        {"Sample-BaseDlg1", [](TestStage& stage) { open<ErrandList>(stage.scene()); }},
    };
}

TEST(Road, AnOrderGetsThroughWhateverTheLineDoes) {
    int walks = 0, refusals = 0;
    // A refusal counts only if the order button shows again, so controls left hidden would bring
    // refusals below 2.
    const Road::Step order{.take = [](TestStage& stage) { stage.tap("order"); },
                           .refused = [&](TestStage& stage) { refusals += stage.shows("order"); }};
    // An arrival with the layer still open adds 0, and walks then falls short of 5.
    walkOnABadLine({.steps = {{[](TestStage& stage) { stage.open<OrderLayer>(); }}, order},
                    .arrived = [&](TestStage& stage) { walks += !stage.isOpen<OrderLayer>(); }});
    EXPECT_EQ(walks, 5);
    EXPECT_EQ(refusals, 2);
}

TEST(Road, AButtonThatPaysAgainWhileItWaitsIsFound) {
    const auto buy = [](TestStage& stage) {
        auto& button = stage.add<UIButtonEx>("IMGUI/Common/anniu5.png");
        button.pos = {200, 200};
        // The button stays up and each tap raises num, to 1, then 2, so a second tap sends a
        // different request, not the first one again.
        button.onClick = [sender = std::make_shared<RequestTarget>(), count = 0]() mutable {
            sender->send(Req::MainEnterTitle, {{"num", ++count}});
        };
        stage.tap(button);
    };
    const Road road{.steps = {{buy}}, .arrived = [](TestStage&) {}};
    // The macro passes only if the walk yields exactly one non-fatal failure that holds this text.
    EXPECT_NONFATAL_FAILURE(walkOnABadLine(road), "times that it went out");
}
