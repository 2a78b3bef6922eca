/*
 * Sends requests through the engine's Http to an HttpServer in the same process and checks what
 * comes back, when, and to whom. The query of each request tells the server how to answer: with a
 * status, a delay, a size, raw bytes or a dropped connection. Replies are handled in the stage's
 * frames and gathered in replies, so a test has to let frames pass, as settle does, before it
 * looks there.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/net/Http.h"
#include "server/net/HttpServer.h"
#include "stage/Mutations.h"
#include "stage/Stage.h"

namespace {

using namespace std::chrono_literals;
using Answer = HttpServer::Answer;

struct HttpTest : testing::Test {
    Stage stage;
    std::atomic<int> served = 0;
    // The query chooses the answer. Without a choice the request is echoed.
    HttpServer server{{.onRequest = [this](const HttpServer::Request& request) -> Answer {
        ++served;
        const QueryFields fields = parseQuery(request.query());
        // The first field found decides. A status that is no number makes stoi throw, which is how
        // a test gets a 500 from a failing handler.
        if (const auto status = fieldOf(fields, "status")) return {.status = std::stoi(*status), .body = "sorry"};
        if (const auto delay = fieldOf(fields, "delay")) return {.body = "late", .delay = std::stod(*delay)};
        if (const auto size = fieldOf(fields, "size")) return {.body = std::string(std::stoul(*size), 'x')};
        if (const auto raw = fieldOf(fields, "raw")) return {.body = *raw, .kind = Answer::raw};
        if (fieldOf(fields, "drop")) return {.kind = Answer::drop};
        return {.body = request.method + " " + request.target + " " + request.body};
    }}};
    std::vector<Http::Reply> replies;

    // A url without a scheme is taken as a path on the test's server. onDone is overwritten here,
    // so a test with a handler of its own must go to Http directly; onProgress is left as it is.
    void send(Http::Request request, Owner owner = {}) {
        if (request.url.find("://") == request.url.npos) request.url.insert(0, server.address());
        request.onDone = [this](const Http::Reply& reply) { replies.push_back(reply); };
        the<Http>().send(owner ? owner : stage.scene(), std::move(request));
    }
    void settle() {
        stage.waitUntil([] { return the<Http>().underWay() == 0; });
    }
    Http::Reply fetch(Http::Request request) {
        replies.clear();
        send(std::move(request));
        settle();
        EXPECT_EQ(replies.size(), 1);
        return replies.at(0);
    }
    static std::string raw(std::string_view bytes) { return "?raw=" + percentEncode(bytes); }
};

TEST_F(HttpTest, AQueryTravelsAsItIsAndAFormEncoded) {
    const std::string target = R"(api/?method=a.b&content={"n":"关\"+%41","d":[1,"../"]}&&signature=0f)";
    EXPECT_EQ(fetch({target}).body, "GET /" + target + " ");
    // A space, a # or a line break would end the target or the request line early, so these are
    // encoded, while the colon stays. The echo puts a space before the body, hence the one at the
    // end.
    EXPECT_EQ(fetch({"?say=a b#1\r\nX: y"}).body, "GET /?say=a%20b%231%0D%0AX:%20y ");
    EXPECT_EQ(fetch({"pay/?", QueryFields{{"content", "{+&}"}, {"n", "1"}}}).body,
              "POST /pay/? content=%7B%2B%26%7D&n=1");
}

TEST_F(HttpTest, ARequestLeavesAtOnceAndItsReplyIsHandledInTheNextFrame) {
    for (size_t count : {1, 2}) {  // on a new connection, then on the kept one
        send({"?size=20000"});
        // No frame runs while this waits, so the request must have left without one.
        for (int waited = 0; served < int(count) && waited < 10'000; ++waited) std::this_thread::sleep_for(1ms);
        ASSERT_EQ(served, count);
        for (int waited = 0; the<Http>().unanswered() > 0 && waited < 10'000; ++waited)
            std::this_thread::sleep_for(1ms);
        // The answer has arrived, since nothing is unanswered, but its handler has to wait for the
        // next frame.
        EXPECT_EQ(replies.size(), count - 1);
        stage.frame();
        EXPECT_EQ(replies.size(), count);
    }
}

TEST_F(HttpTest, TellsAStatusFromNoAnswer) {
    const TempFolder folder;
    const std::string file = "file://" + folder.write("secret", "!").string();
    const std::string nobody = "http://127.0.0.1:1/";
    // Status 0 means that no usable answer came: a refused redirect, a body of 4 bytes where 9
    // were promised, a timeout, a folder that is not there. The file behind the file address does
    // exist, so it is the kind of address that fails.
    const std::pair<Http::Request, int> cases[]{
        {{"?status=502"}, 502},
        {{"?status=throws"}, 500},
        {{raw("HTTP/1.1 302 Found\r\nLocation: /?status=404\r\nConnection: close\r\n\r\n")}, 404},
        {{raw("HTTP/1.1 302 Found\r\nLocation: " + file + "\r\n\r\n")}, 0},
        {{raw("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf")}, 0},
        {{.url = "?delay=60", .timeout = 0.05}, 0},
        {{.url = "?size=0", .saveTo = folder / "no/such/folder"}, 0},
        {{"?drop"}, 0},
        {{nobody}, 0},
        {{file}, 0},
    };
    for (const auto& [request, status] : cases) {
        const Http::Reply reply = fetch(request);
        EXPECT_EQ(reply.status, status) << request.url;
        EXPECT_EQ(reply.error.empty(), status != 0) << request.url;
        EXPECT_TRUE(status != 0 || reply.body.empty()) << request.url;
    }
}

TEST_F(HttpTest, RequestsOvertakeEachOtherAndEndWithTheirOwner) {
    Node &removed = stage.add<Node>(), &impatient = stage.add<Node>();
    send({"?delay=60"}, removed);
    send({"?status=201"}, impatient);
    send({"?status=202"});
    EXPECT_EQ(the<Http>().underWay(), 3);
    the<Http>().abort(impatient);
    // The reply with 202 overtakes the one delayed by 60 seconds. That one is then all that is
    // under way, as abort has already ended the request of impatient.
    stage.waitUntil([&] { return !replies.empty(); });
    EXPECT_EQ(the<Http>().underWay(), 1);
    removed.remove();
    EXPECT_EQ(the<Http>().underWay(), 0);
    stage.frames(3);
    EXPECT_THAT(replies, testing::ElementsAre(testing::Field(&Http::Reply::status, 202)));
}

TEST_F(HttpTest, AHandlerMaySendAndThrow) {
    the<Http>().send(stage.scene(), {.url = server.address(), .onDone = [&](const Http::Reply&) {
                                         send({"?status=201"});
                                         throw std::runtime_error("bad handler");
                                     }});
    // The request sent by the handler counts as under way too, so this waits for its reply,
    // although the handler threw after sending it.
    settle();
    EXPECT_EQ(replies.size(), 1);
    EXPECT_THAT(stage.takeErrors(), testing::ElementsAre(testing::HasSubstr("bad handler")));
}

TEST_F(HttpTest, ALargeBodyComesWithProgressAndPastAnyProxy) {
    std::vector<std::pair<int64_t, int64_t>> steps;
    // Nobody listens on port 1, so the request would fail if it heeded this variable.
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    const auto reply = fetch({.url = "?size=20000000",
                              .onProgress = [&](int64_t bytes, int64_t total) { steps.emplace_back(bytes, total); }});
    unsetenv("http_proxy");
    EXPECT_EQ(reply.body.size(), 20'000'000);
    ASSERT_GT(steps.size(), 1);
    EXPECT_TRUE(std::ranges::is_sorted(steps));
    EXPECT_EQ(steps.back(), std::pair(int64_t(20'000'000), int64_t(20'000'000)));
}

TEST_F(HttpTest, EveryDamagedAnswerEndsOnceWithAStatusOrAnError) {
    size_t sent = 0;
    for (const char* sample : {"HTTP/1.1 200 OK\r\nContent-Length: 8\r\nConnection: close\r\n\r\n{\"rc\":0}",
                               "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\n{\"r\r\n1\r\nc\r\n0\r\n\r\n"})
        for (const std::string& answer : mutationsOf(sample, 1000)) {
            send({raw(answer)});
            // Settling after every 20 keeps no more than that many requests under way at once.
            if (++sent % 20 == 0) settle();
        }
    // Equal counts show that no request was lost and none was reported twice.
    ASSERT_EQ(replies.size(), sent);
    for (const Http::Reply& reply : replies) ASSERT_NE(reply.status >= 200, !reply.error.empty());
    EXPECT_TRUE(fetch({"?size=1"}).ok());
}

TEST_F(HttpTest, TheServerTakesAGivenPortOnlyWhenItIsFree) {
    EXPECT_THROW(HttpServer({}, server.port()), std::runtime_error);
    // This server is gone at the end of the statement, and its port must be free to take again at
    // once.
    const int free = HttpServer({}).port();
    EXPECT_EQ(HttpServer({}, free).port(), free);
}

}  // namespace
