#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// Topping up: the products, the way to the next VIP level, the order under way, the packs of the VIP levels and the
// reward of the first top-up. The session owns it.
class ChargeData : public virtual Mortal {
public:
    struct FirstAward {
        void update(const Json& record);

        Json award;
        int flash = 0;  // 1: shown with a highlight
    };

    struct Product {
        void update(const Json& record);
        bool isCard() const { return reward_type == "month" || reward_type == "year"; }

        std::string id, channel, item_name, icon, price, price_show, paymentCode;
        std::string reward_type;  // "normal", "month" or "year"
        int recommend = 0;
        std::optional<bool> has_buy;  // unsaid, a pack shows as bought before and a card can be ordered
        int64_t first_extra_coin = 0, nonfirst_extra_coin = 0, daily_coin = 0;
    };
    struct Info {
        int next_viplv = -1;  // -1 at the top
        int64_t this_viplv_now_coin = 0, next_viplv_need_coin = 0;
        int month_remain_day = -1, year_remain_day = -1;  // -1 without the card
        bool credits_at_once = false;                     // the server takes no money for an order
    };

    ChargeData();

    void setChargeInfo(const Json& info);  // nothing keeps the last
    const Info& getChargeInfo() const { return m_data; }
    void setChargeItemInfo(const Json& items);
    std::vector<Product> getChargeItemInfo(std::string_view channel) const;  // in the server's order

    void setProductOrder(const Json& result);
    const std::optional<std::string>& getProductOrder() const { return m_order; }
    void setApplePayStatus(const Json& status);  // of the last receipt's check
    const std::optional<std::string>& getApplePayStatus() const { return m_applePayStatus; }

    // By VIP level: "price", "award" and "can_buy" (0 not yet, 1 now, 2 bought). Nothing keeps the last packs.
    void setVipPackInfo(const Json& packs) { m_vipPackInfo = packs.orElse(m_vipPackInfo); }
    const Json& getVipPackInfo() const { return m_vipPackInfo; }
    std::optional<int> firstVipPackOnSale() const;  // its level

    void setFirstChargeAwardInfo(const Json& awards);
    const std::vector<FirstAward>& getFirstChargeAwardInfo() const { return m_firstChargeAwardInfo; }

    // Who the player is to those who take the payments, as the channel's login has told. Partner stores are 1 and 2.
    void setOvixUserId(std::string id) { m_ovixUserId = std::move(id); }
    const std::string& getOvixUserId() const { return m_ovixUserId; }
    void setPartnerPlayerId(int store, std::string id) { m_partnerPlayerIds.at(size_t(store - 1)) = std::move(id); }
    const std::optional<std::string>& getPartnerPlayerId(int store) const {
        return m_partnerPlayerIds.at(size_t(store - 1));
    }
    // What is kept for the partner stores just as it came.
    struct PartnerSlots {
        std::array<Json, 2> trades{Json::object(), Json::object()};
        Json sdk_params = Json::object(), order = Json::object();
    } partner;

private:
    Info m_data;
    std::map<std::string, std::vector<Product>, std::less<>> m_chargeInfoData;
    std::optional<std::string> m_order, m_applePayStatus;
    std::string m_ovixUserId;
    std::array<std::optional<std::string>, 2> m_partnerPlayerIds;
    Json m_vipPackInfo;
    std::vector<FirstAward> m_firstChargeAwardInfo;
};
