#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// What topping up brings besides diamonds: the packs of the VIP levels and the reward of the first top-up. The session
// owns it.
class ChargeData : public virtual Mortal {
public:
    struct FirstAward {
        void update(const Json& record);

        Json award;
        int flash = 0;  // 1: shown with a highlight
    };

    ChargeData();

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

private:
    std::string m_ovixUserId;
    std::array<std::optional<std::string>, 2> m_partnerPlayerIds;
    Json m_vipPackInfo;
    std::vector<FirstAward> m_firstChargeAwardInfo;
};
