/*
 * Holds the player's god weapons, raises a red dot when their number grows, and toasts the
 * materials that come back from a dismantling. Server blocks reach the weapon module first, and
 * the count before and after decides about the dot.
 */
#include "app/Data/Leader/LeaderGodData.h"

#include <algorithm>

#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Openers/Toast.h"
#include "app/Session.h"
#include "rules/leader/GodWeapons.h"

namespace {

void toastRemains(const Json& data) {
    using Language::getLanText;
    const Json back = data["api_return"]["all_items"];
    if (!back.exists()) return;
    const auto part = [&](std::string_view item, std::string_view key) {
        // A material missing from the reply adds no text, so the toast doesn't mention it.
        return back[item].exists() ? getLanText(key) + back[item].toText() : "";
    };
    showToast(getLanText("Text_GodWeaponSellALLNode4") + part(GodWeapons::iron, "Text_GodWeaponSellOneNode4") +
              part(GodWeapons::stone, "Text_GodWeaponSellOneNode5"));
}

}  // namespace

LeaderGodData::LeaderGodData() {
    the<Replies>().on(*this, {Req::GWdisulgw}, toastRemains);
    the<Replies>().take(*this, Merge::godWeapons, [this](const Json& block) { setLeaderGInfo(block); });
}

void LeaderGodData::setLeaderGInfo(const Json& block) {
    if (!block.exists()) return;
    const size_t count = leaderInfo.update(block).lgweaponlist_.size();
    // The first block, and those before the login is done, merely set the count to compare with,
    // so weapons already owned raise no dot.
    const bool comparable = the<Session>().HASLOGIN && leadEqNum;
    // Going from 5 to 6 lights the dot and from 6 to 5 clears it; an equal count, as after a level
    // gain, leaves it alone.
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
