/*
 * Sends the player's words to the support staff over HTTP and passes the parsed reply to the
 * target set last. The kind of request picks both the operation, which ends the path, and the
 * query after it. The reply comes later, so the target is held weakly and tested before it is
 * called.
 */
#include "app/Data/Social/CustomerChatHttpComm.h"

#include "app/Data/Player/User.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Openers/Toast.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "rules/protocol/InputChecks.h"

namespace {

constexpr double timeout = 15;

std::string operationOf(CustomerRequest request) {
    return request == CustomerRequest::createRoom ? "cuschat_create_room"
           : request == CustomerRequest::chat     ? "cuschat_chat"
                                                  : "cuschat_get";
}

std::string queryOf(CustomerRequest request, std::string_view text) {
    const std::string query = "?uid=" + user().uid_;
    // Fetching needs the uid alone. The other two kinds add the name, encoded because free text
    // may hold characters that a query can't carry.
    if (request == CustomerRequest::get) return query;
    if (request == CustomerRequest::createRoom)
        return query + "&name=" + ComFunc::encodeURI(user().name_) + "&device=phone";
    return query + "&talker_name=" + ComFunc::encodeURI(user().name_) + "&device=phone&msg=" + ComFunc::encodeURI(text);
}

}  // namespace

// What was written is nobody else's business: the log has the operation and the status.
void CustomerChatHttpComm::sendRequest(CustomerRequest request, CustomerTarget& target, std::string_view text) {
    target_ = target;
    Http::Request transfer{.url = the<MyApp>().INFOURL + operationOf(request) + queryOf(request, text),
                           .timeout = timeout};
    transfer.onDone = [this, request](const Http::Reply& reply) {
        logInfo(operationOf(request) + ": " + std::to_string(reply.status));
        if (reply.status == 200) {
            if (target_) target_->cbCustomerRequest(request, Json::parse(reply.body));
        } else if (request != CustomerRequest::get) {
            // A failed fetch stays silent. A failed room or message is reported, or the player
            // would take it as sent.
            showToast(Language::getLanText("WebSocketProxyTip1"));
        }
    };
    the<Http>().send(*this, std::move(transfer));
}
