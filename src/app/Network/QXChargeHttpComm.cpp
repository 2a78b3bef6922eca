/*
 * Posts a form to the payment platform and follows it to its end. sendPostRequest packs it as a
 * Post, transmit puts up the dialog and sends, and transferDone takes the dialog down before it
 * tells the target, posts again or toasts. A copy of the Post travels in the transfer's callback,
 * so that autoRetry can send the same form again.
 */
#include "app/Network/QXChargeHttpComm.h"

#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/NetDialog.h"
#include "app/Openers.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"
#include "rules/Payments.h"

namespace {
constexpr int failuresBeforeToast = 3;
}

void QXChargeHttpComm::sendPostRequest(std::string operation, ChargeTarget& target, QueryFields form) {
    transmit({std::move(operation), target, std::move(form)});
}

void QXChargeHttpComm::transmit(const Post& post) {
    showConnecting();
    const MyApp& app = the<MyApp>();
    const std::string& base = app.settings.QX_CHARE_URL.empty() ? app.INFOURL : app.settings.QX_CHARE_URL;
    Http::Request transfer{
        .url = base + "payment/" + post.operation, .form = post.form, .timeout = app.settings.requestTimeout};
    transfer.onDone = [this, post](const Http::Reply& reply) { transferDone(post, reply); };
    logInfo(transfer.url);
    the<Http>().send(*this, std::move(transfer));
}

// An answer that doesn't decode counts as lost.
void QXChargeHttpComm::transferDone(const Post& post, const Http::Reply& reply) {
    removeDlg();
    const Json answer = post.operation == Payments::myCardSync ? Json(reply.body) : Json::parse(reply.body);
    if (reply.ok() && answer.exists()) {
        if (post.target) post.target->cbChargeHttpCommRequest(post.operation, answer);
        return;
    }
    // 500 and 502 aren't posted again. A post that is retried tells its target nothing yet.
    if (reply.status != 500 && reply.status != 502 && autoRetry(post)) return;
    showToast(Language::getLanText(reply.status == 500   ? "exceptMsg2"
                                   : reply.status == 502 ? "exceptMsg3"
                                                         : "exceptMsg1"));
    if (post.target) post.target->cbChargeException(post.operation);
}

bool QXChargeHttpComm::autoRetry(const Post& post) {
    // Counts 1, 2, 0: two losses are posted again, the third is toasted.
    autoRetryTime = (autoRetryTime + 1) % failuresBeforeToast;
    if (autoRetryTime == 0) return false;
    transmit(post);
    return true;
}

void QXChargeHttpComm::showConnecting() {
    // Clears a dialog and a lock that are still held, so that they don't pile up.
    removeDlg();
    block_ = the<Director>().running().inputLock.hold();
    dialog_ = openConnectDlg({});
}

void QXChargeHttpComm::removeDlg() {
    block_ = nullptr;
    if (const Weak<Node> dialog = std::exchange(dialog_, {})) dialog->remove();
}
