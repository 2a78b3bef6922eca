#pragma once

#include "engine/base/Json.h"

// Purchases that were paid and that the server has yet to confirm, oldest first, under one key of the device's
// settings. They belong to the device, not to a player. What can't be read as a list counts as an empty one.
namespace PurchaseQueue {

std::vector<Json> recordsOf(std::string_view key);
bool append(std::string_view key, const Json& record);  // whether it is on the disk
bool remove(std::string_view key, const Json& record);  // the first that is equal; whether there was one

// The App Store's: a record by its transaction, or nothing; and a record as the fields of `KREQ_ChargeApple`.
Json appStoreRecord(const Json& transactionId);
Json receiptUpload(const Json& record);

}  // namespace PurchaseQueue
