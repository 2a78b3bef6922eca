#pragma once

#include "rules/trade/Prices.h"

// What the player's daily purchases cost now, by the VIP level and today's counts.
namespace ComFunc {

// The next one of a kind (`PurchaseKind::of`). `bought` is for a count that isn't in "vip_info": a room's resets.
Quote getNeedCoinByVip(std::string_view kind, std::optional<int64_t> bought = {});
// The next `count` together, of a kind that is named by its fields.
Quote getNeedCoinByVipTimeByTime(std::string_view countField, std::string_view priceField, int64_t count = 0);
int64_t getCanBuyNum(std::string_view countField, std::string_view priceField);  // with the player's diamonds
std::optional<VipGain> getNNextHaveTimes(std::string_view limitField);

}  // namespace ComFunc
