#pragma once

#include <map>
#include <optional>
#include <set>

#include "engine/base/Json.h"
#include "engine/net/WebSocket.h"
#include "engine/scene/Action.h"

// Whoever hears frames of the chat server.
class WebTarget : public virtual Mortal {
public:
    virtual void cbWebRequest(std::string_view type, const Json& content) = 0;
};

// The one connection to the chat server of the chosen area. It hands each frame to the screens that listen for its
// type, connects anew by itself after a loss, and remembers which channels hold unread lines, also from one login to
// the next. The session owns it; the city's chat panel has it connect.
class WebSocketProxy final : public virtual Mortal {
public:
    // Frame types.
    static constexpr std::string_view wbChatPort = "chat", wbFirendListPort = "friend_list", errorPort = "error";
    // Channels with one flag each; a private one's is the receiver's uid followed by the sender's.
    static constexpr std::string_view world = "world", guild = "guild";
    static constexpr std::string_view anyPrivate = "friend";  // for `getRedTip` only

    struct Params {
        std::string_view reqType;
        WebTarget* target = nullptr;  // listens for that type from then on
    };

    ~WebSocketProxy() override { wbScheduler_.stop(); }

    static WebSocketProxy& getInstance();  // the session's, connecting if it has no connection

    void addListene(WebTarget&, std::string_view type);
    // Adds the sender's fields. False, with a toast, and nothing is sent or kept, while the line is down.
    bool sendRequest(const Params&, const Json& content = {});
    static Json setContet(const Json& content);  // with the sender's fields
    // For a line's "line_id", by which the server knows one that is sent again.
    static int64_t newLineId();
    void distribute(const Json& frame);  // as it has come
    void wsSendTextClose();              // gives the connection up; another follows within five seconds

    void setRedTip(std::string_view key, bool unread);
    bool getRedTip(std::string_view key = {}) const;  // of any channel without a key; none while the chat is locked
    // Nobody can read what an old or blocked partner wrote any more.
    void forgetTalksBut(const std::set<std::string>& privateKeys);

    // Whether a line is news to this device. Each is asked about once, as it arrives.
    bool isNews(const Json& line);

    bool reTalk = false;  // since the present connection's first chat frame

    const WebSocket* connection() const { return wsSendText_ ? &*wsSendText_ : nullptr; }

private:
    void connect();
    void wsSendTextMessage(const std::string& text);

    void remember();  // what is unread, on the device
    void recall();

    std::optional<WebSocket> wsSendText_;
    std::map<std::string, std::vector<Weak<WebTarget>>, std::less<>> listener_;
    std::set<std::string, std::less<>> ChatRedTip_;  // those that are unread
    int64_t latestHeard_ = 0;                        // by the lines' own numbers
    std::string rememberedFor_;                      // whose flags these are
    Handle wbScheduler_;
};
