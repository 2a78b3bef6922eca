/*
 * Keeps a list of the open chat sockets and pushes new lines to them. opened() lets a player in
 * and sends a first frame. received() counts a frame, applies a fault if there is one, and hands
 * the frame to act(), which puts it as a game request through ask(). An accepted line gets no
 * reply of its own: tellNews() goes through the list and sends what each guest has yet to hear, as
 * marked by toldUntil.
 */
#include "server/services/ChatRoom.h"

#include <algorithm>

#include "engine/base/Url.h"
#include "server/Call.h"
#include "server/families/social/Chat.h"

namespace {

constexpr std::string_view chatPath = "/chat/";

std::string frameOf(std::string_view type, const Json& content) {
    return Json{{"type", type}, {"content", content}}.dump();
}

}  // namespace

std::string ChatRoom::addressFor(std::string_view serverAddress, std::string_view openId) {
    // "ws" replaces what stands before the first colon. The server address must have a colon, or
    // substr() throws, and should end with a slash, as none is put before the open id.
    return "ws" + std::string(serverAddress.substr(serverAddress.find(':'))) + percentEncode(openId) + "/";
}

void ChatRoom::Guest::send(std::string_view type, const Json& content) {
    if (mute) return;
    socket->send(frameOf(type, content));
    ++sent;
}

void ChatRoom::opened(const HttpServer::SocketPtr& socket) {
    std::string_view path = socket->request().path();
    const std::string uid = fieldOf(parseQuery(socket->request().query()), "uid").value_or("");
    const auto& players = world_.accounts.byUid();
    const auto player = players.find(uid);
    if (!path.ends_with(chatPath) || player == players.end()) return socket->close();
    path.remove_suffix(chatPath.size());
    // Of "/ID/chat/" the part "/ID" is left here, and its slash is dropped before decoding. A bare
    // "/chat/" leaves nothing, for which substr(1) would throw.
    if (path.empty() || percentDecode(path.substr(1)) != player->second.openId) return socket->close();

    Area area;
    try {
        area = world_.accounts.area(player->second.areaId);
    } catch (const std::exception&) {  // it can't be read, and told at the server's start
        return socket->close();
    }
    Guest& guest =
        guests_.emplace_back(Guest{.socket = socket, .openId = player->second.openId, .areaId = area.id, .uid = uid});
    // With `true` a newcomer gets a chat frame even when there are no lines.
    tellNews(guest, area, true);
}

void ChatRoom::closed(const HttpServer::SocketPtr& socket) {
    std::erase_if(guests_, [&](const Guest& guest) { return guest.socket == socket; });
}

void ChatRoom::received(const HttpServer::SocketPtr& socket, const std::string& text, int64_t now,
                        const std::optional<Fault>& fault) {
    Guest* guest = guestOf(socket);
    if (!guest) return;
    // Counts frames that a fault then drops, too.
    ++guest->received;
    const Json frame = Incoming::parse(text);
    if (!fault) return act(*guest, frame, now);
    switch (fault->kind) {
    case Fault::Kind::refuse: return guest->send("error", {{"msg", fault->text}});
    case Fault::Kind::answer: return guest->send("error", fault->text);
    // The request takes effect, but from here on this guest is sent nothing, news included.
    case Fault::Kind::late: guest->mute = true; return act(*guest, frame, now);
    case Fault::Kind::lostReply:
        guest->mute = true;
        act(*guest, frame, now);
        [[fallthrough]];
    // The guest is taken off the list at once. Another closed() for the same socket finds nothing
    // and does nothing.
    case Fault::Kind::lostRequest: socket->close(); return closed(socket);
    }
}

void ChatRoom::act(Guest& guest, const Json& frame, int64_t now) {
    const Json content = frame["content"];
    if (frame["type"] == "friend_list") {
        const Json reply = ask(guest, Req::ChatSendSay, {{"lists_friends", true}}, nextNumber(now));
        return guest.send("friend_list", reply["data"]["friends"].orElse(Json::array()));
    }
    if (frame["type"] != "chat") return;
    const Json reply = ask(guest, Req::ChatSendSay, content, content["line_id"].toInt(nextNumber(now)));
    const Json data = reply["data"];
    if (reply["rc"].toInt() != 0) return guest.send("error", {{"msg", data["msg"]}});
    if (data["wait_time"].exists()) return guest.send("error", {{"wait_time", data["wait_time"]}});
    tellNews();
}

// For what its sender hasn't numbered. No client counts as high.
int64_t ChatRoom::nextNumber(int64_t now) {
    // The third number at a `now` of 1000 is 1000000003. The product fits while `now` stays below
    // about 9.2e12.
    return now * 1'000'000 + ++unnumbered_ % 1'000'000;
}

// Whoever he says he is, he is the guest.
Json ChatRoom::ask(const Guest& guest, Request request, const Json& fields, int64_t retrytime) {
    const Json identity{{"open_id", guest.openId}, {"area_id", guest.areaId}, {"uid", guest.uid}};
    // A number below 1, such as a line_id of -5, is raised to 1.
    return act_({.request = request,
                 .method = std::string(Requests::methodOf(request)),
                 .target = {},
                 .fields = fields.with(identity),
                 .retrytime = std::max<int64_t>(retrytime, 1),
                 .trusted = true});
}

void ChatRoom::tellNews() {
    // The keys look into the guests' own areaId, so no guest may leave the list during the loop.
    std::map<std::string_view, const Area> areas;  // each copied once for all who listen there
    for (Guest& guest : guests_) {
        auto area = areas.find(guest.areaId);
        if (area == areas.end()) area = areas.emplace(guest.areaId, world_.accounts.area(guest.areaId)).first;
        tellNews(guest, area->second, false);
    }
}

void ChatRoom::tellNews(Guest& guest, const Area& area, bool evenNothing) {
    const Chat& chat = area.state<Chat>();
    if (chat.latest == guest.toldUntil && !evenNothing) return;
    std::vector<Json> lines;
    for (const Chat::Line* line : chat.heardBy(world_.accounts.byUid().at(guest.uid), guest.toldUntil))
        lines.push_back(line->frame());
    // Moves on even when none of the new lines was for this guest, so that they aren't gone
    // through again.
    guest.toldUntil = chat.latest;
    if (!lines.empty() || evenNothing) guest.send("chat", Json::array(lines));
}

ChatRoom::Guest* ChatRoom::guestOf(const HttpServer::SocketPtr& socket) {
    const auto found = std::ranges::find(guests_, socket, &Guest::socket);
    return found == guests_.end() ? nullptr : &*found;
}

bool ChatRoom::inStep(std::string_view uid, int received, int sent) const {
    const auto latest =
        std::find_if(guests_.rbegin(), guests_.rend(), [&](const Guest& one) { return one.uid == uid; });
    // Crosswise, as the counts are the player's: what he received is what was sent here.
    return latest != guests_.rend() && latest->received == sent && latest->sent == received;
}

void ChatRoom::dropAll() {
    for (Guest& guest : guests_) guest.socket->close();
    guests_.clear();
}
