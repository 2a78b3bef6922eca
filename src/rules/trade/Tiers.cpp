/*
 * Reads prices that hold from a given number up to the next entry, and adds them up or spends
 * money on them. `tierAt` answers for a single number, and `RisingPrice` builds on it, counting
 * from the purchase after `bought`.
 */
#include "rules/trade/Tiers.h"

#include <algorithm>

Tiers readTiers(const Json& table) {
    Tiers tiers;
    table.eachMember([&](std::string_view from, const Json& value) { tiers[Json(from).toInt()] = value.toInt(); });
    return tiers;
}

int64_t tierAt(const Tiers& tiers, int64_t number, int64_t belowAll) {
    // The first tier that starts beyond the number; the one before it applies. With {1: 10, 5:
    // 20}, 4 gives 10, 5 gives 20, and 0 gives `belowAll`.
    const auto above = tiers.upper_bound(number);
    return above == tiers.begin() ? belowAll : std::prev(above)->second;
}

int64_t RisingPrice::ofNext(int64_t count) const {
    int64_t sum = 0;
    for (int64_t i = 1; i <= count; ++i) sum += tierAt(tiers, bought + i, listPrice);
    return sum;
}

std::optional<int64_t> RisingPrice::affordable(int64_t money) const {
    // No count is given if the next purchase is free, nor further down if the last tier is.
    if (ofNext(1) <= 0) return {};
    for (int64_t count = 0;;) {
        const int64_t number = bought + count + 1;
        const int64_t price = std::max<int64_t>(tierAt(tiers, number, listPrice), 0);
        const auto nextTier = tiers.upper_bound(number);
        if (nextTier == tiers.end()) return price > 0 ? std::optional(count + money / price) : std::nullopt;

        // Goes tier by tier. With {1: 10, 4: 20}, none bought and 70 to spend, three cost 30, and
        // the remaining 40 pay for two more: 5.
        const int64_t inTier = nextTier->first - number;
        if (price > 0 && money / price < inTier) return count + money / price;
        count += inTier;
        money -= inTier * price;
    }
}
