/*
 * Exercises WebSocket against two local peers: an HttpServer that greets a connection with its
 * request target and echoes messages, and SecurePeer, a small TLS server for the certificate
 * checks. connect() replaces the socket and routes its callbacks into events, open() also waits
 * for the greeting, and waitForClose() turns frames until the socket is closed. The tests compare
 * the whole list of events, so a doubled, missing or misplaced callback shows as well.
 */
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>

#include <csignal>
#include <thread>

#include "engine/net/WebSocket.h"
#include "server/net/HttpServer.h"
#include "stage/Stage.h"

namespace {

using testing::ElementsAre;

// Ties an OpenSSL object to its own release function, so that it is freed with the last pointer to
// it.
template <class T>
std::shared_ptr<T> owned(T* thing, void (*free)(T*)) {
    return {thing, free};
}

// Serves one secure websocket handshake and one message, with a self-signed certificate for "localhost".
class SecurePeer {
public:
    // Certificate file, port and listening socket are ready when the constructor returns, so a
    // client may connect at once, even before the thread reaches accept().
    explicit SecurePeer(const Path& certificateFile) {
        // Writing to a connection that the client has already closed would otherwise end the whole
        // test process; now the write just fails.
        std::signal(SIGPIPE, SIG_IGN);
        certify(certificateFile);
        // The port stays 0, which lets the system pick a free one; getsockname() below reads it
        // back.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(listener_, reinterpret_cast<sockaddr*>(&address), size), 0);
        listen(listener_, 1);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread_ = std::thread([this] { serve(); });
    }
    ~SecurePeer() {
        // On Linux this wakes an accept() that is still waiting, without which join() would hang
        // if no client came. The descriptor is closed after the join, when the thread can no
        // longer use it.
        shutdown(listener_, SHUT_RDWR);
        thread_.join();
        close(listener_);
    }

    int port;

private:
    void certify(const Path& file) {
        const auto key = owned(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free);
        const auto certificate = owned(X509_new(), X509_free);
        // Points into the certificate, which keeps ownership, so it must not be freed here. Using
        // it as the issuer too is what makes the certificate self-signed.
        X509_NAME* name = X509_get_subject_name(certificate.get());
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("localhost"), -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        // Ed25519 takes no separate digest, hence the null.
        X509_sign(certificate.get(), key.get(), nullptr);
        SSL_CTX_use_certificate(context_.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context_.get(), key.get());
        // The temporary BIO is released at the end of this statement, which closes the file before
        // a client reads it.
        PEM_write_bio_X509(owned(BIO_new_file(file.c_str(), "w"), BIO_free_all).get(), certificate.get());
    }

    // Proves that the request was understood, as the websocket protocol asks: the key's 24
    // characters and the fixed GUID are hashed to 20 bytes, which become 28 characters of base64.
    // With the closing zero they fit into accept.
    static std::string answerTo(const std::string& request) {
        const std::string field = "Sec-WebSocket-Key: ";
        const std::string proof =
            request.substr(request.find(field) + field.size(), 24) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        uint8_t digest[20], accept[32];
        EVP_Digest(proof.data(), proof.size(), digest, nullptr, EVP_sha1(), nullptr);
        EVP_EncodeBlock(accept, digest, sizeof digest);
        // The first message travels in the same write as the headers, so the client has to keep
        // what follows the blank line. \x06 is the length of "secret"; a text that began with a
        // hex digit would be drawn into that escape.
        return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: upgrade\r\n"
               "Sec-WebSocket-Accept: " +
               std::string(reinterpret_cast<char*>(accept)) + "\r\n\r\n\x81\x06secret";
    }

    void serve() {
        const int socket = accept(listener_, nullptr, nullptr);
        const auto tls = owned(SSL_new(context_.get()), SSL_free);
        SSL_set_fd(tls.get(), socket);
        std::string request;
        // Once the handshake is done, SSL_accept() returns 1 at once, so repeating it for each
        // byte does no harm. If the client rejects the certificate, it fails, request stays empty
        // and nothing is answered.
        for (char c; !request.ends_with("\r\n\r\n"); request += c)
            if (SSL_accept(tls.get()) != 1 || SSL_read(tls.get(), &c, 1) != 1) break;
        if (!request.empty()) {
            const std::string answer = answerTo(request);
            SSL_write(tls.get(), answer.data(), int(answer.size()));
        }
        // The connection ends without a websocket close frame, and the client is still expected to
        // report one "close".
        close(socket);
    }

    std::shared_ptr<SSL_CTX> context_ = owned(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    int listener_ = ::socket(AF_INET, SOCK_STREAM, 0);
    std::thread thread_;
};

struct WebSocketTest : testing::Test {
    Stage stage;
    // Atomic, so that the server may count on a thread other than the test's.
    std::atomic<int> sessionsEnded = 0;
    // Optional, so that a test can take the server away from under an open socket.
    std::optional<HttpServer> server{HttpServer::Handlers{
        .onOpen = [](const auto& peer) { peer->send(peer->request().target); },
        .onMessage = [](const auto& peer,
                        const std::string& text) { text == "bye" ? peer->close() : peer->send(text); },
        .onClose = [this](const auto&) { ++sessionsEnded; },
    }};
    std::optional<WebSocket> socket;
    std::vector<std::string> events;

    void connect(const std::string& url, double timeout = 15) {
        // Emptied before the old socket is destroyed, so a callback set off by its destruction
        // would show up in the new list.
        events.clear();
        socket.emplace(url, timeout);
        socket->onOpen = [this] { events.push_back("open"); };
        socket->onMessage = [this](const std::string& text) { events.push_back(text); };
        socket->onClose = [this](const std::string&) { events.push_back("close"); };
    }
    void open() {
        connect(server->address("ws") + "chat/?uid=7");
        // The two events are "open" and the greeting with the request target.
        stage.waitUntil([this] { return events.size() == 2; });
    }
    void waitForClose() {
        // The extra frames would bring a second "close" to light.
        stage.waitUntil([this] { return socket->state() == WebSocket::State::closed; }).frames(3);
    }
};

TEST_F(WebSocketTest, TalksInOrderUntilTheServerCloses) {
    // Above 65,535 bytes, a single frame needs the protocol's 64-bit length form.
    const std::string large(300'000, 'x');
    open();
    for (const std::string& text : {std::string("关羽"), large, std::string(), std::string("bye")})
        EXPECT_TRUE(socket->send(text));
    waitForClose();
    EXPECT_THAT(events, ElementsAre("open", "/chat/?uid=7", "关羽", large, "", "close"));
    EXPECT_FALSE(socket->send("too late"));
}

TEST_F(WebSocketTest, ClosesOnceWhoeverEndsIt) {
    open();
    socket->close();
    socket->close();
    waitForClose();
    EXPECT_THAT(events, ElementsAre("open", "/chat/?uid=7", "close"));
    // The server has to notice the end as well, not just the client.
    stage.waitUntil([this] { return sessionsEnded == 1; });

    connect(server->address("ws"));
    // Closed before it could open, the socket reports "close" without an "open".
    socket->close();
    waitForClose();
    EXPECT_THAT(events, ElementsAre("close"));

    open();
    server.reset();
    waitForClose();
    EXPECT_THAT(events, ElementsAre("open", "/chat/?uid=7", "close"));
}

TEST_F(WebSocketTest, OneThatCannotOpenOnlyCloses) {
    const HttpServer refusing({});
    // Its answer would take 60 seconds, far beyond the timeout of 0.1 given below.
    const HttpServer silent({.onRequest = [](const auto&) { return HttpServer::Answer{.delay = 60}; }});
    for (const std::string& url : {refusing.address("ws"), silent.address("ws"), HttpServer({}).address("ws"),
                                   server->address("http"), std::string()}) {
        connect(url, 0.1);
        EXPECT_FALSE(socket->send("early"));
        waitForClose();
        EXPECT_THAT(events, ElementsAre("close")) << url;
    }
}

TEST_F(WebSocketTest, NothingOfADestroyedOneReachesItsSuccessor) {
    connect(server->address("ws") + "never-opened");
    open();
    // The first echo replaces the very socket that is delivering it. connect() also empties
    // events, so a "stale" from the remaining 19 echoes would appear in the final list.
    socket->onMessage = [this](const std::string&) { connect(server->address("ws") + "second"); };
    for (int i = 0; i < 20; ++i) socket->send("stale");
    stage.waitUntil([this] { return !events.empty() && events.back() == "/second"; });
    EXPECT_THAT(events, ElementsAre("open", "/second"));
}

TEST_F(WebSocketTest, ASecureOneNeedsATrustedCertificateOfTheRightName) {
    const TempFolder folder;
    const struct {
        std::string host, trusted;
        std::vector<std::string> events;
    } cases[]{
        {"localhost", "peer.pem", {"open", "secret", "close"}},
        {"localhost", "none.pem", {"close"}},
        {"127.0.0.1", "peer.pem", {"close"}},
    };
    for (const auto& [host, trusted, expected] : cases) {
        // OpenSSL takes its default trusted certificates from this file, so the variable has to be
        // set before the socket connects.
        setenv("SSL_CERT_FILE", (folder / trusted).c_str(), 1);
        // Made anew for each case, because a peer serves a single connection.
        const SecurePeer peer(folder / "peer.pem");
        connect("wss://" + host + ":" + std::to_string(peer.port));
        waitForClose();
        EXPECT_EQ(events, expected) << host << " " << trusted;
    }
    unsetenv("SSL_CERT_FILE");
}

}  // namespace
