/*
 * Runs each websocket connection on a thread of its own. The `WebSocket` keeps the state on the
 * loop and posts outgoing frames to its worker. The worker looks up the name and then runs a link,
 * whose handlers share that one thread and so need no locks: connect, TLS for "wss", the websocket
 * handshake, then one read after another. Events travel back as calls posted to the director,
 * which do nothing when the `WebSocket` is gone.
 */
#include "engine/net/WebSocket.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <atomic>
#include <deque>
#include <thread>

#include "engine/base/Url.h"
#include "engine/scene/Director.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using namespace std::chrono_literals;
using Error = boost::system::error_code;
using Tcp = asio::ip::tcp;
using Tls = asio::ssl::stream<Tcp::socket>;
using Frame = std::optional<std::string>;  // nothing: the closing frame

struct Events {
    std::function<void()> opened;
    std::function<void(std::string)> received, closed;
};

// The connection as its thread sees it. Whatever ends it stops the context, so `closed` comes once and last.
class Link {
public:
    virtual ~Link() = default;
    virtual void connect(const Tcp::resolver::results_type&, double timeout) = 0;
    virtual void queue(Frame) = 0;
};

template <class Transport>
class LinkOver final : public Link {
public:
    // `security` is empty for plain TCP and holds the TLS context for a secure stream, so one
    // constructor serves both.
    template <class... Security>
    LinkOver(asio::io_context& context, const Url& url, const Events& events, Security&... security)
        : context_(context), url_(url), events_(events), stream_(context, security...), deadline_(context) {}

    void connect(const Tcp::resolver::results_type& addresses, double timeout) override {
        // One deadline for connecting, TLS and the websocket handshake together, called off in
        // `open`. The name lookup is over before it starts.
        deadline_.expires_after(std::chrono::milliseconds(int64_t(timeout * 1000)));
        deadline_.async_wait([this](Error cancelled) {
            if (!cancelled) end("timed out");
        });
        asio::async_connect(beast::get_lowest_layer(stream_), addresses, then(&LinkOver::secure));
    }

    void queue(Frame frame) override {
        // Before the handshake is done there is nobody to say goodbye to, so a closing frame ends
        // the link at once; a text is dropped.
        if (!stream_.is_open()) return frame ? void() : end("closed");
        outbox_.push_back(std::move(frame));
        // Only one write may be under way. If others are waiting, `written` gets to this frame in
        // its turn.
        if (outbox_.size() == 1) write();
    }

private:
    using Step = void (LinkOver::*)();

    // Makes a completion handler: an error ends the link, success leads to the next step. Further
    // results, such as byte counts, are ignored.
    auto then(Step next) {
        return [this, next](Error error, auto&&...) { error ? end(error.message()) : (this->*next)(); };
    }

    void end(std::string reason) {
        // The stopped context serves as the mark that the link has ended, so the first reason is
        // reported and later ones are not.
        if (!context_.stopped()) events_.closed(std::move(reason));
        context_.stop();
    }

    void secure() {
        Error ignored;
        // Sends small messages at once instead of gathering them. The connection works without it
        // too, so a failure doesn't matter.
        beast::get_lowest_layer(stream_).set_option(Tcp::no_delay(true), ignored);
        if constexpr (std::same_as<Transport, Tls>) {
            Tls& tls = stream_.next_layer();
            // Names the host in the TLS greeting, by which a server with several certificates
            // picks one. The certificate is then checked against the same name.
            SSL_set_tlsext_host_name(tls.native_handle(), url_.host.c_str());
            tls.set_verify_mode(asio::ssl::verify_peer);
            tls.set_verify_callback(asio::ssl::host_name_verification(url_.host));
            tls.async_handshake(Tls::client, then(&LinkOver::upgrade));
        } else {
            upgrade();
        }
    }

    void upgrade() {
        // An IPv6 address needs brackets to keep its colons apart from the port's: "::1" with port
        // 80 becomes "[::1]:80".
        const std::string host = url_.host.find(':') == url_.host.npos ? url_.host : "[" + url_.host + "]";
        stream_.async_handshake(host + ":" + std::to_string(url_.port), url_.target, then(&LinkOver::open));
    }

    void open() {
        deadline_.cancel();
        // Pings find out when a phone has lost its network without a word.
        stream_.set_option(beast::websocket::stream_base::timeout{
            .handshake_timeout = 5s, .idle_timeout = 60s, .keep_alive_pings = true});
        events_.opened();
        read();
    }

    void read() { stream_.async_read(buffer_, then(&LinkOver::deliver)); }

    void deliver() {
        events_.received(beast::buffers_to_string(buffer_.data()));
        // Reading appends to the buffer, so without this the next message would begin with the
        // last one.
        buffer_.clear();
        read();
    }

    void write() {
        // The frame stays at the front until `written`, because the stream reads from its memory
        // while it sends.
        if (const Frame& frame = outbox_.front())
            stream_.async_write(asio::buffer(*frame), then(&LinkOver::written));
        else
            stream_.async_close(beast::websocket::close_code::normal, then(&LinkOver::written));
    }

    void written() {
        // The closing frame was the last word; whatever is queued behind it is not sent.
        if (!outbox_.front()) return end("closed");
        outbox_.pop_front();
        if (!outbox_.empty()) write();
    }

    asio::io_context& context_;
    const Url& url_;
    const Events& events_;
    beast::websocket::stream<Transport, false> stream_;
    asio::steady_timer deadline_;
    beast::flat_buffer buffer_;
    std::deque<Frame> outbox_;
};

}  // namespace

// The thread of one connection. Looking up a name can't be interrupted, so a thread that is still at it is left to
// end by itself, and the loop doesn't wait.
class WebSocket::Worker : public std::enable_shared_from_this<Worker> {
public:
    Worker(Url url, Events events) : url_(std::move(url)), events_(std::move(events)) {}

    void start(double timeout) {
        // The thread shares ownership of the worker, which therefore outlives the `WebSocket` when
        // the thread is detached.
        thread_ = std::thread([self = shared_from_this(), timeout] { self->run(timeout); });
    }

    void queue(Frame frame) {
        // Runs only inside `context_.run()`, when `link_` is set. What is queued during the lookup
        // waits until then.
        asio::post(context_, [this, frame = std::move(frame)]() mutable { link_->queue(std::move(frame)); });
    }

    void abandon() {
        // Whoever sets the flag first decides. If it is the loop, the lookup is still going on:
        // the thread is let go, and `run` returns when it finds the flag set. Otherwise the
        // context can be stopped and the thread joined without a long wait.
        if (!lookUpOver_.exchange(true)) return thread_.detach();
        context_.stop();
        thread_.join();
    }

private:
    void run(double timeout) {
        Error error;
        const auto addresses = Tcp::resolver(context_).resolve(url_.host, std::to_string(url_.port), error);
        if (lookUpOver_.exchange(true)) return;
        // No link exists yet, so the failed lookup is reported here directly.
        if (error) return events_.closed(error.message());
        try {
            link_ = makeLink();
            link_->connect(addresses, timeout);
            context_.run();
        } catch (const std::exception& failure) {
            events_.closed(failure.what());
        }
    }

    std::unique_ptr<Link> makeLink() {
        if (!url_.secure()) return std::make_unique<LinkOver<Tcp::socket>>(context_, url_, events_);
        security_.emplace(asio::ssl::context::tls_client).set_default_verify_paths();
        return std::make_unique<LinkOver<Tls>>(context_, url_, events_, *security_);
    }

    const Url url_;
    const Events events_;
    std::atomic<bool> lookUpOver_ = false;
    asio::io_context context_{1};
    std::optional<asio::ssl::context> security_;
    // Declared after the url, the events and the contexts because it refers to them and must be
    // destroyed first.
    std::unique_ptr<Link> link_;
    std::thread thread_;
};

WebSocket::WebSocket(std::string_view address, double connectTimeout) {
    // Counted once it is posted: the next frame has it then.
    const auto onTheLoop = [director = &the<Director>(), self = Weak(*this)](auto event, auto count) {
        // Called on the connection's thread. The details are copied into the posted call, and
        // whether the `WebSocket` lives is asked only on the loop.
        return [=](auto... details) {
            director->post([=] {
                if (self) (self.get()->*event)(details...);
            });
            count();
        };
    };
    Events events{onTheLoop(&WebSocket::opened, [traffic = traffic_] { traffic->connecting = false; }),
                  onTheLoop(&WebSocket::received, [traffic = traffic_] { ++traffic->received; }),
                  onTheLoop(&WebSocket::closed, [traffic = traffic_] { traffic->over = true; })};
    const auto url = Url::parse(address);
    if (!url || (url->scheme != "ws" && url->scheme != "wss")) {
        // Reported through the loop like any other end, which leaves time to set `onClose` after
        // construction. `worker_` stays empty then, hence the checks for it below.
        events.closed("not a websocket address");
        return;
    }
    worker_ = std::make_shared<Worker>(*url, std::move(events));
    worker_->start(connectTimeout);
}

WebSocket::~WebSocket() {
    if (worker_) worker_->abandon();
}

bool WebSocket::send(std::string text) {
    if (state_ != State::open) return false;
    // The state gets to open only through an event of the worker, so there is one here.
    worker_->queue(std::move(text));
    ++traffic_->sent;
    return true;
}

void WebSocket::close() {
    if (state_ == State::closing || state_ == State::closed) return;
    // From now on arriving messages are ignored. `onClose` still comes, once the worker has
    // reported the end.
    state_ = State::closing;
    if (worker_) worker_->queue(std::nullopt);
}

void WebSocket::opened() {
    // `close` may have been called while this event was on its way; the state must not go back to
    // open then.
    if (state_ != State::connecting) return;
    state_ = State::open;
    onOpen();
}

void WebSocket::received(const std::string& text) {
    if (state_ == State::open) onMessage(text);
}

void WebSocket::closed(const std::string& reason) {
    state_ = State::closed;
    // Comes last, as the handler may destroy this object.
    onClose(reason);
}
