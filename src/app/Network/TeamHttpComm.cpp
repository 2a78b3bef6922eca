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
    if (!timer_.running()) timer_ = the<Director>().background().every(period, [this] { tick(); });
}

void TeamHttpComm::setIsGetLoongData(bool on, WeakCallback<> onStored) {
    is_getLoongData = on;
    loongCallback = std::move(onStored);
}

void TeamHttpComm::tick() {
    if (canSend && !broadcastDisable.held()) sendRequest();
    ticked();
}

void TeamHttpComm::sendRequest() {
    const MyApp& app = the<MyApp>();
    const std::string method(Requests::methodOf(Req::MainNoticeWorld));
    const std::string content =
        SignedQuery::contentOf(the<HttpComm>().getConfigInfo({{"loong_data", is_getLoongData}}));
    Http::Request transfer{.url = app.LOGICURL + "api/?method=" + method + "&content=" + content +
                                  "&timestamp=" + std::to_string(the<ServerClock>().getTimeStamp()) +
                                  "&signature=" + SignedQuery::signatureOf(method, content, app.settings.signKey),
                           .timeout = app.settings.requestTimeout};
    transfer.onDone = [this](const Http::Reply& reply) {
        canSend = true;
        if (reply.ok()) dataParse(Json::parse(reply.body));
    };
    canSend = false;
    the<Http>().send(*this, std::move(transfer));
}

void TeamHttpComm::dataParse(const Json& reply) {
    if (const int64_t now = reply["server_now"].toInt(); now > 0) the<ServerClock>().setServerNow(now);
    if (reply["rc"].toInt(-1) != 0) return;
    const Json data = reply["data"];
    showNews_(data);
    if (is_getLoongData && data["guild"].exists()) {
        keepGuild_(data["guild"]);
        loongCallback();
    }
    the<Replies>().setMyCity(data["property"]);
}
