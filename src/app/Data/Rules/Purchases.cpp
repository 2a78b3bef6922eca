/*
 * Prices the player's purchases by joining the dictionary's VIP and price tables with the player's
 * VIP level, today's counts and diamonds. The arithmetic itself is left to PriceList.
 */
#include "app/Data/Rules/Purchases.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "engine/base/Services.h"

namespace {

// Built anew for each question, so a changed VIP level counts at once.
PriceList prices() {
    return {the<DICT>().serverVipCfg, the<DICT>().serverBuyTimesCfg, user().viplv_};
}

int64_t boughtToday(std::string_view countField) {
    return user().vipInfo_[countField].toInt();
}

}  // namespace

Quote ComFunc::getNeedCoinByVip(std::string_view word, std::optional<int64_t> bought) {
    const PurchaseKind kind = PurchaseKind::of(word);
    // A given count replaces today's, even when it is 0.
    return prices().next(kind, bought.value_or(boughtToday(kind.countField)));
}

Quote ComFunc::getNeedCoinByVipTimeByTime(std::string_view countField, std::string_view priceField, int64_t count) {
    return prices().several(PurchaseKind::ofFields(countField, priceField), boughtToday(countField), count);
}

int64_t ComFunc::getCanBuyNum(std::string_view countField, std::string_view priceField) {
    return prices().affordable(PurchaseKind::ofFields(countField, priceField), boughtToday(countField), user().coin_);
}

std::optional<VipGain> ComFunc::getNNextHaveTimes(std::string_view limitField) {
    return prices().nextLevelWithMore(limitField);
}
