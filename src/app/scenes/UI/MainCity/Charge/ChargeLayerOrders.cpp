// The top-up screen's orders: from the tap on a product to the server's word that it is credited.

#include "app/Common/Dialogs/ConnectDlg.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/TopUp/PaymentRoad.h"
#include "app/Data/TopUp/PurchaseQueue.h"
#include "app/Data/TopUp/ReplacementOrder.h"
#include "app/Host/HostPayments.h"
#include "app/Network/HttpComm.h"
#include "app/scenes/UI/MainCity/Charge/ChargeCellNode.h"
#include "app/scenes/UI/MainCity/Charge/ChargeLayer.h"

namespace {

using Road = PaymentRoad::Kind;

// Off the app store road the list rests this long after an order; the second value spaces the
// checks for the credit.
constexpr double listRest = 2, checkInterval = 2;  // seconds
// Ten checks two seconds apart cover about 20 seconds, longer if the connection is busy, as a
// skipped turn is not counted.
constexpr int mostChecks = 10;

// Turns while the app store asks the player.
class ChargeDlgLayer final : public Layer {
    void init() override { ConnectDlg::loadSpinner(*this); }
};

std::string serverId() {
    return std::to_string(Json(user().areaid_).toInt());
}

}  // namespace

// The pointer leads into products_ and dies with the next redraw, so it must not be kept.
const ChargeData::Product* ChargeLayer::productOf(std::string_view id) const {
    const auto found = std::ranges::find(products_, id, &ChargeData::Product::id);
    return found == products_.end() ? nullptr : &*found;
}

void ChargeLayer::productTapped(const std::string& id) {
    // On this road a tap creates no order; the reply to this request leads to openMorePayment.
    if (PaymentRoad::current().kind == Road::hostPage) return void(send(Req::MainSetChargeTag));
    const ChargeData::Product* product = productOf(id);
    // A tap is dropped while the list is locked, a request is on its way or the product is no
    // longer listed.
    if (!product || listLock_ || the<HttpComm>().isHttpConn || isSending(Req::MainCreate_Order)) return;
    // A card already held is not sold again.
    if (product->isCard() && product->has_buy == true) return showToast(getLanText("haveBuy"));
    if (!the<ChargeData>().getChargeInfo().credits_at_once) return order(id);  // whoever takes money asks himself
    // The question can stay open across a redraw, so its answer carries the id and not the product
    // pointer.
    open<TipNode>(*this, TipNode::okCancel(getLanText("ChargeQuestion", product->item_name,
                                                      ChargeCellNode::priceOf(*product, channel_)),
                                           [this, id] { order(id); }));
}

void ChargeLayer::order(const std::string& id) {
    send(Req::MainCreate_Order, {{"item_id", id}, {"channel", channel_}});
    listLock_ = list_->touchLock.hold();
    // An older timer still running would free the lock just taken too early.
    unlockTimer_.stop();
    // The app store takes as long as the player does, so there the lock waits for the store's or
    // the server's answer and not for a timer.
    if (PaymentRoad::current().kind != Road::appStore) unlockTimer_ = after(listRest, [this] { listLock_ = nullptr; });
}

void ChargeLayer::orderCreated(const std::string& productId) {
    redraw();  // a server that takes no money has credited it already
    markChanged();
    const Road road = PaymentRoad::current().kind;
    if (road == Road::appStore) return purchaseInStore(productId);
    // Looked up after the redraw above, which has replaced the products.
    const ChargeData::Product* product = productOf(productId);
    const std::optional<std::string>& order = the<ChargeData>().getProductOrder();
    if (road != Road::hostPay || !product || !order) return;
    Host::PayZQ({.serverId = serverId(),
                 .userId = user().uid_,
                 .productId = productId,
                 .productName = product->item_name,
                 .order = *order,
                 .amount = product->price});
    // The result of the payment call is not read here; whether the diamonds have arrived is learnt
    // by asking the server about this order.
    startConfirming(Req::MainCheckCpDefine, {{"cp_define", *order}});
}

void ChargeLayer::purchaseInStore(const std::string& productId) {
    GameStore& store = GameStore::getInstance();
    const GameStore::Status status = store.getStoreStatus();
    // A store that is not ready is told to load and the list is freed. The player has to tap
    // again, which creates a new order.
    if (status == GameStore::Status::loading || status == GameStore::Status::noProducts) {
        listLock_ = nullptr;
        store.loadStore();
        return showToast(getLanText("ChargeLayerTip4"));
    }
    // The list lock alone would leave the rest of the scene open to taps while the store's own
    // dialog is up.
    sceneBlock_ = the<Director>().running().inputLock.hold();
    spinner_ = addLBChild(make<ChargeDlgLayer>());
    store.purchaseProduct(productId);
}

void ChargeLayer::storeAnswered(GameStore::Event event, const Json& transaction) {
    // Without a spinner nobody here is waiting, so a restored transaction is no answer to a
    // purchase of this screen.
    if (event == GameStore::TRANSACTION_RESTORED && !spinner_) return;
    sceneBlock_ = nullptr;
    if (spinner_) spinner_->remove();
    if (event == GameStore::TRANSACTION_PURCHASED) {
        const Json record = PurchaseQueue::appStoreRecord(transaction["transactionIdentifier"]);
        // The list stays locked here until receiptAnswered frees it, on success and on refusal
        // alike.
        send(Req::KREQ_ChargeApple, PurchaseQueue::receiptUpload(record));
        return;
    }
    listLock_ = nullptr;
    showToast(getLanText("ChargeLayerTip5"));
}

void ChargeLayer::receiptAnswered(const Json& reply) {
    listLock_ = nullptr;
    // The record stays in the queue, and re-delivery is switched back on even though the screen is
    // still open.
    if (reply["status"] != "success") return the<ReplacementOrder>().setOpenSaveProduct(true);
    Host::purchasedTracking(reply["price"], the<ChargeData>().getOvixUserId());
    // Removed only after the server has confirmed the receipt; taken out earlier, a paid purchase
    // could be lost.
    PurchaseQueue::remove(APPSTORE_PURCHASE_DATA, PurchaseQueue::appStoreRecord(sent()["transaction_id"]));
    if (sent()["cp_define"].exists())
        startConfirming(Req::MainCheckCpDefine, {{"cp_define", sent()["cp_define"]}});
    else
        send(Req::MainGetChargeInfo);  // a purchase of an earlier run has no order to ask for
}

void ChargeLayer::openMorePayment() {
    // Where there is no road no page is opened, but the checks still start.
    if (PaymentRoad::current().kind != Road::none) Host::showMorePayment(user().uid_, serverId());
    startConfirming(Req::MainCheckPfDefine);
}

void ChargeLayer::startConfirming(Request check, const Json& fields) {
    // Only one confirmation runs at a time: a new one drops the old timer and gets its full ten
    // checks.
    checksSent_ = 0;
    confirmTimer_.stop();
    confirmTimer_ = every(checkInterval, [this, check, fields] {
        if (checksSent_ == mostChecks) return confirmTimer_.stop();
        // A check counts only if it was really sent.
        if (!the<HttpComm>().getIsHttpBusy() && send(check, fields)) ++checksSent_;
    });
}

void ChargeLayer::checkAnswered(const Json& reply) {
    // Not credited yet: the timer goes on and asks again.
    if (!reply["charge_success"].toBool()) return;
    // Stopped before the alert, so that no further check is sent for a credit already announced.
    confirmTimer_.stop();
    QuickAlert::showDlg(getLanText("ChargeOk"), QuickAlert::Turn::oneAtATime);
    markChanged();
    redraw();
}
