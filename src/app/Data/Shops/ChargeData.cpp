#include "app/Data/Shops/ChargeData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

void ChargeData::FirstAward::update(const Json& record) {
    take(award, record["award"]);
    take(flash, record["flash"]);
}

ChargeData::ChargeData() {
    the<Replies>().on(*this,
                      {Req::GetBaseData, Req::MainGetChargeInfo, Req::MainCheckCpDefine, Req::MainCheckPfDefine,
                       Req::MainBuy_VipPack},
                      [this](const Json& data) { setVipPackInfo(data["vip_pack_info"]); });
    the<Replies>().on(*this, {Req::MainGetFirstChargeAwardInfo},
                      [this](const Json& data) { setFirstChargeAwardInfo(data["first_charge_award"]); });
}

std::optional<int> ChargeData::firstVipPackOnSale() const {
    for (int level = 1; level <= the<UserData>().maxVipLevel.value_or(0); ++level)
        if (m_vipPackInfo[std::to_string(level)]["can_buy"].toInt() == 1) return level;
    return {};
}

void ChargeData::setFirstChargeAwardInfo(const Json& awards) {
    take(m_firstChargeAwardInfo, awards);
}
