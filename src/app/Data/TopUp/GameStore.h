#pragma once

#include <map>

#include "engine/base/Json.h"
#include "engine/scene/Signal.h"

// The one bridge to the phone's app store. A purchase is in the queue on the disk before anybody hears of it, and only
// then is the store told that it is finished. The store takes one listener in a run, so the application owns this.
//
// The host offers the store as "Store.init" (whose callback "transaction" reports each transaction with its "state",
// "transactionIdentifier", "date" and "receipt"), "Store.canMakePurchases", "Store.loadProducts" (whose "callback" gets
// the list of products), "Store.purchase" and "Store.finishTransaction".
class GameStore final : public virtual Mortal {
public:
    enum Event { TRANSACTION_PURCHASED, TRANSACTION_RESTORED, TRANSACTION_FAILED, TRANSACTION_UNKNOWN_ERROR };
    enum class Status { noProducts = -1, notLoaded, loading, loaded };

    static GameStore& getInstance();  // makes it when it is first asked for

    GameStore();

    void loadStore();  // unless a load is running
    Status getStoreStatus() const { return storeStatus; }
    void purchaseProduct(std::string_view productId);  // the answer is an event, in a later frame

    // Of the last purchase; nothing before the first.
    const Json& getAppStoreTransaction() const { return transaction_; }
    std::string getAppStoreReceipt() const;  // in Base64

    Signal<Event, const Json&> events;  // with the transaction
    std::map<std::string, Json> products;

private:
    void transactionReported(const Json&);
    bool queueLastPurchase() const;

    Status storeStatus = Status::notLoaded;
    Json transaction_;
};
