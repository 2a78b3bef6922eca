/*
 * Builds one displayable chat line from either of two sources, a record of the chat channels or
 * one of the support's conversation. Each path fills the gaps with defaults, picks the avatar and
 * ends in the same time step, so the list can treat both results alike. The two questions at the
 * end compare uids and tell whose line it is and whether it belongs to one private talk.
 */
#include "app/scenes/UI/MainCity/Chat/ChatMessage.h"

#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"

namespace {

// Sets the number and its text together so that they cannot disagree; a record without a time
// counts as said now, by the server's clock.
void date(ChatMessage& message, const Json& time) {
    message.time = time.toInt(the<ServerClock>().getTimeStamp());
    message.timeText = ComFunc::getDateWithZone("%H:%M", message.time);
}

}  // namespace

ChatMessage ChatMessage::of(const Json& record) {
    ChatMessage message{.listener = record["listener"].toText("world"),
                        .uid = record["uid"].toText("npc"),
                        .name = record["name"].toText("System"),
                        .say = record["say"].toText("Have fun, everybody!"),
                        .leader_id = record["leader_id"].toText("1_leader"),
                        .lv = record["lv"].toInt(99),
                        .viplv = record["viplv"].toInt(),
                        .pelu_vip = record["pelu_vip"].toInt(),
                        .line_id = record["line_id"].toText(),
                        .record = record};
    // Has to wait until the message exists, because it needs the leader id with its default
    // already filled in.
    message.avatar_info = AvatarInfo::of(record["avatar_info"], message.leader_id);
    date(message, record["time"]);
    return message;
}

// Only side 1 is the player, and any other value makes the line the support's. The listener and
// `line_id` stay empty.
ChatMessage ChatMessage::ofSupport(const Json& record) {
    const bool isMine = record["side"].toInt() == 1;
    ChatMessage message{.uid = isMine ? user().uid_ : std::string(customer),
                        .name = isMine ? user().name_ : Language::getLanTable("CommonRulesTip1")["feedback"].toText(),
                        .say = record["msg"].toText(),
                        .leader_id = user().leader_id_.empty() ? "1_leader" : user().leader_id_,
                        .lv = isMine ? user().lv_ : 99,
                        .viplv = isMine ? user().viplv_ : 0};
    message.avatar_info = isMine ? user().avatar_info_ : AvatarInfo{.avatar = std::string(customer)};
    date(message, record["create_time"]);
    return message;
}

bool ChatMessage::isMine() const {
    return uid == user().uid_;
}

// Takes both directions: between "7" and "9" it accepts 7 to 9 and 9 to 7, but not what 9 says to
// "world".
bool ChatMessage::isBetween(std::string_view me, std::string_view partner) const {
    return (uid == me && listener == partner) || (uid == partner && listener == me);
}
