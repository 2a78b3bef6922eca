/*
 * Checks the client's whole way with a request, from the signed address to the reply's effect on
 * the player's data and the screen, against a test server that can be told to fail. A Road
 * supplies the logged-in player, a purchase whose effect is easy to count, and a Sender that notes
 * how its requests end. Most tests line up faults, send, let the stage settle, and then compare
 * three sides: what the sender heard, what the error box shows, and what the server received or
 * charged. Later tests cover restarts, a bad line and speed.
 */
#include <gmock/gmock.h>

#include <ctime>
#include <thread>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Data/Dict/CfgListData.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Network/HttpComm.h"
#include "app/Network/NetScene.h"
#include "app/Network/Replies.h"
#include "app/Network/Sender.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"
#include "engine/base/Digest.h"
#include "engine/base/Url.h"
#include "server/Call.h"

using Language::getLanText;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::Not;

namespace {

constexpr Request buy = Req::BuyBuyGold;
// Goes out with the request as `shown_coin`; far above the 10 that the purchase costs.
constexpr Shown dear{100'000};

// Marks itself as a fight, and leaves a node by which a test sees that the queue was asked for.
struct Battle final : NetScene {
    Battle() { bFightScene = true; }
    void showQueueLayer() override { add<Node>().name = "queue"; }
};

// A logged-in player with 100 diamonds, and a purchase that costs 10 and answers with its own fields.
struct Road : TestStage {
    explicit Road(const Options& options = {}) : TestStage(account().coin(100), options) {
        // The reply repeats the request's fields, so a test can see how they came through the
        // encoding, and which of several purchases was answered.
        server().serve(buy, [](Call& call) {
            call.account.pay("coin", 10);
            call.result(call.fields);
        });
    }

    static int64_t coin() { return the<UserData>().getUserInfo().coin_; }
    std::string error() { return shows("netConfirm") ? text("netText") : ""; }
    // The fault meets the next `times` requests that reach the server, resends included. On return
    // the purchase has either ended or stands at its error box.
    void buyMeeting(const Fault& fault, int times = 1, const Json& data = {}) {
        server().failNext(fault, times);
        sender.send(buy, data, dear);
        settle();
    }

    Sender sender;
};

// Sends when its button is tapped, and shows the diamonds when the reply has come.
class Shop final : public Layer, public RequestTarget {
    void init() override {
        add<Label>().name = "coin";
        UIButtonEx& button = add<UIButtonEx>("IMGUI/Common/anniu2.png");
        button.name = "buy";
        button.pos = {200, 200};
        button.onClick = [this] { send(buy, {}, dear); };
    }
    void cbRequest(Request, const Json&) override {
        static_cast<Label*>(childByName("coin"))->setText(std::to_string(Road::coin()));
    }
};

// Counts this thread's work only: neither waiting nor what other threads do adds to it.
double cpuSecondsOfThisThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

}  // namespace

TEST(HttpComm, AnAddressHasItsFieldsInOrderAndIsSignedAsSent) {
    Road road;
    // `typed` is already encoded and must go out unchanged, its plus sign being read as a space.
    // In `raw` the signs with a meaning in an address, the space and the control character are
    // escaped, while the Chinese letter stays as it is.
    road.sender.send(buy, {{"typed", "a%E5%85%B3+b"}, {"raw", "R&D #1 100% 关\x7f"}}, dear);
    road.settle();

    const Incoming sent = road.server().takeReceived().at(0);
    const std::string content = R"({"typed":"a%E5%85%B3+b","raw":"R%26D%20%231%20100%25%20关%7F","area_id":"1",)"
                                R"("open_id":"tester","uid":"1000001","platform":"standalone","sig":")" +
                                sent.fields["sig"].toText() +
                                R"(","version":"1.0001","phone_type":"mac","udid":"","client_type":")" +
                                the<MyApp>().ClientType + R"(","shown_coin":100000})";
    const std::string retrytime = fieldOf(parseQuery(sent.target), "retrytime").value_or("");
    EXPECT_THAT(retrytime, MatchesRegex("17672400[0-9]{2}")) << "counted on from the clock";
    // The signature is the first 10 digits of an MD5 over method, content and key. The two times
    // lie outside it, so a change to them leaves it the same.
    EXPECT_EQ(sent.target,
              "/api/?method=buy.buy_gold&content=" + content + "&timestamp=1767240000&retrytime=" + retrytime +
                  "&signature=" + md5Hex("method=buy.buy_gold&content=" + content + DEFAULT_SIGN_KEY).substr(0, 10));
    EXPECT_THAT(sent.fields["sig"].toText(), MatchesRegex("[0-9a-z]{33}"));
    EXPECT_EQ(road.sender.result["typed"].toText(), "a关 b");
    EXPECT_EQ(road.sender.result["raw"].toText(), "R&D #1 100% 关\x7f");
    // The log may name the method, but neither the player's id nor the encoded content.
    EXPECT_THAT(road.log(), testing::AllOf(HasSubstr("buy.buy_gold"), Not(HasSubstr("tester")), Not(HasSubstr("%E5"))));
}

TEST(HttpComm, EachKindOfRequestTakesItsOwnWay) {
    Road road;
    road.server().serve(Req::KREQ_ChargeApple, [](Call& call) { call.result(call.fields["receipt"]); });
    road.sender.send(Req::KREQNotice);
    road.settle();
    // The receipt holds the very signs that separate fields, so it arrives whole only if it is
    // escaped.
    road.sender.send(Req::KREQ_ChargeApple, {{"receipt", "a&b=c"}});
    road.settle();
    EXPECT_EQ(road.sender.result.toText(), "a&b=c");
    // Nothing is expected to listen there, so the login arrives only if it does not go by this
    // address.
    the<MyApp>().LOGICURL = "http://127.0.0.1:1/";
    road.sender.send(Req::KREQLOGIN);
    road.settle();

    const auto sent = road.server().takeReceived();
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_THAT(sent[0].target, testing::StartsWith("/notice/?content={"));
    EXPECT_EQ(sent[1].target, "/charge_apple/?");
    // Retry numbers go up by one from request to request, whatever the kind.
    EXPECT_EQ(sent[1].retrytime, sent[0].retrytime + 1);
    EXPECT_THAT(sent[2].target, testing::StartsWith("/login/?content={"));
}

TEST(HttpComm, TheSenderHearsLastWhenTheClientIsIdleAndMaySendAgain) {
    struct Chain : RequestTarget {
        std::vector<int64_t> coins;
        void cbRequest(Request, const Json&) override {
            // The flags must be down before the sender hears, or the purchase sent from inside
            // this callback would meet a busy client.
            EXPECT_FALSE(the<HttpComm>().getIsHttpBusy() || the<HttpComm>().isHttpConn);
            coins.push_back(Road::coin());
            if (coins.size() < 3) send(buy, {}, dear);
        }
    } chain;
    Road road;
    chain.send(buy, {}, dear);
    EXPECT_TRUE(the<HttpComm>().getIsHttpBusy() && the<HttpComm>().isHttpConn);
    road.settle();
    // Each purchase takes 10 of the 100, and the new amount is stored before its sender is told.
    EXPECT_THAT(chain.coins, ElementsAre(90, 80, 70));
}

TEST(HttpComm, RepliesGoToTheirOwnSendersOrToNobody) {
    Road road;
    Sender other;
    // Holds both purchases back, so that the notice sent after them can overtake them.
    road.server().fail(buy, Fault::late(1), 2);
    road.sender.send(buy, {{"num", 1}}, dear);
    // This sender is gone at the end of the line. Its purchase is still carried out, which is why
    // 80 are left and not 90, but its reply reaches nobody.
    Sender().send(buy, {}, dear);
    road.frame();
    other.send(Req::KREQNotice);
    EXPECT_TRUE(road.wait(0.5).shows("spinner"));
    EXPECT_THAT(other.succeeded, ElementsAre(Req::KREQNotice));
    EXPECT_THAT(road.sender.succeeded, IsEmpty());
    EXPECT_FALSE(road.settle().shows("spinner"));
    EXPECT_THAT(road.sender.succeeded, ElementsAre(buy));
    EXPECT_EQ(road.sender.result["num"], Json(1));
    EXPECT_EQ(road.savedAccount().amountOf("coin"), 80);
}

TEST(HttpComm, AnEqualRequestIsNotSentWhileTheFirstIsUnderWay) {
    Road road;
    // Equal means the same request with the same data: the second purchase of 1 is held back, the
    // purchase of 2 goes out.
    for (const auto& [num, sends] : {std::pair{1, true}, {1, false}, {2, true}})
        EXPECT_EQ(road.sender.send(buy, {{"num", num}}, dear), sends);
    EXPECT_TRUE(road.sender.isSending(buy) && !Sender().isSending(buy));
    for (int i = 0; i < 2; ++i) road.sender.send(Req::KREQOpenId);
    road.settle();
    // Two purchases and two requests for the open id, which may be repeated while the first is
    // under way.
    EXPECT_EQ(road.server().takeReceived().size(), 4u);

    road.buyMeeting(Fault::httpStatus(502));
    road.sender.send(buy, {}, dear);
    road.settle();
    EXPECT_EQ(road.server().takeReceived().size(), 1u) << "nor while its error waits for an answer";
}

TEST(HttpComm, ASenderReadsWhatItSentWithEachEnd) {
    struct Buyer final : RequestTarget {
        // `sent()` has to give the data of the request that is ending, so the second end reads 2
        // although the first read 1.
        void cbRequest(Request, const Json&) override { ends += "bought " + sent()["num"].toText(); }
        void cbRefused(Request) override { ends += ", refused " + sent()["num"].toText(); }
        std::string ends;
    } buyer;
    Road road;
    buyer.send(buy, {{"num", 1}}, dear);
    road.settle();
    road.server().failNext(Fault::refuse(11));
    buyer.send(buy, {{"num", 2}}, dear);
    road.settle();
    EXPECT_EQ(buyer.ends, "bought 1, refused 2");
    EXPECT_FALSE(buyer.isSending(buy));
}

TEST(HttpComm, ALostReplyIsResentUnderItsNumberAndPaidOnce) {
    Road road;
    // Three failed tries bring up the error, although the server has carried out the purchase.
    road.buyMeeting(Fault::lostReply(), 3);
    EXPECT_EQ(road.error(), getLanText("exceptMsg1"));
    EXPECT_FALSE(the<HttpComm>().getIsHttpBusy());
    // Pressing the button starts three more tries, two spoilt and one good, which makes the 6
    // received under one number. The server knows the number and charges once, hence 90.
    road.server().failNext(Fault::rubbish(), 2);
    road.tap("netConfirm").settle();

    const auto sent = road.server().takeReceived();
    EXPECT_EQ(std::ranges::count(sent, sent.at(0).retrytime, &Incoming::retrytime), 6);
    EXPECT_THAT(road.sender.succeeded, ElementsAre(buy));
    EXPECT_THAT(road.sender.refused, IsEmpty());
    EXPECT_EQ(Road::coin(), 90);
}

// Each of the first two purchases fails once and succeeds when resent. The third loss in all
// brings up the error at once, so a success in between does not set the count back.
TEST(HttpComm, FailuresOfDifferentRequestsAddUp) {
    Road road;
    road.buyMeeting(Fault::httpStatus(404));
    // A code of 0 without any data counts as a failed try, not as a success.
    road.buyMeeting(Fault::answer(R"({"rc": 0})"));
    EXPECT_EQ(road.sender.succeeded.size(), 2u);
    road.buyMeeting(Fault::lostRequest());
    EXPECT_EQ(road.error(), getLanText("exceptMsg1"));
}

TEST(HttpComm, ASilentServerTimesOut) {
    TestStage stage{{.settings = {.requestTimeout = 0.02}}};
    // Holds its answer back for 60 against a limit of 0.02, so each try ends by the client's own
    // timeout. The sender is already gone, and the error must show all the same.
    const HttpServer silent({.onRequest = [](const auto&) { return HttpServer::Answer{.delay = 60}; }});
    the<MyApp>().INFOURL = silent.address();
    Sender().send(Req::KREQLOGIN);
    stage.waitUntil([&] { return stage.shows("netConfirm"); });
    EXPECT_EQ(stage.text("netText"), getLanText("exceptMsg1"));
}

TEST(HttpComm, SomeRefusalsEndAtOnce) {
    Road road;
    // Code 5 has to come first: it sets the diamonds to 5, and the other codes, which carry their
    // own number as the amount, must leave them there.
    for (const int code : {5, 12, 11, 14}) {
        SCOPED_TRACE(code);
        the<Director>().push<Battle>();
        road.frame();
        const std::string message = formatText("Refused with %d.", code);
        const Json data{{"msg", message}, {"property", {{"coin", code}}}};
        road.buyMeeting(Fault::answer(Json{{"rc", code}, {"data", data}}.dump()));
        // Empties the list as well, so that each round counts only its own refusal.
        EXPECT_THAT(std::exchange(road.sender.refused, {}), ElementsAre(buy));
        EXPECT_EQ(Road::coin(), 5) << "only code 5 merges";
        EXPECT_EQ(road.toasted(message), code != 12);
        EXPECT_FALSE(the<HttpComm>().isHttpConn);
        // Code 12 opens the battle's queue in place of a message.
        EXPECT_EQ(road.wait(5).shows("queue"), code == 12);
        // Codes 11 and 14 leave the battle for the scene below; with 5 and 12 it stays.
        EXPECT_EQ(the<Director>().sceneCount(), code == 11 || code == 14 ? 1u : 2u);
        the<Director>().popToRoot();
    }
    EXPECT_THAT(road.sender.succeeded, IsEmpty());
}

TEST(HttpComm, AnErrorsButtonActsForItsOwnFailure) {
    enum Outcome { resends, leavesBattle, logsInAgain, waitsAtLogon };
    // A code that is a text, or too big for 32 bits, is still a refusal: 4294967296 cut to 32 bits
    // would be 0 and pass for success.
    const std::tuple<Fault, const char*, Outcome> cases[] = {
        {Fault::httpStatus(502), "exceptMsg3", resends},
        {Fault::refuse(3), "Refused.", resends},
        {Fault::answer(R"({"rc": "failed", "data": {"msg": "Refused."}})"), "Refused.", resends},
        {Fault::answer(R"({"rc": 4294967296, "data": {"msg": "Refused."}})"), "Refused.", resends},
        {Fault::httpStatus(500), "ConnectDlgTip1", leavesBattle},
        {Fault::refuse(15), "ConnectDlgTip1", leavesBattle},
        {Fault::refuse(7), "Refused.", leavesBattle},
        {Fault::refuse(20), "HttpCommTip1", logsInAgain},
        {Fault::refuse(30), "HttpCommTip2", waitsAtLogon},
    };
    for (const auto& [fault, text, outcome] : cases) {
        SCOPED_TRACE(fault.code);
        Road road;
        const Weak<Scene> battle = the<Director>().push<Battle>();
        road.frame();
        road.buyMeeting(fault);
        // Another request succeeds while the error is open; neither the text nor the effect of the
        // button may change by it.
        Sender().send(Req::KREQNotice);
        road.settle();
        EXPECT_EQ(road.error(), getLanText(text));
        // While the box is open the request has not ended, so its sender has heard nothing yet.
        EXPECT_THAT(road.sender.refused, IsEmpty());

        road.tap("netConfirm").frame();
        EXPECT_EQ(road.error(), "");
        // Resending ends in success because the fault was used up by the first try. Every other
        // outcome ends the request as refused.
        EXPECT_EQ(road.sender.succeeded.size(), outcome == resends ? 1u : 0u);
        EXPECT_EQ(road.sender.refused.size(), outcome == resends ? 0u : 1u);
        EXPECT_EQ(bool(battle), outcome == resends);
        EXPECT_EQ(the<MyApp>().Game_FirstLogon, outcome == logsInAgain    ? LogonMode::atOnce
                                                : outcome == waitsAtLogon ? LogonMode::waitForButton
                                                                          : LogonMode::launch);
    }
}

TEST(HttpComm, ErrorsWaitTheirTurnAndClosingOneGivesItsRequestUp) {
    Road road;
    int throttleReleases = 0;
    // This handler must be called for a request that is given up too, once for each; otherwise
    // whatever waits for its release would stay blocked.
    the<Replies>().take(road.sender, Merge::mapThrottle, [&](const Json&) { ++throttleReleases; });
    road.buyMeeting(Fault::refuse(3, "First."), 1, {{"num", 1}});
    road.buyMeeting(Fault::refuse(7, "Second."), 1, {{"num", 2}});
    EXPECT_EQ(road.error(), "First.");
    road.tap("netClose").settle();
    EXPECT_EQ(road.sender.refused.size(), 1u);
    EXPECT_EQ(road.error(), "Second.");
    road.tap("netConfirm").settle();
    EXPECT_EQ(road.sender.refused.size(), 2u);
    EXPECT_FALSE(the<HttpComm>().isHttpConn);
    // Neither button has resent anything: closing gives the first up, and confirming a refusal of
    // code 7 gives up the second.
    EXPECT_EQ(road.server().takeReceived().size(), 2u);
    EXPECT_EQ(throttleReleases, 2);
}

TEST(HttpComm, LeavingASceneGivesUpTheShownErrorAndCarriesTheRestOn) {
    struct TidyScene final : Scene {
        void onExit() override { the<HttpComm>().removeDlg(); }
    };
    for (const bool callsRemoveDlg : {false, true}) {
        Road road;
        // Such a scene removes the error box itself while it is left, and the requests must end
        // just as they do without that.
        if (callsRemoveDlg) the<Director>().push<TidyScene>();
        road.frame();
        road.buyMeeting(Fault::refuse(3, "Shown."), 1, {{"num", 1}});
        road.buyMeeting(Fault::refuse(3, "Waiting."), 1, {{"num", 2}});
        road.server().failNext(Fault::late(5));
        // Still under way when the scene changes, so it has to be carried over along with the
        // waiting error.
        road.sender.send(buy, {{"num", 3}}, dear);
        Scene& next = the<Director>().push<Scene>();
        road.wait(0.5);
        // Only the error on screen belonged to the scene that was left; the second now shows in
        // the new one.
        EXPECT_EQ(road.sender.refused.size(), 1u);
        EXPECT_EQ(road.error(), "Waiting.");

        road.tap("netClose").wait(1);
        EXPECT_FALSE(the<HttpComm>().isHttpConn);
        the<Director>().pop(next);
        // Going back must not bring up a box that has been dealt with.
        EXPECT_FALSE(road.settle().shows("netBox"));
        EXPECT_EQ(road.sender.refused.size(), 2u);
        EXPECT_EQ(road.sender.result["num"], Json(3));
    }
}

TEST(HttpComm, OnABadLineEveryRequestEndsOnceAndNoneIsPaidTwice) {
    constexpr int purchases = 100;
    Road road;
    // Counts the purchases by their number, so one carried out twice shows as 2.
    road.server().serve(buy, [](Call& call) { ++call.account.today[call.fields["num"].toText()]; });
    // Half of the requests meet one of these faults. They cover refusals with and without a box,
    // broken and late answers, and losses on the way there and on the way back.
    road.server().failShare(0.5, 7,
                            {Fault::refuse(5), Fault::refuse(7), Fault::refuse(3), Fault::httpStatus(502),
                             Fault::rubbish(), Fault::late(0.4), Fault::lostRequest(), Fault::lostReply()});
    Random player(3);
    const auto answerError = [&] {
        if (!road.shows("netConfirm")) return;
        // Presses the close button now and then, but only where the box offers one; an error
        // without it has to be confirmed.
        road.tap(player.chance(0.3) && !road.get("netClose").children().empty() ? "netClose" : "netConfirm");
    };
    std::vector<Sender> senders(purchases);
    for (int num = 0; num < purchases; ++num) {
        senders[num].send(buy, {{"num", num}}, dear);
        if (player.chance(0.1)) the<Director>().replace<Scene>();
        road.frames(int(player.between(0, 3)));
        answerError();
    }
    // Answering one error may bring up the next or start a resend, so the stage settles before
    // each look.
    for (road.settle(); road.shows("netConfirm"); road.settle()) answerError();

    Amounts paid = road.savedAccount().today;
    size_t refusals = 0;
    for (int num = 0; num < purchases; ++num) {
        refusals += senders[num].refused.size();
        EXPECT_EQ(senders[num].succeeded.size() + senders[num].refused.size(), 1u) << num;
        // A purchase that succeeded must have been carried out exactly once. A refused one may
        // stand at 0, or at 1 if the server acted and the answer was lost.
        EXPECT_THAT(paid[std::to_string(num)], testing::AnyOf(1, senders[num].succeeded.size())) << num;
    }
    // Guards the test itself: with hardly any refusals it would prove little.
    EXPECT_GT(refusals, 10u);
    EXPECT_FALSE(the<HttpComm>().isHttpConn);
}

TEST(HttpComm, AQuietPollShowsOnlyItsErrors) {
    Road road;
    road.server().failNext(Fault::httpStatus(502));
    road.sender.send(Req::MainCheckPfDefine);
    // The poll makes the client busy without raising `isHttpConn`.
    EXPECT_TRUE(the<HttpComm>().getIsHttpBusy());
    EXPECT_FALSE(the<HttpComm>().isHttpConn);
    road.settle();
    EXPECT_EQ(road.error(), getLanText("exceptMsg3"));
}

TEST(HttpComm, RepeatedOpenIdRequestsShowOneErrorAndNoneCountsOnceTheLoginIsSent) {
    Road road;
    // Four faults: two for the pair sent together, two for the first rounds of the loop. The third
    // round gets through and takes the open box away.
    road.server().failNext(Fault::httpStatus(502), 4);
    for (int i = 0; i < 2; ++i) road.sender.send(Req::KREQOpenId);
    // Two requests have failed, yet closing one box leaves none behind.
    EXPECT_FALSE(road.settle().tap("netClose").shows("netBox"));
    for (int i = 0; i < 3; ++i) {
        road.sender.send(Req::KREQOpenId);
        EXPECT_EQ(road.settle().shows("netBox"), i < 2);
    }
    EXPECT_EQ(road.sender.refused.size(), 4u) << "also those whose error was never answered";

    road.sender.send(Req::KREQOpenId);
    // Set while the request is under way, so its reply comes too late: the one success counted
    // below is from the loop.
    the<Session>().ReCallOpenId = true;
    road.settle();
    EXPECT_EQ(road.sender.succeeded.size(), 1u);
    EXPECT_FALSE(the<HttpComm>().isHttpConn);
}

TEST(HttpComm, AReplyWithoutACodeIsASuccessAndBringsTimeAndNotice) {
    Road road;
    // The refusal comes first, so that its code would show up if it were kept for the next reply,
    // which has none.
    road.buyMeeting(Fault::refuse(11));
    road.buyMeeting(
        Fault::answer(R"({"server_now": "1000", "data": {"msgEx": "Well met.", "next_red_gift_time": 7}})"));
    EXPECT_THAT(road.sender.succeeded, ElementsAre(buy));
    EXPECT_TRUE(road.toasted("Well met."));
    EXPECT_NEAR(double(the<ServerClock>().getTimeStamp()), 1000, 1);
    EXPECT_EQ(the<ServerClock>().getRedGiftTime(), 7);
}

TEST(HttpComm, AReplyIsDroppedOnlyForAHotUpdateThatStarts) {
    // Only Android with a version in the block restarts. A block without one, or a desktop, lets
    // the reply through as usual.
    const std::tuple<TargetSystem, Json, bool> cases[] = {
        {TargetSystem::android, 2, true}, {TargetSystem::android, {}, false}, {TargetSystem::desktop, 2, false}};
    for (const auto& [system, version, restarts] : cases) {
        Road road;
        the<MyApp>().pTag = system;
        const Weak<HttpComm> client = the<HttpComm>();
        const Json block{{"package_url", "http://127.0.0.1:1/"}, {"package_verison", version}};
        road.server().failNext(Fault::answer(Json{{"package_version", block}, {"data", Json::object()}}.dump()));
        road.sender.send(buy, {}, dear);
        road.frame();
        // A restart replaces the client, so the weak pointer is empty just when the update has
        // started.
        EXPECT_EQ(!client, restarts);
        EXPECT_EQ(road.sender.succeeded.empty(), restarts);
        // Even then the request ends properly: its sender is told of a refusal.
        EXPECT_EQ(road.sender.refused.empty(), !restarts);
    }
}

TEST(HttpComm, AnOutdatedClientIsSentToTheNewVersion) {
    Road road;
    road.buyMeeting(Fault::answer(R"({"rc": 99, "data": {"app_url": "https://example.org/new"}})"));
    // The message comes as the system's own alert and not in the game's box, and the spinner stays
    // up until it is pressed.
    EXPECT_EQ(road.host().alerts.at(0).message, getLanText("HttpCommTip4"));
    EXPECT_TRUE(road.shows("spinner"));
    road.host().pressAlertButton(0);
    EXPECT_FALSE(road.frame().shows("spinner"));
    EXPECT_THAT(road.host().openedUrls, ElementsAre("https://example.org/new"));
    EXPECT_THAT(road.sender.refused, ElementsAre(buy));
}

TEST(HttpComm, RetryNumbersNeverRepeatAfterTheGameIsKilledAndStartedAgain) {
    const TempFolder device;
    std::string settingsAtTheKill = "{}";
    for (const int64_t coin : {90, 80, 70}) {
        // Puts back the settings as they were at the kill, which is all that the new start knows
        // of earlier numbers.
        device.write("data/settings.json", settingsAtTheKill);
        Road road{{.stage = {.writable = device / "data"}}};
        road.sender.send(buy, {}, dear);
        // Read between sending and the reply, so the number must already be stored when the
        // request leaves. If one were used twice, the server would take the purchase for a resend
        // and the diamonds would not fall by 10.
        settingsAtTheKill = readFile(device / "data/settings.json").value();
        road.settle();
        EXPECT_EQ(Road::coin(), coin);
    }
}

TEST(HttpComm, TheLoginsRepliesReachTheirStores) {
    Road road;
    road.server().withWorld([](World& world) {
        world.content.replaceTable("newconfig", "{}");
        world.content.replaceOwn("events", Json::parse(R"({"lucky_wheel": {}})"));
    });
    int refreshes = 0;
    // Each of the two replies tells the listeners once, which makes the 2 below.
    the<MyApp>().UserInfo.listen(road.sender, [&] { ++refreshes; });
    road.sender.send(Req::KREQCONFIGLIST);
    road.sender.send(Req::MainActivesTime);
    road.settle();
    EXPECT_EQ(the<Session>().CDNUrl, road.server().address() + "config/");
    // Only the table that the test has given the server is listed; the ones that the client
    // already has are not.
    EXPECT_THAT(the<CfgListData>().getNeedUpdateList(), ElementsAre("newconfig"));
    EXPECT_TRUE(the<UserData>().checkLuckyWheel());
    EXPECT_EQ(refreshes, 2);
}

TEST(HttpComm, ARequestLeavesWithTheTapAndItsReplyIsOnScreenAFrameLater) {
    Road road;
    road.add<Shop>();
    road.settle().press(Stage::middleOf(road.get("buy")));
    // Lifting the finger completes the tap, and the button's handler sends within this very call.
    the<Input>().fingerUp(the<Input>().lastTouch());

    // No frame is played meanwhile, so nothing but the tap itself can have sent it.
    const Clock real;
    // Waits in real time, at most 30 seconds, since the stage's clock stands still without frames.
    for (const double deadline = real.steady() + 30; road.server().takeReceived().empty(); std::this_thread::yield())
        ASSERT_LT(real.steady(), deadline);
    // This one frame has to take in the reply, store the amount and set the label.
    EXPECT_EQ(road.frame().text("coin"), "90");
}

// The limit is far above what an optimised build needs, and is also met under the sanitizers.
TEST(HttpComm, ARoundCostsTheClientUnderFiveMilliseconds) {
    Road road;
    road.add<Shop>();
    // The cheapest of ten rounds counts, so that a single round disturbed from outside does not
    // fail the test.
    double cheapest = 1;
    for (int round = 0; round < 10; ++round) {
        const double before = cpuSecondsOfThisThread();
        road.get<Button>("buy").triggerTouch();
        road.frame();
        cheapest = std::min(cheapest, cpuSecondsOfThisThread() - before);
    }
    // Ten rounds at 10 each use up the 100, which proves that every round measured was a whole
    // purchase.
    EXPECT_EQ(road.text("coin"), "0");
    EXPECT_LT(cheapest, 0.005);
    std::printf("a round costs %.3f ms\n", cheapest * 1000);
}
