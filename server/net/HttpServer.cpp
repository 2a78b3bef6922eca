#include "server/net/HttpServer.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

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

constexpr uint32_t longestHead = 1 << 20;  // whole requests travel in the query
constexpr uint32_t longestBody = 16 << 20;

template <class Handler, class... A>
void tell(const Handler& handler, const A&... args) {
    try {
        if (handler) handler(args...);
    } catch (const std::exception& error) {
        logError(std::string("server: ") + error.what());
    }
}

HttpServer::Request requestOf(const Message& message) {
    return {std::string(message.method_string()), std::string(message.target()), message.body()};
}

// One websocket connection: reads frames for ever and writes the queued ones in order.
class SocketSession final : public std::enable_shared_from_this<SocketSession> {
public:
    SocketSession(Tcp::socket socket, const HttpServer::Handlers& handlers)
        : stream_(std::move(socket)), handlers_(handlers) {}

    void accept(const Message&);

    // Nothing stands for the closing frame.
    void queue(std::optional<std::string> frame) {
        asio::post(stream_.get_executor(), [self = shared_from_this(), frame = std::move(frame)]() mutable {
            self->outbox_.push_back(std::move(frame));
            if (self->outbox_.size() == 1) self->write();
        });
    }

private:
    void read() {
        stream_.async_read(buffer_, [this, self = shared_from_this()](Error error, size_t) {
            if (error) return tell(handlers_.onClose, handle_);
            tell(handlers_.onMessage, handle_, beast::buffers_to_string(buffer_.data()));
            buffer_.clear();
            read();
        });
    }

    void write() {
        if (!outbox_.front())
            return stream_.async_close(beast::websocket::close_code::normal, [self = shared_from_this()](Error) {});
        stream_.async_write(asio::buffer(*outbox_.front()), [this, self = shared_from_this()](Error error, size_t) {
            if (error) return;
            outbox_.pop_front();
            if (!outbox_.empty()) write();
        });
    }

    beast::websocket::stream<Tcp::socket, false> stream_;
    const HttpServer::Handlers& handlers_;
    HttpServer::SocketPtr handle_;
    beast::flat_buffer buffer_;
    std::deque<std::optional<std::string>> outbox_;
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
        if (const auto session = session_.lock()) session->queue(std::move(frame));
    }

    std::weak_ptr<SocketSession> session_;
    HttpServer::Request request_;
};

void SocketSession::accept(const Message& message) {
    handle_ = std::make_shared<SocketHandle>(weak_from_this(), requestOf(message));
    stream_.async_accept(message, [this, self = shared_from_this()](Error error) {
        if (error) return;
        tell(handlers_.onOpen, handle_);
        read();
    });
}

// One connection: request after request, until either side ends it or it becomes a websocket.
class HttpSession final : public std::enable_shared_from_this<HttpSession> {
public:
    HttpSession(Tcp::socket socket, const HttpServer::Handlers& handlers)
        : socket_(std::move(socket)), timer_(socket_.get_executor()), handlers_(handlers) {}

    void read() {
        parser_.emplace();
        parser_->header_limit(longestHead);
        parser_->body_limit(longestBody);
        beast::http::async_read(socket_, buffer_, *parser_, [self = shared_from_this()](Error error, size_t) {
            if (!error) self->serve(self->parser_->get());
        });
    }

private:
    using Answer = HttpServer::Answer;

    void serve(const Message& message) {
        if (handlers_.onOpen && beast::websocket::is_upgrade(message))
            return std::make_shared<SocketSession>(std::move(socket_), handlers_)->accept(message);
        Answer answer{.status = handlers_.onRequest ? 500 : 404};
        if (handlers_.onRequest) tell(std::function([&] { answer = handlers_.onRequest(requestOf(message)); }));
        keepAlive_ = answer.kind == Answer::http && message.keep_alive();
        bytes_ = bytesOf(answer);
        writeAfter(answer.delay, std::move(answer.heldWhile));
    }

    void writeAfter(double seconds, std::function<bool()> heldWhile) {
        constexpr double askEvery = 0.0005;
        if (seconds <= 0 && !(heldWhile && heldWhile())) return write();
        timer_.expires_after(std::chrono::microseconds(int64_t(std::max(seconds, askEvery) * 1e6)));
        timer_.async_wait([self = shared_from_this(), heldWhile](Error) { self->writeAfter(0, heldWhile); });
    }

    std::string bytesOf(const Answer& answer) const {
        if (answer.kind != Answer::http) return answer.kind == Answer::raw ? answer.body : "";
        const std::string reason(beast::http::obsolete_reason(beast::http::int_to_status(unsigned(answer.status))));
        return "HTTP/1.1 " + std::to_string(answer.status) + " " + reason +
               "\r\nContent-Length: " + std::to_string(answer.body.size()) +
               (keepAlive_ ? "" : "\r\nConnection: close") + "\r\n\r\n" + answer.body;
    }

    void write() {
        asio::async_write(socket_, asio::buffer(bytes_), [self = shared_from_this()](Error error, size_t) {
            if (!error && self->keepAlive_) self->read();
        });
    }

    Tcp::socket socket_;
    asio::steady_timer timer_;
    const HttpServer::Handlers& handlers_;
    beast::flat_buffer buffer_;
    std::optional<beast::http::request_parser<beast::http::string_body>> parser_;
    std::string bytes_;
    bool keepAlive_ = false;
};

}  // namespace

// Sessions are owned by their pending operations, so they end with the context.
class HttpServer::Listener {
public:
    Listener(Handlers handlers, int port)
        : handlers_(std::move(handlers)),
          acceptor_(context_, {asio::ip::address_v4::loopback(), uint16_t(port)}),
          port_(acceptor_.local_endpoint().port()) {
        accept();
        thread_ = std::jthread([this] { context_.run(); });
    }
    ~Listener() { context_.stop(); }

    int port() const { return port_; }

private:
    void accept() {
        acceptor_.async_accept([this](Error error, Tcp::socket socket) {
            if (!error) socket.set_option(Tcp::no_delay(true), error);
            if (!error) std::make_shared<HttpSession>(std::move(socket), handlers_)->read();
            accept();
        });
    }

    Handlers handlers_;
    asio::io_context context_{1};
    Tcp::acceptor acceptor_;
    int port_;
    std::jthread thread_;
};

HttpServer::HttpServer(Handlers handlers, int port)
    : listener_(std::make_unique<Listener>(std::move(handlers), port)) {}

HttpServer::~HttpServer() = default;

int HttpServer::port() const {
    return listener_->port();
}

std::string HttpServer::address(std::string_view scheme) const {
    return std::string(scheme) + "://127.0.0.1:" + std::to_string(port()) + "/";
}
