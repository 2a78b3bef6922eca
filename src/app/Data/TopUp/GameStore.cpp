/*
 * Connects the host's store to the rest of the program. The constructor registers a listener with
 * the host and, if purchases are allowed, loads the products, which fill `products` and set
 * `storeStatus`. From then on each transaction that the host reports goes through
 * `transactionReported`, which queues a purchase, announces it through `events` and then finishes
 * it. The instance must exist before transactions can be heard, and `loadPurchaseProduct` does no
 * more than make it.
 */
#include "app/Data/TopUp/GameStore.h"

#include "app/Data/Player/UserData.h"
#include "app/Data/Shops/ChargeData.h"
#include "app/Data/TopUp/PurchaseQueue.h"
#include "app/MyApp.h"
#include "app/Openers.h"
#include "engine/base/Digest.h"
#include "engine/base/Settings.h"
#include "engine/scene/Director.h"

namespace {

constexpr int productNumbers[]{199, 499, 1599, 3099, 4999, 9999, 999, 6499};

// A state other than the three known texts, or none at all, becomes `TRANSACTION_UNKNOWN_ERROR`.
GameStore::Event eventOf(const Json& state) {
    if (state == "purchased") return GameStore::TRANSACTION_PURCHASED;
    if (state == "restored") return GameStore::TRANSACTION_RESTORED;
    return state == "failed" ? GameStore::TRANSACTION_FAILED : GameStore::TRANSACTION_UNKNOWN_ERROR;
}

}  // namespace

void loadPurchaseProduct() {
    GameStore::getInstance();
}

GameStore& GameStore::getInstance() {
    return theIfAny<GameStore>() ? the<GameStore>() : the<MyApp>().lifelong.add<GameStore>();
}

GameStore::GameStore() {
    HostBridge& host = the<HostBridge>();
    const auto listener = [this](const Json& transaction) { transactionReported(transaction); };
    // Off iOS, or when the host refuses the listener, no load starts and `storeStatus` stays
    // `notLoaded`.
    if (!host.isIos() || !host.call("Store.init", {}, *this, {{"transaction", listener}})) return;
    if (host.call("Store.canMakePurchases").value_or(Json()).toBool())
        loadStore();
    else
        host.alert({"IAP Error", "canMakePurchases() == false", {"Please check project config"}});
}

void GameStore::loadStore() {
    // The exchange marks the load as running and tells whether one already was. A store that is
    // loaded or came back empty can be loaded again.
    if (std::exchange(storeStatus, Status::loading) == Status::loading) return;
    std::vector<Json> ids;
    for (const int number : productNumbers)
        ids.push_back(the<MyApp>().settings.storeProductPrefix + ".rd." + std::to_string(number));
    const auto take = [this](const Json& list) {
        products.clear();
        for (const Json& product : list.items()) products[product["productIdentifier"].toText()] = product;
        storeStatus = products.empty() ? Status::noProducts : Status::loaded;
    };
    // A refused call is treated as an empty list. Otherwise the status would stay `loading` and
    // each later `loadStore` would return at once.
    if (!the<HostBridge>().call("Store.loadProducts", {{"ids", Json::array(ids)}}, *this, {{"callback", take}}))
        take({});
}

void GameStore::purchaseProduct(std::string_view productId) {
    HostBridge& host = the<HostBridge>();
    // The result of an accepted call arrives through `transactionReported`; only a call that can't
    // be made is answered here.
    if (host.isIos() && host.call("Store.purchase", {{"productIdentifier", productId}})) return;
    the<Director>().post(whileAlive([this] { events(TRANSACTION_FAILED, Json()); }));
}

std::string GameStore::getAppStoreReceipt() const {
    return base64Of(transaction_["receipt"].toText());
}

// A purchase that couldn't be written stays unfinished, so that the store reports it again in the next run.
void GameStore::transactionReported(const Json& transaction) {
    const Event event = eventOf(transaction["state"]);
    // Must come before `queueLastPurchase`, which reads `transaction_`. Restored and failed
    // transactions leave the last purchase in place.
    if (event == TRANSACTION_PURCHASED) transaction_ = transaction;
    const bool mayFinish = event != TRANSACTION_PURCHASED || queueLastPurchase();
    events(event, transaction);
    if (mayFinish) the<HostBridge>().call("Store.finishTransaction", transaction);
}

bool GameStore::queueLastPurchase() const {
    const Json id = transaction_["transactionIdentifier"];
    // A transaction that is reported again must not be queued twice. Flushing once more also gives
    // a record whose earlier write failed another chance to reach the disk.
    if (id.exists() && PurchaseQueue::appStoreRecord(id).exists()) return the<Settings>().flush();
    const ChargeData* data = theIfAny<ChargeData>();  // not before the login
    const bool hasOrder = data && data->getProductOrder();
    return PurchaseQueue::append(APPSTORE_PURCHASE_DATA, {{"qx_order", hasOrder ? *data->getProductOrder() : Json()},
                                                          {"game_uid", the<UserData>().getUserInfo().uid_},
                                                          {"appstore_receipt", getAppStoreReceipt()},
                                                          {"ovix_time", transaction_["date"]},
                                                          {"ovix_transaction_id", id},
                                                          {"ovix_user_id", data ? data->getOvixUserId() : Json()}});
}
