#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Speaks HTTP and websocket on this machine's loopback address, from a thread of its own. All handlers run on that
// thread, one at a time, and none runs once the server is destroyed.
class HttpServer {
public:
    struct Request {
        std::string method;
        std::string target;  // path and query, byte for byte as they arrived
        std::string body;

        std::string_view path() const { return std::string_view(target).substr(0, target.find('?')); }
        std::string_view query() const {
            return std::string_view(target).substr(std::min(path().size() + 1, target.size()));
        }
    };

    struct Answer {
        enum Kind {
            http,  // status and body; the connection stays open
            raw,   // the body's bytes and nothing else, then the connection is closed
            drop,  // the connection is closed without a word
        };

        int status = 200;
        std::string body;
        double delay = 0;  // in real seconds; other connections are served meanwhile
        Kind kind = http;
        std::function<bool()> heldWhile;  // after the delay; asked on the server's thread, again and again

        // For what takes long. With `then`, this is no answer yet: `work` runs on a second thread, one after the other
        // and so that nobody waits for it, and then `then` answers, on the server's thread. A throw counts as above.
        std::function<void()> work;
        std::function<Answer()> then;
    };

    // One websocket session. Any thread may use it while the server lives; once it has ended, nothing happens.
    class Socket {
    public:
        virtual ~Socket() = default;
        virtual const Request& request() const = 0;  // the one that opened it
        virtual void send(std::string text) = 0;
        virtual void close() = 0;  // after what was sent before
    };
    using SocketPtr = std::shared_ptr<Socket>;

    struct Handlers {
        std::function<Answer(const Request&)> onRequest;  // a throw is logged and answered with status 500
        std::function<void(const SocketPtr&)> onOpen;     // unset: websocket requests go to `onRequest`
        std::function<void(const SocketPtr&, const std::string& text)> onMessage;
        std::function<void(const SocketPtr&)> onClose;
    };

    // Listens from now on; port 0 is any free one. Throws when the port can't be had. Who sends a longer frame, reads
    // nothing of what he is sent, or lets it wait for his request loses his connection.
    explicit HttpServer(Handlers, int port = 0, size_t longestFrame = 16 << 20);
    ~HttpServer();

    int port() const;
    std::string address(std::string_view scheme = "http") const;  // "http://127.0.0.1:40123/"

private:
    class Listener;
    std::unique_ptr<Listener> listener_;
};
