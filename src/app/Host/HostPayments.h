#pragma once

#include <string_view>

class Json;

// What topping up asks of a phone's host application. It relies on no answer: the game server says what was paid.
namespace Host {

struct Bill {
    std::string_view serverId, userId, productId, productName, order, amount;
};
void PayZQ(const Bill&);  // Android
void showMorePayment(std::string_view roleId, std::string_view serverId);
void purchasedTracking(const Json& price, const Json& storeAccountId);  // iOS: once for each confirmed purchase

}  // namespace Host
