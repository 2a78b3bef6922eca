#pragma once

#include "server/Call.h"

// Money that a store or a payment channel has taken for one product.
struct Payment {
    std::string id;       // the store's transaction, or the platform's order
    std::string product;  // its id
    std::string proof;    // of a store: the receipt in Base64, or the signature of the purchase data
    std::string uid;      // who paid, where the channel knows that
    std::string order;    // the game's order, where the payment carries one
    bool credited = false;
    RECORD(id, product, proof, uid, order, credited)
};

// The diamonds of the account's top-ups on the game days that begin in that span; it knows the last thirty.
int64_t toppedUpWithin(const Account&, int64_t start, int64_t end);
int64_t largestTopUpWithin(const Account&, int64_t start, int64_t end);

// Stands in for the stores and the payment platform, which this server can't ask: a payment is real when its ledger has
// it. The ledger serves all areas, so that no payment is credited twice, whoever presents it.
namespace PaymentProvider {

void take(World&, const Payment&);  // the game server has yet to hear of it
// The provider's own word to the game server, which credits the one who paid. False for an unknown payment.
bool notify(World&, const std::string& paymentId, int64_t now);

bool serves(std::string_view path);
std::string answerMyCardSync(World&, std::string_view form, std::string_view key, int64_t now);

}  // namespace PaymentProvider
