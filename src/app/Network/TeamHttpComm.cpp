/*
 * Polls the server on a background timer, with one transfer under way at most. Each tick may send
 * a signed request naming the guild parts wanted; its reply sets the clock, then passes on news,
 * guild and property.
 */
#include "app/Network/TeamHttpComm.h"

#include "app/MyApp.h"
#include "app/Network/HttpComm.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "rules/protocol/SignedQuery.h"

namespace {

constexpr double period = 5;

}  // namespace

void TeamHttpComm::doRequestBroadcast(bool on) {
    is_getLoongData = false;
    if (!on) return timer_.stop();
    // A repeated switch-on keeps the running timer and its rhythm.
    if (!timer_.running()) timer_ = the<Director>().background().every(period, [this] { tick(); });
}

void TeamHttpComm::setIsGetLoongData(bool on, WeakCallback<> onStored) {
    is_getLoongData = on;
    loongCallback = std::move(onStored);
}

void TeamHttpComm::watchGuild(std::string_view field, WeakCallback<> onStored) {
    watchers_.emplace_back(field, std::move(onStored));
}

void TeamHttpComm::tick() {
    // While a reply is awaited, ticks send nothing and aren't made up for later.
    if (canSend && !broadcastDisable.held()) sendRequest();
    ticked();
}

void TeamHttpComm::sendRequest() {
    const MyApp& app = the<MyApp>();
    const std::string method(Requests::methodOf(Req::MainNoticeWorld));
    // Fields whose watchers are gone are no longer asked for.
    std::erase_if(watchers_, [](const auto& watcher) { return !watcher.second; });
    Json wanted{{"loong_data", is_getLoongData}};
    for (const auto& [field, onStored] : watchers_) wanted = wanted.with(field, true);
    const std::string content = SignedQuery::contentOf(the<HttpComm>().getConfigInfo(wanted));
    // The signature covers `method` and `content` exactly as they stand in the address, so both
    // must use the same strings.
    Http::Request transfer{.url = app.LOGICURL + "api/?method=" + method + "&content=" + content +
                                  "&timestamp=" + std::to_string(the<ServerClock>().getTimeStamp()) +
                                  "&signature=" + SignedQuery::signatureOf(method, content, app.settings.signKey),
                           .timeout = app.settings.requestTimeout};
    transfer.onDone = [this](const Http::Reply& reply) {
        // Comes before the check, so a failed transfer doesn't stop the poll.
        canSend = true;
        if (reply.ok()) dataParse(Json::parse(reply.body));
    };
    canSend = false;
    the<Http>().send(*this, std::move(transfer));
}

void TeamHttpComm::dataParse(const Json& reply) {
    // Read before "rc", so a refusal sets the clock too; a missing or zero time leaves it alone.
    if (const int64_t now = reply["server_now"].toInt(); now > 0) the<ServerClock>().setServerNow(now);
    if (reply["rc"].toInt(-1) != 0) return;
    const Json data = reply["data"];
    showNews_(data);
    if ((is_getLoongData || !watchers_.empty()) && data["guild"].exists()) {
        // The guild is stored before the callbacks, which are told that it is. The watchers are
        // copied because one may add another.
        keepGuild_(data["guild"]);
        if (is_getLoongData) loongCallback();
        for (const auto& watcher : std::vector(watchers_)) watcher.second();
    }
    the<Replies>().setMyCity(data["property"]);
}
