/*
 * Reads a shop's record into one article and works out its price and how often it can be bought.
 * update takes the plain fields first, then the offer, then the prices, which need the count of
 * past purchases. Prices and limits come in steps, looked up by purchase number and by VIP level.
 */
#include "app/Data/Shops/ShopModule.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"

namespace {

void takeSteps(Tiers& tiers, const Json& table) {
    if (table.exists()) tiers = readTiers(table);
}

// An article with a single price has no entry 1, and its second currency and amount stay as they
// were.
void takePrice(std::string& currency, int64_t& amount, const std::vector<StuffCount>& prices, size_t which) {
    if (which >= prices.size()) return;
    currency = prices[which].id;
    amount = prices[which].num;
}

}  // namespace

ShopModule& ShopModule::update(const Json& record) {
    take(goods_id_, record["goods_id"]);
    take(name_, record["name"]);
    take(desc_, record["desc"]);
    take(quality_, record["quality"]);
    take(recommend_, record["recommend"]);
    take(buy_type_, record["buy_type"]);
    takeSteps(buy_times_, record["buy_times"]);
    take(bought_times_, record["bought_times"]);
    take(left_times_, record["left_times"]);
    take(is_sold_, record["is_sold"]);
    take(need_vip_, record["need_vip"]);
    take(guild_lv_, record["guild_lv"]);
    take(show_lv_, record["show_lv"]);
    take(start_time_, record["start_time"]);
    take(end_time_, record["end_time"]);
    takeOffer(record["offer"]);
    takePrices(record);
    return *this;
}

void ShopModule::takeOffer(const Json& offer) {
    const std::vector<StuffCount> entries = readAwardMap(offer);
    // Only the first entry is sold; without one, the former offer stays.
    if (entries.empty()) return;
    const StuffId id(entries[0].id);
    offerId_ = id.bare;
    offerIdOld_ = entries[0].id;
    offerNum_ = entries[0].num;
    exPatch_ = id.isPatch;
    exMessage_ = id.isMessage;
    isCard_ = id.isCard();
    stuffInfo_ = ComFunc::getAwardInfo(entries[0]);
}

void ShopModule::takePrices(const Json& record) {
    const std::vector<StuffCount> prices = readAwardMap(record["price"]);
    takePrice(priceType_, listPrice_, prices, 0);
    takePrice(priceType2_, priceNum2_, prices, 1);
    takePrice(priceTypeOld_, priceNumOld_, readAwardMap(record["old_price"]), 0);
    takeSteps(buy_times_price_, record["buy_times_price"]);
    // The price shown is that of the next purchase: after 2 bought, the third. It comes last
    // because it needs both the list price and the steps.
    if (!prices.empty()) priceNum_ = getPriceByTimes(bought_times_ + 1);
}

int64_t ShopModule::getPriceByTimes(int64_t n) const {
    return tierAt(buy_times_price_, n, listPrice_);
}

int64_t ShopModule::getTimesByVip(int vipLevel) const {
    return vipLevel < 0 ? 0 : tierAt(buy_times_, vipLevel);
}

// Answers the first listed level above the given one that allows more purchases, or 0. With limits
// of 1 at levels 0 and 3 and 2 at level 5, level 0 gets 5.
int ShopModule::vipWithMore(int vipLevel) const {
    for (const auto& [level, times] : buy_times_)
        if (level > vipLevel && times > getTimesByVip(vipLevel)) return int(level);
    return 0;
}
