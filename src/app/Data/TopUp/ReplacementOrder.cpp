/*
 * Sends queued purchases to the server again, one at a time. A tick of `TeamHttpComm` picks the
 * record at `turn_` and sends it in the way its queue key asks for; the answer, refusal or
 * exception ends in `settle`, which frees the next tick and either removes the record or passes
 * the turn on.
 */
#include "app/Data/TopUp/ReplacementOrder.h"

#include "app/Data/TopUp/PaymentRoad.h"
#include "app/Data/TopUp/PurchaseQueue.h"
#include "app/Host/HostPayments.h"
#include "app/MyApp.h"
#include "app/Network/HttpComm.h"
#include "app/Network/ServerClock.h"
#include "app/Network/TeamHttpComm.h"
#include "rules/Payments.h"

ReplacementOrder::ReplacementOrder() {
    the<TeamHttpComm>().ticked.listen(*this, [this] { tick(); });
}

void ReplacementOrder::tick() {
    const std::string_view key = PaymentRoad::current().queueKey;
    if (key.empty() || !isOpenSaveProduct || isComeFlag) return;
    // The MyCard request goes through `QXChargeHttpComm`, so a busy `HttpComm` doesn't hold it
    // back.
    if (key != MYCARD_PURCHASE_DATA && the<HttpComm>().getIsHttpBusy()) return;
    const std::vector<Json> records = PurchaseQueue::recordsOf(key);
    // After the last of three records fails, `turn_` is 3 and starts again at 0.
    if (turn_ >= records.size()) turn_ = 0;
    if (records.empty()) return;

    // A copy, because `settle` later finds the record in the queue by equality, wherever it then
    // stands.
    record_ = records[turn_];
    isComeFlag = true;
    if (key == APPSTORE_PURCHASE_DATA) leakAppStore(record_);
    if (key == GOOGLEPLAY_PURCHASE_DATA) leakGooglePlay(record_);
    if (key == MYCARD_PURCHASE_DATA) leakPayMyCard(record_);
}

void ReplacementOrder::leakAppStore(const Json& record) {
    send(Req::KREQ_ChargeApple, PurchaseQueue::receiptUpload(record));
}

void ReplacementOrder::leakGooglePlay(const Json& record) {
    send(Req::KREQ_ChargeGoogle, {{"responseData", record["googleplay_purchaseData"]},
                                  {"signature", percentEncode(record["googleplay_signature"].toText())}});
}

void ReplacementOrder::leakPayMyCard(const Json& record) {
    const std::string time = std::to_string(the<ServerClock>().getTimeStamp()), order = record["qx_order"].toText();
    const std::string sign = Payments::myCardSign("sdk", time, order, the<MyApp>().settings.myCardKey);
    the<QXChargeHttpComm>().sendPostRequest(
        Payments::myCardSync, *this,
        {{"mode", "sdk"}, {"time", time}, {"orderid", order}, {"from", "mobile"}, {"sign", sign}});
}

void ReplacementOrder::cbRequest(Request request, const Json& reply) {
    const bool isApple = request == Req::KREQ_ChargeApple;
    // An Apple order that the server has already completed counts as confirmed, or it would be
    // sent for ever.
    const bool confirmed = reply["status"] == "success" || (isApple && reply["msg"] == "order_has_completed");
    const bool removed = settle(confirmed);
    if (isApple && confirmed) Host::purchasedTracking(reply["price"], removed ? record_["ovix_user_id"] : Json());
}

bool ReplacementOrder::settle(bool confirmed) {
    isComeFlag = false;
    // After a removal `turn_` stays, since the next record has moved into that place.
    if (!confirmed) ++turn_;
    return confirmed && PurchaseQueue::remove(PaymentRoad::current().queueKey, record_);
}
