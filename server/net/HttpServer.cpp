/*
 * Accepts loopback connections and runs one io_context on one thread, where the sessions read,
 * call the handlers and write. An HttpSession takes one request at a time, turns the handler's
 * answer into bytes, writes them after the wanted delay and then reads again or lets go. An
 * upgrade request moves its socket into a SocketSession, which callers reach through a
 * SocketHandle. Calls from other threads, and results from the second thread that does long work,
 * are posted back to the context, so session state needs no lock.
 */
#include "server/net/HttpServer.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <array>
#include <deque>
#include <optional>
#include <thread>

#include "engine/base/Log.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using Error = boost::system::error_code;
using Tcp = asio::ip::tcp;
using Message = beast::http::request<beast::http::string_body>;
using namespace std::chrono_literals;

constexpr uint32_t longestPart = 1 << 20;  // of a request: its head, which whole ones travel in, and its body
constexpr auto patience = 30s;             // until a request is there whole
constexpr auto longestTaking = 5min;       // of an answer
constexpr size_t mostWaiting = 1 << 20;    // bytes behind the frame that a peer is reading
constexpr rlim_t filesLeftFree = 100;      // for whatever else the program opens

// What all sessions of a server share.
struct Common {
    // Sessions refer to these instead of copying them.
    HttpServer::Handlers handlers;
    size_t longestFrame;
    // A single thread, so that pieces of work run one after the other.
    asio::thread_pool aside{1};
};

// False when it throws.
template <class Handler, class... A>
bool tell(const Handler& handler, const A&... args) {
    try {
        // An unset handler counts as done, so an answer with `then` but no `work` still gets to
        // its `then`.
        if (handler) handler(args...);
        return true;
    } catch (const std::exception& error) {
        logError(std::string("server: ") + error.what());
        return false;
    }
}

// Copies everything, because the message lives in a parser that the next read() replaces, while a
// socket's handle keeps its request for long.
HttpServer::Request requestOf(const Message& message) {
    return {std::string(message.method_string()), std::string(message.target()), message.body()};
}

// One websocket connection: reads frames for ever and writes the queued ones in order.
class SocketSession final : public std::enable_shared_from_this<SocketSession> {
public:
    SocketSession(Tcp::socket socket, const Common& common) : stream_(std::move(socket)), handlers_(common.handlers) {
        // Set before the handshake, so that the time limits cover a peer that stalls there too.
        stream_.set_option(beast::websocket::stream_base::timeout::suggested(beast::role_type::server));
        stream_.read_message_max(common.longestFrame);
    }

    // Defined further down, since it makes a SocketHandle, which in turn needs this class
    // complete.
    void accept(const Message&);

    // Nothing stands for the closing frame.
    void queue(std::optional<std::string> frame) {
        // Posting makes this callable from any thread: outbox_ and waiting_ are touched on the
        // server's thread alone. The captured pointer keeps the session alive until the frame is
        // in the queue.
        asio::post(stream_.get_executor(),
                   [self = shared_from_this(), frame = std::move(frame)]() mutable { self->add(std::move(frame)); });
    }

private:
    static size_t sizeOf(const std::optional<std::string>& frame) { return frame ? frame->size() : 0; }

    // Who doesn't read is cut off without a word, which he wouldn't read either.
    void add(std::optional<std::string> frame) {
        // Tested before the new frame is counted, so one frame may overshoot. With 600,000 bytes
        // waiting, another 600,000 are still taken, and the frame after that closes the socket.
        // The pending read then fails and reports the end to onClose.
        if (waiting_ > mostWaiting) return beast::close_socket(beast::get_lowest_layer(stream_));
        // A frame that finds the queue empty goes out at once and is not counted as waiting.
        if (!outbox_.empty()) waiting_ += sizeOf(frame);
        outbox_.push_back(std::move(frame));
        // A stream allows one write at a time. With more than one frame here a write is under way,
        // and its completion sends the next.
        if (outbox_.size() == 1) write();
    }

    void read() {
        stream_.async_read(buffer_, [this, self = shared_from_this()](Error error, size_t) {
            // Every end of an opened session, an orderly close included, shows up here as an
            // error. As no further read follows, onClose is called once.
            if (error) return void(tell(handlers_.onClose, handle_));
            tell(handlers_.onMessage, handle_, beast::buffers_to_string(buffer_.data()));
            // Without this the next message would be appended to the one just handled.
            buffer_.clear();
            read();
        });
    }

    // Expects a frame in the queue. The closing mark is never taken out, so what is queued after
    // it is not sent.
    void write() {
        if (!outbox_.front())
            return stream_.async_close(beast::websocket::close_code::normal, [self = shared_from_this()](Error) {});
        // The buffer points into the front frame. A deque leaves its elements in place when others
        // are pushed behind them, so add() may go on meanwhile.
        stream_.async_write(asio::buffer(*outbox_.front()), [this, self = shared_from_this()](Error error, size_t) {
            // The front frame stays, which keeps add() from starting another write on the broken
            // stream.
            if (error) return;
            outbox_.pop_front();
            if (outbox_.empty()) return;
            // The new front no longer waits, so it leaves the count before it is written, just as
            // add() never counts a first frame.
            waiting_ -= sizeOf(outbox_.front());
            write();
        });
    }

    beast::websocket::stream<Tcp::socket, false> stream_;
    const HttpServer::Handlers& handlers_;
    // The session owns the handle and the handle points back weakly, so the two don't keep each
    // other alive.
    HttpServer::SocketPtr handle_;
    beast::flat_buffer buffer_;
    std::deque<std::optional<std::string>> outbox_;
    size_t waiting_ = 0;  // bytes in it behind the first frame, which is under way
};

// What callers hold of a websocket session. They may keep it longer than the server lives, so it owns no connection.
class SocketHandle final : public HttpServer::Socket {
public:
    SocketHandle(std::weak_ptr<SocketSession> session, HttpServer::Request request)
        : session_(std::move(session)), request_(std::move(request)) {}

    const HttpServer::Request& request() const override { return request_; }
    void send(std::string text) override { queue(std::move(text)); }
    void close() override { queue(std::nullopt); }

private:
    void queue(std::optional<std::string> frame) {
        // Fails once the session has ended, and then the frame is dropped quietly.
        if (const auto session = session_.lock()) session->queue(std::move(frame));
    }

    std::weak_ptr<SocketSession> session_;
    HttpServer::Request request_;
};

// Needs a session that is already held by a shared_ptr, for the handle's weak pointer. After a
// failed handshake neither onOpen nor onClose is called.
void SocketSession::accept(const Message& message) {
    handle_ = std::make_shared<SocketHandle>(weak_from_this(), requestOf(message));
    stream_.async_accept(message, [this, self = shared_from_this()](Error error) {
        if (error) return;
        // Before the first read, so that no message overtakes onOpen.
        tell(handlers_.onOpen, handle_);
        read();
    });
}

// One connection: request after request, until either side ends it or it becomes a websocket.
class HttpSession final : public std::enable_shared_from_this<HttpSession> {
public:
    HttpSession(Tcp::socket socket, Common& common)
        : stream_(std::move(socket)), timer_(stream_.get_executor()), common_(common) {}

    void read() {
        // A parser serves one message, so each request gets a new one. buffer_ stays, as it may
        // already hold the start of the next request.
        parser_.emplace();
        parser_->header_limit(longestPart);
        parser_->body_limit(longestPart);
        // One deadline for the whole request, counted from here, so a kept connection that stays
        // idle ends by it too. On an error nothing holds the session any more, and its socket
        // closes.
        stream_.expires_after(patience);
        beast::http::async_read(stream_, buffer_, *parser_, [self = shared_from_this()](Error error, size_t) {
            if (!error) self->serve(self->parser_->get());
        });
    }

private:
    using Answer = HttpServer::Answer;

    void serve(const Message& message) {
        // The time that a handler or a delay takes is not the peer's fault.
        stream_.expires_never();
        const HttpServer::Handlers& handlers = common_.handlers;
        // The new session takes the socket over, and this one ends because no operation of its own
        // is pending.
        if (handlers.onOpen && beast::websocket::is_upgrade(message))
            return std::make_shared<SocketSession>(stream_.release_socket(), common_)->accept(message);
        keepAlive_ = message.keep_alive();
        if (!handlers.onRequest) return answer({.status = 404});
        answer(answerOf([&] { return handlers.onRequest(requestOf(message)); }));
    }

    // The 500 set beforehand remains when `ask` throws, since the assignment is then never
    // reached. The lambda is wrapped because tell() tests its handler for being set, which a
    // capturing lambda can't be.
    static Answer answerOf(const std::function<Answer()>& ask) {
        Answer answer{.status = 500};
        tell(std::function([&] { answer = ask(); }));
        return answer;
    }

    void answer(Answer answer) {
        // `then` leads back here with its own answer, which may ask for more work in turn.
        if (answer.then) return workAside(answer);
        // Settled before headOf(), which reads it. The body is moved after headOf() has taken its
        // length.
        keepAlive_ = keepAlive_ && answer.kind == Answer::http;
        head_ = answer.kind == Answer::http ? headOf(answer) : "";
        body_ = answer.kind == Answer::drop ? "" : std::move(answer.body);
        writeAfter(answer.delay, std::move(answer.heldWhile));
    }

    void workAside(const Answer& answer) {
        // Copies both functions, as the answer is gone before the second thread gets to them.
        asio::post(common_.aside, [self = shared_from_this(), work = answer.work, then = answer.then] {
            const bool done = tell(work);
            asio::post(self->stream_.get_executor(),
                       [self, done, then] { self->answer(done ? answerOf(then) : Answer{.status = 500}); });
        });
    }

    // The delay passes first, and heldWhile is asked after it. With 2 seconds the timer runs
    // 2,000,000 microseconds, then this is called with 0 and looks again every 500 microseconds
    // until heldWhile says no. Without either, the answer goes out at once.
    void writeAfter(double seconds, std::function<bool()> heldWhile) {
        constexpr double askEvery = 0.0005;
        if (seconds <= 0 && !(heldWhile && heldWhile())) return write();
        timer_.expires_after(std::chrono::microseconds(int64_t(std::max(seconds, askEvery) * 1e6)));
        timer_.async_wait([self = shared_from_this(), heldWhile](Error) { self->writeAfter(0, heldWhile); });
    }

    // On a connection that stays open the length is what tells the client where the answer ends.
    std::string headOf(const Answer& answer) const {
        const std::string reason(beast::http::obsolete_reason(beast::http::int_to_status(unsigned(answer.status))));
        return "HTTP/1.1 " + std::to_string(answer.status) + " " + reason +
               "\r\nContent-Length: " + std::to_string(answer.body.size()) +
               (keepAlive_ ? "" : "\r\nConnection: close") + "\r\n\r\n";
    }

    void write() {
        stream_.expires_after(longestTaking);
        // The buffers point to members, which stay untouched until the write is over, because the
        // next request is read after that.
        asio::async_write(stream_, std::array{asio::buffer(head_), asio::buffer(body_)},
                          [self = shared_from_this()](Error error, size_t) {
                              // Otherwise the last reference to the session goes with this
                              // callback, and the connection closes. Dropping works this way too,
                              // after writing nothing.
                              if (!error && self->keepAlive_) self->read();
                          });
    }

    beast::tcp_stream stream_;
    asio::steady_timer timer_;
    Common& common_;
    beast::flat_buffer buffer_;
    std::optional<beast::http::request_parser<beast::http::string_body>> parser_;
    std::string head_, body_;
    bool keepAlive_ = false;
};

}  // namespace

// Sessions are owned by their pending operations, so they end with the context.
class HttpServer::Listener {
public:
    // Opening the acceptor throws when the port is taken, before any thread exists. Asking it for
    // its port afterwards gives the real number where 0 was passed.
    Listener(Handlers handlers, int port, size_t longestFrame)
        : common_{std::move(handlers), longestFrame},
          acceptor_(context_, {asio::ip::address_v4::loopback(), uint16_t(port)}),
          port_(acceptor_.local_endpoint().port()) {
        // Comes before run(), which would return at once with nothing to wait for.
        accept();
        thread_ = std::jthread([this] { context_.run(); });
    }
    // Makes run() return, without which joining the thread would never end.
    ~Listener() { context_.stop(); }

    int port() const { return port_; }

private:
    // Those who come when there are too many connections wait until some have ended.
    void accept() {
        if (!hasFilesLeft()) return acceptLater();
        acceptor_.async_accept([this](Error error, Tcp::socket socket) {
            if (error) return acceptLater();
            // Small answers and frames leave at once instead of being held back to be joined with
            // later ones.
            socket.set_option(Tcp::no_delay(true), error);
            if (!error) std::make_shared<HttpSession>(std::move(socket), common_)->read();
            accept();
        });
    }

    void acceptLater() {
        pause_.expires_after(100ms);
        pause_.async_wait([this](Error) { accept(); });
    }

    // A new file gets the lowest number that is free.
    bool hasFilesLeft() {
        rlimit limit{};
        getrlimit(RLIMIT_NOFILE, &limit);
        // Duplicates the acceptor's descriptor just to learn that number, and gives it back at
        // once. With a limit of 1024, 923 still passes, as 923 + 100 is below it, and 924 does
        // not.
        const int next = fcntl(acceptor_.native_handle(), F_DUPFD_CLOEXEC, 0);
        if (next >= 0) close(next);
        return next >= 0 && rlim_t(next) + filesLeftFree < limit.rlim_cur;
    }

    asio::io_context context_{1};
    Common common_;  // its second thread ends before the context that it answers to
    Tcp::acceptor acceptor_;
    asio::steady_timer pause_{context_};
    int port_;
    // Declared last, so it is joined before anything that its handlers use is destroyed.
    std::jthread thread_;
};

HttpServer::HttpServer(Handlers handlers, int port, size_t longestFrame)
    : listener_(std::make_unique<Listener>(std::move(handlers), port, longestFrame)) {}

// Stands here because the unique_ptr can delete a Listener where that class is complete.
HttpServer::~HttpServer() = default;

int HttpServer::port() const {
    return listener_->port();
}

std::string HttpServer::address(std::string_view scheme) const {
    return std::string(scheme) + "://127.0.0.1:" + std::to_string(port()) + "/";
}
