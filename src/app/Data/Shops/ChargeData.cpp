/*
 * Keeps what the server tells about top-ups and hands it to the screens. The constructor ties the
 * setters to the replies, and one reply can pass through several of them: that of a new order may
 * bring charge info, packs and awards besides the order. Charge info and orders replace what was
 * kept before, while a reply without them leaves it alone.
 */
#include "app/Data/Shops/ChargeData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

void ChargeData::FirstAward::update(const Json& record) {
    take(award, record["award"]);
    take(flash, record["flash"]);
}

void ChargeData::Product::update(const Json& record) {
    take(id, record["id"]);
    take(channel, record["channel"]);
    take(item_name, record["item_name"]);
    take(icon, record["icon"]);
    take(price, record["price"]);
    take(price_show, record["price_show"]);
    take(paymentCode, record["paymentCode"]);
    take(reward_type, record["reward_type"]);
    take(recommend, record["recommend"]);
    take(has_buy, record["has_buy"]);
    take(first_extra_coin, record["first_extra_coin"]);
    take(nonfirst_extra_coin, record["nonfirst_extra_coin"]);
    take(daily_coin, record["daily_coin"]);
}

// An order's reply has more than the order only from a server that credits it at once.
ChargeData::ChargeData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::MainGetChargeInfo, Req::MainCheckCpDefine, Req::MainCheckPfDefine, Req::MainCreate_Order},
               [this](const Json& data) {
                   setChargeInfo(data["charge_info"]);
                   setVipPackInfo(data["vip_pack_info"]);
               });
    // These replies are read for their packs alone; setVipPackInfo keeps the former ones when a
    // reply has none.
    replies.on(*this, {Req::GetBaseData, Req::MainBuy_VipPack},
               [this](const Json& data) { setVipPackInfo(data["vip_pack_info"]); });
    replies.on(*this, {Req::MainGetChargeInfo, Req::MainCreate_Order, Req::MainBuy_VipPack},
               [](const Json& data) { ComFunc::showAwardAlert(data["award_show"]); });
    replies.on(*this, {Req::MainCreate_Order}, [this](const Json& data) { setProductOrder(data["api_return"]); });
    replies.on(*this, {Req::KREQ_ChargeApple, Req::KREQ_ChargeGoogle},
               [this](const Json& data) { setApplePayStatus(data["status"]); });
    replies.on(*this, {Req::KREQOpenId}, [this](const Json& data) { take(partner.sdk_params, data["sdk_params"]); });
    replies.on(*this, {Req::MainGetFirstChargeAwardInfo},
               [this](const Json& data) { setFirstChargeAwardInfo(data["first_charge_award"]); });
}

void ChargeData::setChargeInfo(const Json& info) {
    if (!info.exists()) return;
    // Starting from a fresh Info keeps the former reply's values from lingering: the days of a
    // month card, for one, begin at -1 again.
    m_data = {};
    take(m_data.next_viplv, info["next_viplv"]);
    take(m_data.this_viplv_now_coin, info["this_viplv_now_coin"]);
    take(m_data.next_viplv_need_coin, info["next_viplv_need_coin"]);
    take(m_data.month_remain_day, info["month_remain_day"]);
    take(m_data.year_remain_day, info["year_remain_day"]);
    take(m_data.credits_at_once, info["credits_at_once"]);
    setChargeItemInfo(info["charge_item_info"]);
}

void ChargeData::setChargeItemInfo(const Json& items) {
    m_chargeInfoData.clear();
    // Indexing creates an empty list for each known channel. The loop below uses these keys as its
    // filter, so a product of a channel not named here is dropped, and a new channel has to be
    // added to this list.
    for (const char* channel : {"appstore", "googleplay", "mycard", "alipay", "paypal"}) m_chargeInfoData[channel];
    for (const Product& product : taken<std::vector<Product>>(items))
        if (m_chargeInfoData.contains(product.channel)) m_chargeInfoData[product.channel].push_back(product);
}

// Returns a copy, which stays valid when the next charge info clears the lists. An unknown channel
// gives an empty list.
std::vector<ChargeData::Product> ChargeData::getChargeItemInfo(std::string_view channel) const {
    const auto found = m_chargeInfoData.find(channel);
    return found == m_chargeInfoData.end() ? std::vector<Product>() : found->second;
}

void ChargeData::setProductOrder(const Json& result) {
    if (!result.exists()) return;
    m_order = taken<std::optional<std::string>>(result["billon"]);
    // Without a partner order this becomes an empty object, so that of an earlier order isn't left
    // beside the new one.
    partner.order = result["partner_order"].orElse(Json::object());
}

void ChargeData::setApplePayStatus(const Json& status) {
    take(m_applePayStatus, status);
}

// Levels are tried upwards, so the lowest one on sale wins: with level 1 bought (2) and levels 3
// and 4 open (1), the answer is 3. While the highest VIP level is unknown the loop doesn't run and
// there is no answer.
std::optional<int> ChargeData::firstVipPackOnSale() const {
    for (int level = 1; level <= the<UserData>().maxVipLevel.value_or(0); ++level)
        if (m_vipPackInfo[std::to_string(level)]["can_buy"].toInt() == 1) return level;
    return {};
}

void ChargeData::setFirstChargeAwardInfo(const Json& awards) {
    take(m_firstChargeAwardInfo, awards);
}
