#pragma once

#include <mutex>

#include "config.h"
#include "engine/base/Files.h"
#include "rules/Payments.h"
#include "server/services/ChatRoom.h"
#include "server/services/Packages.h"

class AccountPlatform;
struct Call;
struct Routes;
struct World;

// The local game server: the info server, every area's logic server, the content server, and the account and
// payment platforms, on one port of this machine. It serves from its own thread for as long as it lives; any thread may
// call it.
class GameServer {
public:
    struct Options {
        Path saves;  // the folder of the accounts
        Path resources = programFolder() / "res";
        std::string signKey = DEFAULT_SIGN_KEY;
        std::string platformKey = DEFAULT_QX_KEY, passwordKey = DEFAULT_QX_PASSWORD_KEY;
        std::string myCardKey = Payments::defaultMyCardKey;
        int port = 0;                 // any free one
        std::function<double()> now;  // seconds since 1970; unset: the device's
        // How many seconds ahead of UTC the wall clock is whose hours a new folder takes; unset: the device's, or with
        // a `now` that of UTC+8.
        std::optional<int64_t> zone;
        std::optional<uint64_t> seed;
    };

    explicit GameServer(Options);  // throws when the port or the content can't be had
    ~GameServer();

    std::string address() const { return http_.address(); }

    // The rest is for tests. This runs `work(World&)` between two requests; server/Call.h has `World` and `Call`.
    template <class F>
    auto withWorld(F work) {
        const std::scoped_lock lock(mutex_);
        return work(*world_);
    }
    void serve(Request, std::function<void(Call&)>);  // instead of its own handlers

    void failNext(const Fault&, int times = 1);
    void fail(Request, const Fault&, int times = 1);
    void failDownloads(const Fault&, int times = 1);  // of tables
    void failPlatform(const Fault&, int times = 1);
    void failShare(double share, uint64_t seed, std::vector<Fault>);
    void forgetFaults();       // those of game requests that are still planned
    size_t repliesHeldBack();  // the late ones whose time hasn't come
    // The chat's frames meet the faults of `Req::ChatSendSay`: of those that act on a line, `late` lets the connection
    // stay silent from then on. This asks whether the player's connection has got and sent so many frames.
    bool chatInStep(std::string_view uid, int received, int sent);
    void dropChats();

    std::deque<Incoming> takeReceived();  // since the last call; the latest hundred at most, and no huge ones
    void onConsole(std::function<void(const std::string& line)>);  // instead of printing; on the server's thread

private:
    HttpServer::Answer inTurn(const std::function<HttpServer::Answer()>& ask);
    HttpServer::Answer answer(const HttpServer::Request&);
    HttpServer::Answer answerTable(std::string_view areaAndName) const;
    Json replyTo(const Incoming&);
    HttpServer::Answer answerGame(const Incoming&);
    HttpServer::Answer answerDespite(const std::optional<Fault>&, const std::function<HttpServer::Answer()>& act);
    double now() const;
    HttpServer::Handlers handlers();

    const Options options_;
    std::mutex mutex_;
    const std::unique_ptr<World> world_;
    const int64_t shift_;  // of its clock, see RealmHours.h
    const std::unique_ptr<Routes> routes_;
    const std::unique_ptr<AccountPlatform> platform_;
    ChatRoom chatRoom_;
    Packages packages_;
    Faults faults_, chatFaults_, downloadFaults_, platformFaults_;
    std::vector<double> lateUntil_;
    std::deque<Incoming> received_;
    HttpServer http_;  // last: its thread uses all of the above
};
