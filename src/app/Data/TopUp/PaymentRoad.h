#pragma once

#include <string_view>

// How an edition takes money. A row of the table in PaymentRoad.cpp.
struct PaymentRoad {
    enum class Kind {
        none,      // the order is created, and nothing follows
        appStore,  // a purchase through `GameStore`, whose receipt is uploaded
        hostPay,   // the host's pay call
        hostPage,  // no order: the host's page of further payments
    };

    std::string_view edition;
    std::string_view channel = "appstore";  // whose products it shows first
    Kind kind = Kind::none;
    std::string_view queueKey;  // of the unconfirmed purchases that it sends again
    bool choosesChannel = false;

    static const PaymentRoad& current();
};
