/*
 * Stores each queue as the text of one JSON array in the device's settings. Every change reads the
 * whole list, alters it, writes it back and flushes, so no copy is kept in memory between calls.
 */
#include "app/Data/TopUp/PurchaseQueue.h"

#include <algorithm>

#include "config.h"
#include "engine/base/Services.h"
#include "engine/base/Settings.h"

namespace {

bool write(std::string_view key, const std::vector<Json>& records) {
    the<Settings>().set(key, Json::array(records).dump());
    return the<Settings>().flush();
}

}  // namespace

std::vector<Json> PurchaseQueue::recordsOf(std::string_view key) {
    const Json list = Json::parse(the<Settings>().getText(key));
    return list.isArray() ? list.items() : std::vector<Json>();
}

bool PurchaseQueue::append(std::string_view key, const Json& record) {
    std::vector<Json> records = recordsOf(key);
    records.push_back(record);
    return write(key, records);
}

// Compares whole records, so the caller must pass one just as it was read. Of two equal records
// one stays.
bool PurchaseQueue::remove(std::string_view key, const Json& record) {
    std::vector<Json> records = recordsOf(key);
    const auto found = std::find(records.begin(), records.end(), record);
    if (found == records.end()) return false;
    records.erase(found);
    write(key, records);
    return true;
}

Json PurchaseQueue::appStoreRecord(const Json& transactionId) {
    for (const Json& record : recordsOf(APPSTORE_PURCHASE_DATA))
        if (record["ovix_transaction_id"] == transactionId) return record;
    return {};
}

// Only renames fields for the server; `game_uid` stays behind in the queue.
Json PurchaseQueue::receiptUpload(const Json& record) {
    return {{"receipt", record["appstore_receipt"]},
            {"cp_define", record["qx_order"]},
            {"time", record["ovix_time"]},
            {"transaction_id", record["ovix_transaction_id"]},
            {"user_id", record["ovix_user_id"]}};
}
