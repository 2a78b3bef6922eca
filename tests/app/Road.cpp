/*
 * Walks a road of steps once undisturbed, to learn which requests each step sends, how often, and
 * what it costs in diamonds. walkOnABadLine then repeats the road on new stages, spoiling one
 * request in one way at a time, and expects to arrive all the same. Steps that cost diamonds are
 * also walked over midnight, and requests that tell a price are repeated after the state has moved
 * on. The first failure ends the series.
 */
#include "app/Road.h"

#include <gtest/gtest.h>

#include <ranges>

#include "app/Days.h"
#include "app/Network/HttpComm.h"
#include "app/Network/Sender.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Screens/Blemishes.h"
#include "engine/base/Format.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Label.h"
#include "engine/widgets/Control.h"
#include "server/Account.h"

namespace {

// walkOnABadLine uses these values as an index into its words, so both must keep the same order.
enum class Mishap { refused, late, dropped, givenUp };

// untilPolled is longer than the five seconds between two polls, so at least one falls into the
// wait.
constexpr double lateBy = 3, toastLife = 3, untilPolled = 6;  // seconds
// So many replies in a row must get lost before the game shows a dialog instead of trying again.
constexpr int lossesBeforeDialog = 3;
constexpr Point besideEverything{6, 375};

// The step counts from 0 here; the messages print it plus 1.
struct Spoilt {
    size_t step;
    Request request;
    Mishap mishap;
    size_t times;  // that the step sends it when undisturbed
};

struct Tally {
    size_t times = 0;
    bool saysPrice = false;
};

// The requests that have gone out since the last call. A resend doesn't count.
std::map<Request, Tally> takeTallies(TestStage& stage) {
    std::map<Request, Tally> tallies;
    for (const auto& [request, fields] : stage.takeSent()) {
        ++tallies[request].times;
        const Json shown = fields["shown_coin"];
        // One request that tells a price is enough for the whole tally. The coins of anyPrice
        // stand for no price, so they don't count, while a price of 0 does.
        tallies[request].saysPrice |= shown.exists() && shown.toInt() != anyPrice.coins;
    }
    return tallies;
}

// Reads the running total of what was spent, not the balance, so diamonds won in the same step
// don't hide a payment.
int64_t coinsSpent(TestStage& stage) {
    return amountIn(stage.savedAccount().deeds.total, "coin_spent");
}

// What the walks are compared with.
struct Undisturbed {
    std::vector<Spoilt> walks;                         // that can be spoilt
    std::vector<std::pair<size_t, Request>> payments;  // by their steps; also those that were called free
    // One entry for each step, also where nothing was spent, so that the index of a step fits both
    // lists.
    std::vector<int64_t> prices;                       // of each step, in diamonds
};

Undisturbed walkUndisturbed(const Road& road) {
    SCOPED_TRACE("undisturbed");
    Undisturbed seen;
    TestStage stage{road.player, road.options};
    for (size_t step = 0; step < road.steps.size(); ++step) {
        const int64_t before = coinsSpent(stage);
        road.steps[step].take(stage);
        stage.settle();
        // The tallies are emptied after each step, so a request is booked on the step that sent
        // it. A step with two different requests yields eight walks, four for each.
        for (const auto& [request, tally] : takeTallies(stage)) {
            for (const Mishap mishap : {Mishap::refused, Mishap::late, Mishap::dropped, Mishap::givenUp})
                seen.walks.push_back({step, request, mishap, tally.times});
            if (tally.saysPrice) seen.payments.emplace_back(step, request);
        }
        seen.prices.push_back(coinsSpent(stage) - before);
    }
    road.arrived(stage);
    return seen;
}

// Goes from the last screen to the first and takes the first that is shown; null when none is.
CLayerBase* frontScreen(TestStage& stage) {
    for (CLayerBase* screen : std::views::reverse(stage.all<CLayerBase>()))
        if (screen->shown()) return screen;
    return nullptr;
}

bool canLeave(TestStage& stage, const CLayerBase& screen) {
    return screen.wayOut() && reachable(stage.scene(), *screen.wayOut());
}

bool somebodyWaits() {
    return the<HttpComm>().isAwaited([](const RequestTarget&) { return true; });
}

void refuse(TestStage& stage, const Road::Step& step, Request request, int code) {
    stage.fail(request, Fault::refuse(code));
    step.take(stage);
    stage.settle();
    // Not every refusal brings up a dialog, so it is closed only if it is there.
    if (stage.shows("netClose")) stage.tap("netClose").settle();
}

// Whether the game has given up by itself to send it.
bool giveUp(TestStage& stage, const Road::Step& step, Request request) {
    // Without a dialog to close, the game hasn't given up, and the caller must not take the step
    // again.
    stage.fail(request, Fault::lostReply(), lossesBeforeDialog);
    step.take(stage);
    if (!stage.settle().shows("netClose")) return false;
    // While the dialog closes, new requests are to get lost. If closing it sent one that the
    // player has to wait for, netConfirm would show up. The faults are forgotten afterwards, so
    // that the next try gets through.
    stage.server().failShare(1, 1, {Fault::lostRequest()});
    stage.tap("netClose").settle();
    EXPECT_FALSE(stage.shows("netConfirm")) << "one error leads to the next";
    stage.server().forgetFaults();
    return true;
}

void takeAgain(TestStage& stage, const Road::Step& step) {
    if (step.refused) step.refused(stage);
    stage.wait(toastLife);
    (step.again ? step.again : step.take)(stage);
}

void takeLate(TestStage& stage, const Road::Step& step, Request request) {
    stage.fail(request, Fault::late(lateBy));
    // Cleared first, so that what is found below was tapped by this step. The reference is weak
    // because the tap may have removed its own node.
    stage.lastTapped = {};
    step.take(stage);
    stage.wait(lateBy / 3);
    const Weak<const Node> tapped = stage.lastTapped;
    // A second tap on the same control while the answer is still out. If it sent the request
    // again, walkSpoilt would count one too many.
    if (tapped && stage.waitsForServer() && reachable(stage.scene(), *tapped)) stage.tap(*tapped);
    if (!somebodyWaits()) return;
    // Tries to get away, by the way out if it can be reached and otherwise by a tap beside
    // everything. Whoever waits for the answer must still be there afterwards.
    if (const CLayerBase* screen = frontScreen(stage))
        canLeave(stage, *screen) ? stage.tap(*screen->wayOut()) : stage.tap(besideEverything);
    EXPECT_TRUE(somebodyWaits()) << "who leaves now doesn't hear what came of it";
}

void takeDropped(TestStage& stage, const Road::Step& step, Request request) {
    stage.fail(request, Fault::lostReply(), lossesBeforeDialog);
    step.take(stage);
    // Each press starts another round of attempts. The limit ends the loop if the dialog keeps
    // coming back.
    for (int presses = 0; presses < lossesBeforeDialog && stage.settle().shows("netConfirm"); ++presses)
        stage.tap("netConfirm");
}

void walkOverMidnight(const Road& road, size_t spoilt, int64_t price) {
    SCOPED_TRACE(formatText("step %d: over midnight", spoilt + 1));
    TestStage stage{road.player, road.options};
    for (size_t index = 0; index < spoilt; ++index) {
        road.steps[index].take(stage);
        stage.settle();
    }
    // Read before the sleep, so that anything spent by the change of day counts too.
    const int64_t before = coinsSpent(stage);
    Days(stage).sleepUntil(0);
    try {
        road.steps[spoilt].take(stage);
    } catch (const Stage::NotThere&) {
        // The new day has changed the screen.
    }
    stage.settle();
    // A new day may make the step cheaper or impossible, but not dearer: after a price of 20,
    // spending 0 or 20 passes and 40 fails.
    EXPECT_LE(coinsSpent(stage) - before, price) << "diamonds that the screen didn't show";
}

// Notes the numbers on whatever screen lies in front, frame by frame; after `stopWhenPaid` until the request goes out.
class Reader {
public:
    Reader(TestStage& stage, Request payment)
        : stage_(stage),
          payment_(payment),
          reading_(the<Director>().background().everyFrame([this](double) { read(); })) {}
    // The callback holds this, so it has to stop before the Reader is gone.
    ~Reader() { reading_.stop(); }

    void stopWhenPaid() { stopsWhenPaid_ = true; }
    // Compares as text: a shown "020" doesn't count as 20.
    bool hasRead(int64_t number) const { return numbers_.contains(std::to_string(number)); }

private:
    void read() {
        const auto pays = [this](const RequestTarget* one) { return one->isSending(payment_); };
        // Checked before reading, so that a number which appears only once the payment is on its
        // way doesn't count as announced.
        if (stopsWhenPaid_ && std::ranges::any_of(stage_.all<RequestTarget>(), pays)) return reading_.stop();
        const CLayerBase* screen = frontScreen(stage_);
        read(screen ? *screen : static_cast<const Node&>(stage_.scene()));
    }

    void read(const Node& node) {
        // A hidden node hides its children too, so nothing below it is read.
        if (!node.visible) return;
        if (const auto* label = dynamic_cast<const Label*>(&node)) note(label->text());
        if (const auto* digits = dynamic_cast<const DigitLabel*>(&node)) note(digits->text());
        for (const auto& child : node.drawOrder()) read(*child);
    }

    void note(std::string_view text) {
        constexpr std::string_view digits = "0123456789";
        // Collects each run of digits as a number of its own: "20/150" gives 20 and 150.
        for (size_t start = text.find_first_of(digits); start != text.npos; start = text.find_first_of(digits)) {
            text.remove_prefix(start);
            // At the end of the text find_first_not_of gives npos, which would be too much for
            // remove_prefix.
            const size_t end = std::min(text.find_first_not_of(digits), text.size());
            numbers_.emplace(text.substr(0, end));
            text.remove_prefix(end);
        }
    }

    TestStage& stage_;
    Request payment_;
    Handle reading_;
    bool stopsWhenPaid_ = false;
    std::set<std::string, std::less<>> numbers_;
};

void walkSpoilt(const Road& road, const Spoilt& spoilt) {
    TestStage stage{road.player, road.options};
    for (size_t index = 0; index < road.steps.size(); ++index) {
        const Road::Step& step = road.steps[index];
        if (index != spoilt.step) {
            step.take(stage);
        } else if (spoilt.mishap == Mishap::refused) {
            refuse(stage, step, spoilt.request, road.refusalCode);
            takeAgain(stage, step);
        } else {
            // Forgets what the earlier steps have sent, so that the count below is that of this
            // step alone.
            stage.takeSent();
            if (spoilt.mishap == Mishap::late) takeLate(stage, step, spoilt.request);
            if (spoilt.mishap == Mishap::dropped) takeDropped(stage, step, spoilt.request);
            if (spoilt.mishap == Mishap::givenUp && giveUp(stage, step, spoilt.request)) takeAgain(stage, step);
            stage.settle();
            // Who goes another way about it, such as a new battle, sends something else.
            const bool mayAskAnew =
                spoilt.mishap == Mishap::givenUp && (Requests::isAside(spoilt.request) || step.again);
            // Resends don't count, so a late or dropped request must show up just as often as in
            // the undisturbed walk. Quiet requests are exempt, and so is a request given up that
            // is an aside or has another way of being repeated.
            if (!Requests::has(spoilt.request, Requests::quiet) && !mayAskAnew) {
                EXPECT_EQ(takeTallies(stage)[spoilt.request].times, spoilt.times) << "times that it went out";
            }
        }
        stage.settle();
    }
    EXPECT_FALSE(stage.shows("netConfirm")) << "a network dialog is left";
    road.arrived(stage);
}

// Whoever has got no answer, or no for an answer, may turn his back on it.
void leaveSpoilt(const Road& road, const Spoilt& spoilt) {
    TestStage stage{road.player, road.options};
    for (size_t index = 0; index < spoilt.step; ++index) {
        road.steps[index].take(stage);
        stage.settle();
    }
    const Road::Step& step = road.steps[spoilt.step];
    spoilt.mishap == Mishap::refused ? refuse(stage, step, spoilt.request, road.refusalCode)
                                     : void(giveUp(stage, step, spoilt.request));
    // Held weakly, so that it turns null once the screen has gone, which is what the last check
    // looks for. With no screen, or no way out within reach, there is nothing to check.
    const Weak<CLayerBase> screen = frontScreen(stage);
    if (!screen || !canLeave(stage, *screen)) return;
    stage.tap(*screen->wayOut()).settle();
    EXPECT_FALSE(screen) << "its way out still rests";
}

}  // namespace

void payWhenTheStateHasMovedOn(const Road& road, size_t spoilt, Request payment) {
    TestStage stage{road.player, road.options};
    // With the polling on, news of the changed state can reach the client while the walk waits.
    the<TeamHttpComm>().doRequestBroadcast(true);
    for (size_t index = 0; index < spoilt; ++index) {
        road.steps[index].take(stage);
        stage.settle();
    }
    const Road::Step& step = road.steps[spoilt];
    // Starts before the step is taken, so that prices shown ahead of the first try are read as
    // well.
    Reader reader(stage, payment);
    if (!giveUp(stage, step, payment)) return;
    // The price told by the request that got no answer; only a higher one needs explaining later.
    const int64_t price = stage.lastSent(payment)["shown_coin"].toInt();
    // An unrelated request and the wait for a poll give the client two chances to hear what the
    // server has done meanwhile. Both are then dropped from the record of what was sent.
    Sender look;
    look.send(Req::MailGetMails);
    stage.settle().wait(untilPolled);
    stage.takeSent();
    reader.stopWhenPaid();
    try {
        (step.again ? step.again : step.take)(stage);
    } catch (const Stage::NotThere&) {
        // What the answer had to tell has changed the screen.
    }
    stage.settle();
    // If the first try told 20 and the next tells 40, some screen must have shown 40 before the
    // payment went out. The same price or a lower one passes.
    for (const auto& [request, fields] : stage.takeSent())
        if (const int64_t now = fields["shown_coin"].toInt(); request == payment && now > price) {
            EXPECT_TRUE(reader.hasRead(now)) << now << " diamonds instead of " << price << ", which no screen has said";
        }
}

void walkOnABadLine(const Road& road) {
    const Undisturbed seen = walkUndisturbed(road);
    EXPECT_FALSE(seen.walks.empty()) << "the road sends nothing";
    for (size_t step = 0; step < seen.prices.size() && !testing::Test::HasFailure(); ++step)
        if (seen.prices[step] > 0) walkOverMidnight(road, step, seen.prices[step]);
    // Skips the walk once something has failed. A control that is missing becomes a failure that
    // names the step and the request, instead of an exception that ends the test.
    const auto walk = [](size_t step, Request request, const char* mishap, const std::function<void()>& play) {
        if (testing::Test::HasFailure()) return;
        SCOPED_TRACE(formatText("step %d: %s %s", step + 1, Requests::methodOf(request), mishap));
        try {
            play();
        } catch (const Stage::NotThere& lost) {
            ADD_FAILURE() << "with " << Requests::methodOf(request) << " of step " << step + 1
                          << " spoilt, the road can't be walked on: " << lost.what();
        }
    };
    for (const auto& [step, payment] : seen.payments)
        walk(step, payment, "given up, and the state moved on",
             [&, step = step, payment = payment] { payWhenTheStateHasMovedOn(road, step, payment); });
    for (const Spoilt& spoilt : seen.walks) {
        constexpr const char* words[]{"refused", "late", "dropped", "given up"};
        walk(spoilt.step, spoilt.request, words[size_t(spoilt.mishap)], [&] {
            // Only these two leave the player without what he asked for, so only after them is
            // turning away tried, and only at steps that cost diamonds.
            const bool endsUnanswered = spoilt.mishap == Mishap::refused || spoilt.mishap == Mishap::givenUp;
            walkSpoilt(road, spoilt);
            if (endsUnanswered && seen.prices[spoilt.step] > 0) leaveSpoilt(road, spoilt);
        });
    }
}
