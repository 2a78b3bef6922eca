#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

inline constexpr int64_t lateMealPrice = 20;  // of a free meal whose hours are over
inline constexpr int64_t renamePrice = 300;   // of another name for the player

// Something that diamonds buy a number of times a day: where its count, its limit and its prices stand.
struct PurchaseKind {
    enum Pricing {
        open,      // by the purchase's number, also beyond the limit
        capped,    // beyond the limit, as the last one allowed
        firstRow,  // always as the first
        free,      // there is only a limit
    };

    std::string countField;  // of the player's "vip_info"
    std::string limitField;  // of "vipconfig"
    std::string priceField;  // of "buytimesconfig"
    Pricing pricing = capped;

    // "stamina", "pvp", "normal_shop" and so on. Any other word K is limited by K_times and costs the first K_coin.
    static PurchaseKind of(std::string_view word);
    static PurchaseKind ofFields(std::string_view countField, std::string_view priceField);
};

// Where a player stands with one kind of purchase today.
struct Quote {
    int64_t price = 0;  // of the next one, or of all that were asked about
    int64_t limit = 0;
    int64_t bought = 0;

    int64_t left() const { return limit > bought ? limit - bought : 0; }
    bool operator==(const Quote&) const = default;
};

// The first VIP level above the player's that allows more of something, and how many more.
struct VipGain {
    int level = 0;
    int64_t extra = 0;

    bool operator==(const VipGain&) const = default;
};

// The daily limits and prices at one VIP level. What the tables lack counts as 0.
struct PriceList {
    static constexpr int64_t unpriced = 9999;  // stands in for a missing price in a sum
    static constexpr int highestLevelAsked = 20;

    Json vipTable, priceTable;
    int vipLevel = 0;

    int64_t limitOf(std::string_view limitField) const;
    Quote next(const PurchaseKind&, int64_t bought) const;
    // The next `count` together; those beyond the limit cost what the last one allowed does.
    Quote several(const PurchaseKind&, int64_t bought, int64_t count) const;
    // How many of those that are left these diamonds pay for.
    int64_t affordable(const PurchaseKind&, int64_t bought, int64_t diamonds) const;
    std::optional<VipGain> nextLevelWithMore(std::string_view limitField) const;
};
