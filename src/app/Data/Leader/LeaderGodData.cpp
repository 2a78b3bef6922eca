#include "app/Data/Leader/LeaderGodData.h"

#include <algorithm>

#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"
#include "app/Session.h"

LeaderGodData::LeaderGodData() {
    the<Replies>().take(*this, Merge::godWeapons, [this](const Json& block) { setLeaderGInfo(block); });
}

void LeaderGodData::setLeaderGInfo(const Json& block) {
    if (!block.exists()) return;
    const size_t count = leaderInfo.update(block).lgweaponlist_.size();
    const bool comparable = the<Session>().HASLOGIN && leadEqNum;
    if (!comparable || count != *leadEqNum) redTip = comparable && count > *leadEqNum;
    leadEqNum = count;
}

bool LeaderGodData::getRedTip() const {
    return redTip && ComFunc::checkOpen(Feature::godWeapon, Quiet::yes);
}

LeaderGodData::Materials LeaderGodData::getUseItemNum() {
    const ItemData& items = the<ItemData>();
    return {.coin = the<UserData>().getUserInfo().coin_,
            .iron = items.returnItemNumById("8_item"),
            .stone = items.returnItemNumById("9_item"),
            .girlstone = items.returnItemNumById("10_item")};
}

int64_t LeaderGodData::getNumByLgid(std::string_view lgId) const {
    return std::ranges::count(leaderInfo.lgweaponlist_, lgId, [](const auto& entry) { return entry.second.lg_id_; });
}
