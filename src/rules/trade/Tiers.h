#pragma once

#include <map>
#include <optional>

#include "engine/base/Json.h"

// From which number on which value holds: prices by the purchase's number, limits by VIP level.
using Tiers = std::map<int64_t, int64_t>;

Tiers readTiers(const Json& table);  // {"1": 10, "3": 20}
int64_t tierAt(const Tiers&, int64_t number, int64_t belowAll = 0);

// The purchases that follow those that were made, each at the price of its tier.
struct RisingPrice {
    Tiers tiers;
    int64_t listPrice = 0;  // before the first tier
    int64_t bought = 0;

    int64_t ofNext(int64_t count) const;
    // How many this money pays for. Nothing: it sets no cap, since the next one is free, or all are from some one on.
    std::optional<int64_t> affordable(int64_t money) const;
};
