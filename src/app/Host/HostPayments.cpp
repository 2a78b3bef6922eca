/*
 * Sends top-up requests to the host application and returns without reading any answer. Where the
 * platform has no matching operation, the functions do nothing.
 */
#include "app/Host/HostPayments.h"

#include "engine/base/Services.h"
#include "engine/device/HostBridge.h"

void Host::PayZQ(const Bill& bill) {
    HostBridge& host = the<HostBridge>();
    if (!host.isAndroid()) return;
    // The host reads the bill by position, so the order of these fields must stay. The empty
    // callback drops whatever the host reports about the payment.
    host.call("PayZQ",
              Json::array({bill.serverId, bill.userId, bill.productId, bill.productName, bill.order, bill.amount}), {},
              {{"callback", [](const Json&) {}}});
}

void Host::showMorePayment(std::string_view roleId, std::string_view serverId) {
    HostBridge& host = the<HostBridge>();
    if (host.isAndroid()) host.call("ShowMorePayment", Json::array({roleId, serverId}));
    if (host.isIos()) host.call("ZQViewController.showMorePayment", {{"roleId", roleId}, {"serverId", serverId}});
}

void Host::purchasedTracking(const Json& price, const Json& storeAccountId) {
    HostBridge& host = the<HostBridge>();
    if (host.isIos()) host.call("ZQViewController.purchasedTracking", {{"price", price}, {"userId", storeAccountId}});
}
