/*
 * Prices the purchases that are limited by the day. `PurchaseKind::of` turns a word into the
 * fields to read and a way of pricing; `PriceList` then takes the limit from the VIP table and the
 * price from the row that `rowOf` picks. How many were bought already is passed in by the caller,
 * and nothing here changes it.
 */
#include "rules/trade/Prices.h"

#include <algorithm>

namespace {

struct Row {
    std::string_view word, countField, priceField;
    PurchaseKind::Pricing pricing = PurchaseKind::capped;
    std::string_view limitField{};  // where that is not the count's
};

// The shops share one price column and one limit, but each counts its refreshes in a field of its
// own.
constexpr Row refreshOf(std::string_view shop, std::string_view countField) {
    return {shop, countField, "buy_refresh_goods_coin", PurchaseKind::capped, "refresh_goods_times"};
}

// Found by `word`. A row that names no pricing is capped, and one that names no limit field uses
// its count field for the limit too.
constexpr Row kinds[]{
    {"stamina", "buy_statima_times", "buy_statima_coin", PurchaseKind::open},
    {"sstamina", "buy_s_statima_times", "buy_s_statima_coin", PurchaseKind::open},
    {"skill", "buy_skill_point_times", "buy_skill_point_coin"},
    {"ticket", "buy_ticket_times", "buy_ticket_coin"},
    {"resetDungeon", "reset_room_times", "reset_room_coin"},  // counted by room: the caller says how many
    {"gold", "buy_gold_times", "buy_gold_coin"},
    {"pvp", "buy_pvp_times", "buy_pvp_coin"},
    {"warlords", "buy_war_times", "buy_war_coin"},
    {"chaos", "buy_chaos_times", "buy_chaos_coin"},
    {"timeCome", "buy_time_times", "buy_time_coin"},
    {"loong", "buy_loong_times", "buy_loong_coin"},
    {"monsTower", "buy_mon_tower_times", "buy_mon_tower_coin"},
    refreshOf("normal_shop", "refresh_normal_shop"),
    refreshOf("general_shop", "refresh_general_shop"),
    refreshOf("guild_shop", "refresh_guild_shop"),
    refreshOf("pvp_shop", "refresh_pvp_shop"),
    refreshOf("war_shop", "refresh_war_shop"),
    refreshOf("chaos_shop", "refresh_chaos_shop"),
    {"TripodBuy", "buy_pray_times", "buy_pray_coin"},
    {"guidRed", "send_red_times", "", PurchaseKind::free},
    {"loongBreak", "loong_break_times", "", PurchaseKind::free},
};

// The row that prices the purchase of that number; 0: none does.
int64_t rowOf(const PurchaseKind& kind, int64_t number, int64_t limit) {
    switch (kind.pricing) {
    case PurchaseKind::open: return number;
    // With a limit of 3, the fourth purchase is priced by row 3. A limit of 0 gives row 0, which
    // costs nothing.
    case PurchaseKind::capped: return std::min(number, limit);
    case PurchaseKind::firstRow: return 1;
    case PurchaseKind::free: return 0;
    }
    return 0;
}

int64_t priceIn(const Json& priceTable, const PurchaseKind& kind, int64_t row, int64_t otherwise) {
    // `otherwise` stands in for a price the table lacks; row 0 is free and isn't looked up.
    return row > 0 ? priceTable[std::to_string(row)][kind.priceField].toInt(otherwise) : 0;
}

}  // namespace

PurchaseKind PurchaseKind::of(std::string_view word) {
    const Row* row = std::ranges::find(kinds, word, &Row::word);
    if (row == std::end(kinds)) {
        const std::string stem(word);
        // An unlisted "boss" reads "boss_times" for count and limit, and "boss_coin" in row 1 for
        // the price.
        return {stem + "_times", stem + "_times", stem + "_coin", firstRow};
    }
    PurchaseKind kind = ofFields(row->countField, row->priceField);
    kind.pricing = row->pricing;
    // `ofFields` has set the limit field to the count field, so only a different one is written
    // over it.
    if (!row->limitField.empty()) kind.limitField = row->limitField;
    return kind;
}

PurchaseKind PurchaseKind::ofFields(std::string_view countField, std::string_view priceField) {
    return {std::string(countField), std::string(countField), std::string(priceField)};
}

int64_t PriceList::limitOf(std::string_view limitField) const {
    return vipTable[std::to_string(vipLevel)][limitField].toInt();
}

Quote PriceList::next(const PurchaseKind& kind, int64_t bought) const {
    const int64_t limit = limitOf(kind.limitField);
    // After 3 purchases with a limit of 3, an open kind is priced by row 4 and a capped one by row
    // 3. A missing price shows as 0 here, unlike in `several`.
    return {priceIn(priceTable, kind, rowOf(kind, bought + 1, limit), 0), limit, bought};
}

Quote PriceList::several(const PurchaseKind& kind, int64_t bought, int64_t count) const {
    Quote quote{.limit = limitOf(kind.limitField), .bought = bought};
    const auto priceOf = [&](int64_t number) {
        // The number is held to the limit for open kinds too, so here they don't go on to higher
        // rows as in `next`.
        return priceIn(priceTable, kind, rowOf(kind, std::min(number, quote.limit), quote.limit), unpriced);
    };
    // A negative count becomes 0 and costs nothing.
    const int64_t allowed = std::clamp<int64_t>(count, 0, quote.left());
    for (int64_t i = 1; i <= allowed; ++i) quote.price += priceOf(bought + i);
    // With a limit of 5, 3 bought and a count of 4, two cost rows 4 and 5, and the other two cost
    // row 5 each.
    if (count > allowed) quote.price += (count - allowed) * priceOf(quote.limit);
    return quote;
}

// Pays for one purchase after the other, since each may have its own price. It goes through
// `several`, so a missing price costs 9999 instead of nothing. The subtraction that falls below 0
// ends the loop before that purchase is counted.
int64_t PriceList::affordable(const PurchaseKind& kind, int64_t bought, int64_t diamonds) const {
    const int64_t left = next(kind, bought).left();
    int64_t count = 0;
    while (count < left && (diamonds -= several(kind, bought + count, 1).price) >= 0) ++count;
    return count;
}

std::optional<VipGain> PriceList::nextLevelWithMore(std::string_view limitField) const {
    const int64_t own = limitOf(limitField);
    // Levels with the same limit or a lower one are passed over. From a limit of 3, levels with 3
    // and then 5 give the second of them and an extra of 2.
    for (int level = vipLevel + 1; level <= highestLevelAsked; ++level)
        if (const int64_t limit = vipTable[std::to_string(level)][limitField].toInt(); limit > own)
            return VipGain{level, limit - own};
    return {};
}
