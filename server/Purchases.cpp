/*
 * Counts and charges daily purchases by the sender's VIP level.
 */
#include "server/Purchases.h"

PriceList pricesOf(const Call& call) {
    return {call.table("vipconfig"), call.table("buytimesconfig"), call.account.vipLv};
}

int64_t buyDaily(Call& call, const PurchaseKind& kind, int64_t times, std::string_view countedAs) {
    const PriceList prices = pricesOf(call);
    // The count comes first, as the price depends on how many were bought before; a Refusal from
    // the payment undoes it.
    const int64_t bought =
        call.useDaily(countedAs.empty() ? kind.countField : countedAs, prices.limitOf(kind.limitField), times);
    call.pay("coin", prices.several(kind, bought, times).price);
    return bought;
}

void sayTooLate(Call& call, std::string_view why) {
    call.reply("msgEx", why);
}
