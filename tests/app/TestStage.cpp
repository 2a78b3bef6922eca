/*
 * Runs the app on a stage, against a server in the same process. The constructors fix the order:
 * app and session, then the tables, then the player's account on the server, and the login last.
 * Time steps wait in passTime until the server's answers are in, so results don't hang on the
 * machine's speed. Toasts and sent requests are gathered in members that outlast the frame, which
 * toasted, takeSent and lastSent then search.
 */
#include "app/TestStage.h"

#include <gtest/gtest.h>

#include <thread>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Social/WebSocketProxy.h"
#include "app/Graduate.h"
#include "app/LoadFile.h"
#include "app/Network/HttpComm.h"
#include "app/Network/Replies.h"
#include "app/Screens/Blemishes.h"
#include "app/scenes/UI/Login/LoginChain.h"
#include "engine/draw/Pictures.h"
#include "engine/net/Http.h"
#include "engine/text/Label.h"
#include "server/Call.h"
#include "server/services/ServedTables.h"

namespace {

constexpr char testersOpenId[] = "tester";

// The test's changes come after graduate, so they override what it has set. They work on a local
// copy, which is why keep has to be last. An account that is already there stays as it was saved,
// and the changes are not applied again.
void createTester(World& world, const TestAccount& player, int64_t now) {
    if (world.accounts.find(testersOpenId, "1")) return;  // a stage on an earlier one's files
    Account account = world.accounts.draft(testersOpenId, "1", world.content, now);
    graduate(account, world.content);
    player.applyTo(account, world.content);
    world.accounts.keep(account);
}

// Read once for all tests: a `Json` never changes.
const std::vector<Json::Member>& shippedTables() {
    static const std::vector<Json::Member> read = [] {
        const ServedTables served;
        std::vector<Json::Member> tables;
        for (const auto& [name, digest] : served.checkList().members())
            tables.push_back({name, *Json::read(served.text(name).value(), name)});
        return tables;
    }();
    return read;
}

// The tables, and the made-up lords whom every login meets: alike on each server of this process, so read and made
// once.
struct Shipped {
    Content content;
    Inhabitants inhabitants;
};
// Empty until the first stage with a player has logged in. From then on server() copies from it.
std::optional<Shipped>& shippedWorld() {
    static std::optional<Shipped> shipped;
    return shipped;
}

// Knows whether its latest request has succeeded.
struct LoginRoad final : RequestTarget {
    void cbRequest(Request request, const Json&) override { answered = request; }

    std::optional<Request> answered;
};

void collect(Node& node, std::vector<Node*>& nodes) {
    nodes.push_back(&node);
    for (const auto& child : node.drawOrder()) collect(*child, nodes);
}

}  // namespace

TestStage::TestStage(const Options& options) : Stage(options.stage) {
    the<Pictures>().lazy = true;
    if (options.beforeApp) options.beforeApp();
    Callback<const std::string&>& onError = the<Director>().onError;
    // Copied before the app is built, because onError is a reference and may hold the app's own
    // handler afterwards. The lambda below calls both, the earlier one first.
    const auto failTest = onError;
    game_.add<MyApp>(options.settings).newSession();
    onError = [failTest, appsHandler = onError](const std::string& error) {
        failTest(error);
        appsHandler(error);
    };
    loadData();
}

void TestStage::loadData() {
    LoadFile::requireDataLoad(the<Session>());
    for (const auto& [name, table] : shippedTables()) the<ConfigFunc>().setConfig(name, table);
    bindTables();
}

void TestStage::setTable(std::string_view name, std::string_view json) {
    the<ConfigFunc>().setConfig(name, *Json::read(json, name));
    bindTables();
}

TestStage::TestStage(const TestAccount& player, const Options& options) : TestStage(options) {
    server().withWorld([&](World& world) { createTester(world, player, int64_t(clock().now())); });
    logIn();
    // Taken within the constructor, before a test's body can change the world's content, so later
    // stages start from the unchanged tables.
    if (!shippedWorld())
        shippedWorld() = server().withWorld([](World& world) { return Shipped{world.content, world.inhabitants}; });
}

// The start scene's road, without its looks and without reading the tables anew.
void TestStage::logIn() {
    the<UserData>().getUserInfo().openid_ = testersOpenId;
    LoginRoad road;
    // The road keeps the last request that succeeded, so a failed one shows as a difference: when
    // the login fails, `answered` still holds the open id's request, and this throws with the log.
    const auto ask = [&](Request request) {
        LoginChain::send(road, request);
        frame(0);
        if (road.answered != request) throw std::runtime_error("the login failed:\n" + log());
    };
    ask(Req::KREQOpenId);
    ask(Req::KREQLOGIN);
    std::ranges::for_each(LoginChain::steps(), ask);
    LoginChain::finish();
    // Drops the login's own requests, so that noteSent begins with what the test causes.
    server().takeReceived();
}

void TestStage::logInAgain() {
    the<MyApp>().startOver([] { return make<Scene>(); });
    frame(0);
    while (server().repliesHeldBack() > 0) frame();  // with the former session's, the login's would count as late, too
    // The tables are set on the new session before the login, the same order as in the
    // constructors.
    loadData();
    logIn();
}

GameServer& TestStage::server() {
    if (server_) return *server_;
    // The clock is captured by reference, so the server's time moves along with passTime. It signs
    // with the app's own key, and the fixed seed makes its chances repeat from run to run.
    server_.emplace(GameServer::Options{.saves = the<Files>().writable() / "accounts",
                                        .signKey = the<MyApp>().settings.signKey,
                                        .now = [&clock = clock()] { return clock.now(); },
                                        .seed = 1});
    // Any test fails in which a request takes diamonds without having said what price was shown.
    // One that asks the server without a screen can pass anyPrice.
    server_->withWorld([](World& world) {
        world.onUnsaidPrice = [](std::string_view method, int64_t taken) {
            ADD_FAILURE() << method << " has taken " << taken << " diamonds, and didn't say what its tap showed";
        };
    });
    if (const auto& shipped = shippedWorld())
        server_->withWorld([&](World& world) {
            world.content = shipped->content;
            world.inhabitants = shipped->inhabitants;
        });
    // Sends the app to this server, so server() has to be called before the login's first request,
    // as the constructor with a player does.
    the<MyApp>().INFOURL = server_->address();
    return *server_;
}

Account TestStage::savedAccount() {
    return server().withWorld(
        [](World& world) { return world.accounts.byUid().at(the<UserData>().getUserInfo().uid_); });
}

int64_t TestStage::savedCount(std::string_view stuffId) {
    return savedAccount().countOf(stuffId);
}

bool TestStage::waitsForServer() {
    return the<HttpComm>().getIsHttpBusy();
}

// Waits first, so that requests still on their way are counted. A resend carries the retrytime of
// the first attempt, so the set refuses it, and requests the server has no number for are skipped.
void TestStage::noteSent() {
    awaitServer();
    for (const Incoming& in : server().takeReceived())
        if (in.request && retryNumbers_.insert(in.retrytime).second) sent_.push_back({*in.request, in.fields});
}

std::vector<TestStage::Sent> TestStage::takeSent() {
    noteSent();
    // Only the index moves, and the entries stay for lastSent. With five noted and three taken,
    // this returns the fourth and fifth and leaves the index at 5.
    return {sent_.begin() + long(std::exchange(sentTaken_, sent_.size())), sent_.end()};
}

Json TestStage::lastSent(Request request) {
    noteSent();
    const auto latest =
        std::find_if(sent_.rbegin(), sent_.rend(), [&](const Sent& one) { return one.request == request; });
    return latest == sent_.rend() ? Json() : latest->fields;
}

std::vector<std::string> TestStage::blemishes() {
    return blemishesOf(scene());
}

void TestStage::merge(std::string_view data, Request request) {
    the<Replies>().succeed(request, *Json::read(data, "the reply"));
}

bool TestStage::toasted(std::string_view text) {
    noteToasts();
    return toasts_.contains(text);
}

// Looks at the labels directly inside the scene's children named "toast", no deeper. passTime
// calls it before each step, so a toast that has vanished since is still remembered.
void TestStage::noteToasts() {
    for (const auto& node : scene().drawOrder())
        for (const auto& part : node->drawOrder())
            if (const auto* label = node->name == "toast" ? dynamic_cast<Label*>(part.get()) : nullptr)
                toasts_.insert(label->text());
}

std::vector<Node*> TestStage::allNodes() {
    std::vector<Node*> nodes;
    collect(scene(), nodes);
    return nodes;
}

// The server answers at the time of the request, and lets go of what has become due before the frame is played.
void TestStage::passTime(double dt) {
    noteToasts();
    awaitServer();
    clock().played += dt;
    awaitServer();
}

// Replies held back on purpose don't count: with three requests unanswered and one held back, it
// waits for two. Without a server it returns at once.
void TestStage::awaitServer() {
    while (server_ && (the<Http>().unanswered() > server_->repliesHeldBack() || chatIsUnderWay()))
        std::this_thread::sleep_for(std::chrono::microseconds(100));
}

// Whatever either side has sent over the chat's connection has arrived, so it shows in the same frame on any machine.
bool TestStage::chatIsUnderWay() {
    const auto* chat = theIfAny<WebSocketProxy>();
    const WebSocket* line = chat ? chat->connection() : nullptr;
    // A closed connection carries nothing more, so waiting for the counts to match could go on
    // forever. server_ is used unchecked below, because awaitServer asks only when there is one.
    if (!line || line->traffic().over) return false;
    const auto& [connecting, over, sent, received] = line->traffic();
    return connecting || !server_->chatInStep(the<UserData>().getUserInfo().uid_, received, sent);
}

bool TestStage::busy() {
    return the<Http>().underWay() > 0;
}
