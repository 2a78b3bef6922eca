#pragma once

#include <atomic>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Weak.h"

// One websocket connection, to a "ws://" or "wss://" address, for text frames. It connects when it is made; to
// reconnect, make another. Its callbacks run on the loop, may destroy it, and never run once it is destroyed.
class WebSocket final : public virtual Mortal {
public:
    enum class State { connecting, open, closing, closed };

    explicit WebSocket(std::string_view url, double connectTimeout = 15);
    ~WebSocket() override;

    State state() const { return state_; }
    bool send(std::string text);  // false, and nothing is sent, unless it is open
    void close();                 // after what was sent before

    // What has gone over the line by now, ahead of the callbacks: who plays the peer too can keep in step by it.
    struct Traffic {
        std::atomic<bool> connecting = true, over = false;
        std::atomic<int> sent = 0, received = 0;
    };
    const Traffic& traffic() const { return *traffic_; }

    Callback<> onOpen;
    Callback<const std::string&> onMessage;
    Callback<const std::string&> onClose;  // once, with the reason, also when it never opened

private:
    class Worker;

    void opened();
    void received(const std::string& text);
    void closed(const std::string& reason);

    State state_ = State::connecting;
    const std::shared_ptr<Traffic> traffic_ = std::make_shared<Traffic>();
    std::shared_ptr<Worker> worker_;
};
