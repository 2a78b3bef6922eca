/*
 * Talks to a real HttpServer over loopback sockets and checks that slow work, callers who do not
 * read, large messages and many idle connections do not harm the others. Caller speaks plain HTTP
 * and Talker speaks WebSocket, both blocking in the test's thread while the server answers from
 * another. FewFiles lowers the process's limit on open files for as long as it lives.
 */
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <unistd.h>

#include <future>

#include "server/net/HttpServer.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using namespace std::chrono_literals;
using Answer = HttpServer::Answer;
using Error = boost::system::error_code;
using Tcp = asio::ip::tcp;

// A connection of its own, as a program opens it that is no game.
class Caller {
public:
    explicit Caller(const HttpServer& server) : stream_("127.0.0.1", std::to_string(server.port())) {
        // Set once, this bounds all that the caller does: if the server never answers, reading
        // fails after 20 seconds and the test does not hang.
        stream_.expires_after(20s);
    }

    void ask(const std::string& path) { stream_ << "GET " << path << " HTTP/1.1\r\n\r\n" << std::flush; }
    std::string answer() {
        std::string status, line;
        size_t length = 0;
        std::getline(stream_, status);
        // getline leaves the carriage return on the line, so the empty line that ends the headers
        // reads as "\r".
        while (std::getline(stream_, line) && line != "\r")
            if (line.starts_with("Content-Length: ")) length = std::stoul(line.substr(16));
        std::string body(length, ' ');
        stream_.read(body.data(), std::ssize(body));
        return body.empty() ? status.substr(0, status.find('\r')) : body;
    }

private:
    Tcp::iostream stream_;
};

class Talker {
public:
    explicit Talker(const HttpServer& server) {
        stream_.next_layer().connect({asio::ip::address_v4::loopback(), uint16_t(server.port())});
        stream_.handshake("127.0.0.1", "/");
    }

    bool say(std::string_view text) {
        Error error;
        stream_.write(asio::buffer(text), error);
        return !error;
    }
    // Gives the size of the next whole message, or 0 once the connection has failed or been
    // closed.
    size_t hear() {
        beast::flat_buffer buffer;
        Error error;
        return stream_.read(buffer, error);
    }

private:
    asio::io_context context_;
    beast::websocket::stream<Tcp::socket> stream_{context_};
};

// So many more files than are open now may be.
class FewFiles {
public:
    explicit FewFiles(int more) {
        getrlimit(RLIMIT_NOFILE, &usual_);
        // dup returns the lowest free descriptor, and the limit is one above the highest allowed,
        // so next + more leaves room for that many. Only the soft limit sinks, since a lowered
        // hard limit could not be raised again by an ordinary user.
        const int next = dup(0);
        close(next);
        const rlimit few{rlim_t(next + more), usual_.rlim_max};
        setrlimit(RLIMIT_NOFILE, &few);
    }
    ~FewFiles() { setrlimit(RLIMIT_NOFILE, &usual_); }

private:
    rlimit usual_{};
};

}  // namespace

TEST(HttpServer, LetsNobodyWaitForWorkThatIsDoneAside) {
    std::promise<void> done;
    const HttpServer server({.onRequest = [&](const HttpServer::Request& request) -> Answer {
        if (request.target == "/quick") return {.body = "quick"};
        if (request.target == "/failing")
            return {.work = [] { throw std::runtime_error("no such file"); }, .then = [] { return Answer{}; }};
        return {.work = [&] { done.get_future().wait(); }, .then = [] { return Answer{.body = "slow"}; }};
    }});
    Caller first(server), second(server), third(server);
    first.ask("/slow");
    second.ask("/failing");
    third.ask("/quick");
    // The slow work is still waiting for done here. If it held up the server's thread, this answer
    // would not come.
    EXPECT_EQ(third.answer(), "quick");
    done.set_value();
    EXPECT_EQ(first.answer(), "slow");
    // The exception becomes a 500 without a body, so answer falls back to the status line.
    EXPECT_EQ(second.answer(), "HTTP/1.1 500 Internal Server Error");
}

TEST(HttpServer, CutsOffWhoeverNeverReadsAndWhoeverSendsTooMuch) {
    std::atomic<int> heard = 0, ended = 0;
    const HttpServer server({.onOpen = [](const auto&) {},
                             .onMessage =
                                 [&](const auto& peer, const std::string& text) {
                                     ++heard;
                                     peer->send(std::string(text == "all" ? 10'000'000 : 200'000, 'x'));
                                 },
                             .onClose = [&](const auto&) { ++ended; }},
                            0, 1000);
    Talker patient(server);
    patient.say("all");
    patient.say("more");
    EXPECT_EQ(patient.hear(), 10'000'000u) << "one large frame is no reason";
    EXPECT_EQ(patient.hear(), 200'000u);

    Talker deaf(server);
    // Each message asks for 200'000 bytes that are never read, up to 200 MB in all. The loop stops
    // early when the server has cut the connection and writing fails.
    for (int said = 0; said < 1000 && deaf.say("?");) ++said;
    for (int waited = 0; ended == 0 && waited < 10'000; ++waited) std::this_thread::sleep_for(1ms);
    EXPECT_EQ(ended, 1);

    heard = 0;
    Talker loud(server);
    loud.say(std::string(1001, 'x'));
    EXPECT_EQ(loud.hear(), 0u);
    EXPECT_EQ(heard, 0);
}

TEST(HttpServer, LeavesFilesForOthersAndServesAgainOnceConnectionsEnd) {
    const HttpServer server({.onRequest = [](const auto&) { return Answer{.body = "here"}; }});
    const FewFiles few(140);
    asio::io_context context;
    std::vector<Tcp::socket> silent;
    // Each connection needs two descriptors in this process, one at either end, so 70 would use up
    // all 140. The system completes a connect before the server accepts it, so these succeed even
    // when the server holds back. It must do so for the open below to find a descriptor.
    for (int i = 0; i < 70; ++i)
        silent.emplace_back(context).connect({asio::ip::address_v4::loopback(), uint16_t(server.port())});
    std::this_thread::sleep_for(300ms);
    const int file = open("/dev/null", O_RDONLY);
    EXPECT_GE(file, 0);
    close(file);
    silent.clear();
    Caller next(server);
    next.ask("/");
    EXPECT_EQ(next.answer(), "here");
}
