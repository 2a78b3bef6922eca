/*
 * Finds how the running edition takes money by looking up the platform's name in a fixed table.
 */
#include "app/Data/TopUp/PaymentRoad.h"

#include <algorithm>

#include "app/MyApp.h"

namespace {

using enum PaymentRoad::Kind;

// For editions without a row: its empty `queueKey` makes `ReplacementOrder::tick` return before it
// sends anything.
constexpr PaymentRoad plain;
constexpr PaymentRoad roads[]{
    {"ios_en", "appstore", appStore, APPSTORE_PURCHASE_DATA},
    {"android_en", "googleplay", hostPay, GOOGLEPLAY_PURCHASE_DATA},
    {"android_weben", "googleplay", hostPage, GOOGLEPLAY_PURCHASE_DATA},
    {"android_qx", "mycard", none, MYCARD_PURCHASE_DATA, true},
    {"android_hk", "googleplay"},
};

}  // namespace

const PaymentRoad& PaymentRoad::current() {
    const auto row = std::ranges::find(roads, std::string_view(the<MyApp>().MYPlatform), &PaymentRoad::edition);
    return row == std::end(roads) ? plain : *row;
}
