#pragma once

#include <deque>
#include <functional>
#include <list>

#include "engine/base/Json.h"
#include "server/Faults.h"
#include "server/Incoming.h"
#include "server/net/HttpServer.h"

struct Area;
struct World;

// The websocket connections of the chat: who is connected, and up to which line each has been told. An address such
// as "/OPENID/chat/?uid=UID" lets in whom that open id owns. What players send goes the way of game requests.
class ChatRoom {
public:
    using Act = std::function<Json(const Incoming&)>;  // answers a request's envelope

    ChatRoom(const World& world, Act act) : world_(world), act_(std::move(act)) {}

    static std::string addressFor(std::string_view serverAddress, std::string_view openId);

    void opened(const HttpServer::SocketPtr&);
    void received(const HttpServer::SocketPtr&, const std::string& text, int64_t now, const std::optional<Fault>&);
    void closed(const HttpServer::SocketPtr&);
    void tellNews();  // to each connection, what its player hasn't been told yet

    // For tests: whether that player's latest connection has got and sent so many frames.
    bool inStep(std::string_view uid, int received, int sent) const;
    void dropAll();

private:
    struct Guest {
        HttpServer::SocketPtr socket;
        std::string openId, areaId, uid;
        int64_t toldUntil = 0;
        int received = 0, sent = 0;
        bool mute = false;

        void send(std::string_view type, const Json& content);
    };

    Guest* guestOf(const HttpServer::SocketPtr&);
    Json ask(const Guest&, Request, const Json& fields, int64_t retrytime);
    int64_t nextNumber(int64_t now);
    void tellNews(Guest&, const Area&, bool evenNothing);
    void act(Guest&, const Json& frame, int64_t now);

    const World& world_;
    Act act_;
    std::list<Guest> guests_;  // the latest last
    int64_t unnumbered_ = 0;
};
