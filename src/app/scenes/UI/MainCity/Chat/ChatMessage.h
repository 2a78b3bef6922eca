#pragma once

#include "app/Data/Player/UserModule.h"

// One line of the chat, with what the server left out filled in.
struct ChatMessage {
    static constexpr std::string_view customer = "customer";  // the support's uid

    static ChatMessage of(const Json& record);
    static ChatMessage ofSupport(const Json& record);  // "side", "msg" and "create_time"

    std::string listener;  // "world", "guild" or whom it is for
    std::string uid, name, say, leader_id;
    int64_t lv = 0, viplv = 0, pelu_vip = 0, time = 0;
    AvatarInfo avatar_info;
    std::string timeText;
    std::string line_id;  // the sender's own name for it
    Json record;          // as it came, for whoever shows its sender

    bool isMine() const;
    bool isBetween(std::string_view me, std::string_view partner) const;
    bool operator==(const ChatMessage& other) const {
        return time == other.time && uid == other.uid && listener == other.listener && line_id == other.line_id &&
               say == other.say && name == other.name && lv == other.lv && avatar_info == other.avatar_info;
    }
};
