/*
 * Keeps a socket to the chat server, shares its frames out by type and stores which channels are
 * unread. `getInstance` connects when there is no socket; a loss drops the socket and starts a
 * timer that connects again. Outgoing content gets the sender's fields before it is framed. The
 * unread flags and the highest line number heard go to the settings on each change and are read
 * back when the player changes.
 */
#include "app/Data/Social/WebSocketProxy.h"

#include <algorithm>

#include "app/Data/Player/User.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Toast.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/scene/Director.h"

namespace {

constexpr double reconnectEvery = 5;

std::string noteKey() {
    return "chat_" + user().uid_;
}

}  // namespace

WebSocketProxy& WebSocketProxy::getInstance() {
    auto& proxy = the<WebSocketProxy>();
    if (!proxy.wsSendText_) proxy.connect();
    return proxy;
}

// The address says who the player is, so no event logs it.
void WebSocketProxy::connect() {
    // Comes first, so that the flags and the mark belong to this player before `isNews` judges a
    // line.
    recall();
    wsSendText_.emplace(the<MyApp>().CHATCURL + "chat/?uid=" + user().uid_);
    wsSendText_->onOpen = [] { logInfo("chat: connected"); };
    wsSendText_->onMessage = [this](const std::string& text) { wsSendTextMessage(text); };
    wsSendText_->onClose = [this](const std::string& reason) {
        logInfo("chat: " + reason);
        wsSendTextClose();
    };
}

void WebSocketProxy::wsSendTextClose() {
    wsSendText_.reset();
    reTalk = false;
    // The timer runs on after a reconnection, and its ticks do nothing until the socket is lost
    // again, so one is enough.
    if (wbScheduler_.running()) return;
    wbScheduler_ = the<Director>().background().every(reconnectEvery, [this] {
        if (!wsSendText_) connect();
    });
}

void WebSocketProxy::addListene(WebTarget& target, std::string_view type) {
    std::vector<Weak<WebTarget>>& targets = listener_[std::string(type)];
    // Dead targets are swept out here. A live one is added once, or it would get each frame twice.
    std::erase_if(targets, [](const Weak<WebTarget>& one) { return !one; });
    if (std::ranges::none_of(targets, [&](const Weak<WebTarget>& one) { return one.get() == &target; }))
        targets.emplace_back(target);
}

void WebSocketProxy::wsSendTextMessage(const std::string& text) {
    distribute(Json::parse(text));
}

void WebSocketProxy::distribute(const Json& frame) {
    const auto found = listener_.find(frame["type"].toText());
    if (found == listener_.end()) return;
    const std::string type = found->first;
    // Goes through a copy, because a target may call `addListene` from its callback and change the
    // list. Each is tested just before its turn, as an earlier callback may have destroyed it.
    for (const auto targets = found->second; const Weak<WebTarget>& target : targets)
        if (target) target->cbWebRequest(type, frame["content"].orElse(Json::object()));
}

bool WebSocketProxy::sendRequest(const Params& params, const Json& content) {
    // Registered before sending, so the target is listening when the answer comes. It stays
    // registered even if the sending fails.
    if (params.target) addListene(*params.target, params.reqType);
    const Json frame{{"type", params.reqType}, {"content", setContet(content)}};
    if (wsSendText_ && wsSendText_->send(frame.dump())) return true;
    showToast(Language::getLanText("WebSocketProxyTip1"));
    return false;
}

int64_t WebSocketProxy::newLineId() {
    // A time stamp of 1700000000 gives an id between 1700000000000 and 1700000000999.
    return the<ServerClock>().getTimeStamp() * 1000 + the<Random>().between(0, 999);
}

Json WebSocketProxy::setContet(const Json& content) {
    const UserModule& me = user();
    return content.with({{"area_id", me.areaid_},
                         {"uid", me.uid_},
                         {"name", me.name_},
                         {"leader_id", me.leader_id_.empty() ? "1_leader" : me.leader_id_},
                         {"lv", me.lv_},
                         {"viplv", me.viplv_},
                         {"pelu_vip", me.pelu_vip_},
                         {"time", the<ServerClock>().getTimeStamp()},
                         {"avatar_info", {{"avatar", me.avatar_info_.avatar}, {"frame", me.avatar_info_.frame}}},
                         {"shaper", me.shaper_}});
}

void WebSocketProxy::setRedTip(std::string_view key, bool unread) {
    if (key.empty() || unread == ChatRedTip_.contains(key)) return;
    if (unread)
        ChatRedTip_.emplace(key);
    else
        ChatRedTip_.erase(std::string(key));
    remember();
}

bool WebSocketProxy::getRedTip(std::string_view key) const {
    if (!ComFunc::checkOpen(Feature::chat, Quiet::yes)) return false;
    if (key.empty()) return !ChatRedTip_.empty();
    if (key != anyPrivate) return ChatRedTip_.contains(key);
    // Private channels have no fixed names, so whatever is neither world nor guild counts as one.
    return std::ranges::any_of(ChatRedTip_, [](const std::string& one) { return one != world && one != guild; });
}

void WebSocketProxy::forgetTalksBut(const std::set<std::string>& privateKeys) {
    const auto isOver = [&](const std::string& key) {
        return key != world && key != guild && !privateKeys.contains(key);
    };
    if (std::erase_if(ChatRedTip_, isOver) > 0) remember();
}

// A server that doesn't number its lines dates them.
bool WebSocketProxy::isNews(const Json& line) {
    const int64_t number = line["id"].orElse(line["time"]).toInt();
    if (number <= latestHeard_) return false;
    latestHeard_ = number;
    remember();
    return true;
}

void WebSocketProxy::remember() {
    std::vector<Json> unread(ChatRedTip_.begin(), ChatRedTip_.end());
    the<Settings>().set(noteKey(), Json{{"heard", latestHeard_}, {"unread", Json::array(unread)}}.dump());
}

void WebSocketProxy::recall() {
    // `exchange` stores the present uid and gives back the previous one. When the same player
    // reconnects they are equal, and the flags in memory stay.
    if (std::exchange(rememberedFor_, user().uid_) == user().uid_) return;
    const Json note = Json::parse(the<Settings>().getText(noteKey()));
    latestHeard_ = note["heard"].toInt();
    ChatRedTip_.clear();
    for (const Json& key : note["unread"].items()) ChatRedTip_.insert(key.toText());
}
