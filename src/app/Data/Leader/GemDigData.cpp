/*
 * Keeps the state of the gem mine as replies bring it and works out what is shown. The constructor
 * ties each block of a reply to its setter; a reply about the mine feeds both the miner's standing
 * and the visitors. Free digs and visitors are computed when asked for, whereas the awards of a
 * dig are read and sorted as they arrive.
 */
#include "app/Data/Leader/GemDigData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"

void MineInfo::update(const Json& block) {
    take(lv, block["lv"]);
    take(now_lv_exp, block["now_lv_exp"]);
    take(next_lv_exp, block["next_lv_exp"]);
    take(mine_cnt, block["mine_cnt"]);
    take(last_recover_time, block["last_recover_time"]);
}

void MineVisitor::update(const Json& record) {
    take(name, record["username"]);
    take(use_title, record["use_title"]);
    take(guild_name, record["guild_name"]);
    take(miner_lv, record["miner_lv"]);

    const std::string fashion = record["leader_fashion"].toText(), form = record["shaper"].toText();
    const std::string godWeapon = record["lw_weapon"]["lgw_id"].toText();
    armatureId = HFunc::getLeaderAnimIdByFashion(record["leader_id"].toText(), fashion, form);
    lgwid = ComFunc::getGodWeaponShowId(godWeapon, form, ComFunc::Strict::yes);
    // The id to show for weapon and form comes first; the choice below applies only when there is
    // none.
    if (!lgwid.empty()) return;
    // A missing flag counts as true, so the figure's own weapon, named by its id plus "FB", needs
    // a known fashion and an explicit false. Otherwise the god weapon's id is used as it is.
    const bool hasOwnWeapon =
        the<ItemData>().getAllUserItemsByItemId(fashion) && !record["use_fashion_lgw"].toBool(true);
    lgwid = hasOwnWeapon ? armatureId + "FB" : godWeapon;
}

GemDigData::GemDigData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::GetBaseData, Req::GemMineInfo, Req::DigGem},
               [this](const Json& data) { setMineInfo(data["mine_info"]); });
    replies.on(*this, {Req::GemMineInfo}, [this](const Json& data) { setPlayerInfo(data["player"]); });
    replies.on(*this, {Req::DigGem}, [this](const Json& data) { setAwardInfo(data["award_show"]); });
}

Gems::Digs GemDigData::terms() {
    return Gems::Digs(the<DICT>().gemCommonConfig);
}

// Starts from a fresh object, so nothing of the earlier standing is carried over.
void GemDigData::setMineInfo(const Json& block) {
    mineInfo = taken<MineInfo>(block);
}

int64_t GemDigData::getCurFreeCount() const {
    const Regrowth regrowth = terms().regrowth;
    // Works on copies, so that the stored pair stays as the server sent it and repeated calls do
    // not add the regrowth twice.
    int64_t count = mineInfo.mine_cnt, lastStep = mineInfo.last_recover_time;
    regrowth.catchUp(count, lastStep, the<ServerClock>().getTimeStamp());
    // With a cap of 10, a count of 12 gives 10 and one of -1 gives 0.
    return std::max<int64_t>(std::min(count, regrowth.cap), 0);
}

std::vector<MineVisitor> GemDigData::getPlayerInfo() const {
    return taken<std::vector<MineVisitor>>(playerInfo);
}

// Both lists come from the first element: one keeps the plain counts, the other the entries to
// show.
void GemDigData::setAwardInfo(const Json& awardShow) {
    awardInfo = readAwardMap(awardShow[0]);
    showAwardInfo = ComFunc::NotCloneTidyAwardData(awardShow[0]);
    std::ranges::stable_sort(showAwardInfo, {}, [](const StuffInfo& award) {
        const ItemModule* item = the<ItemData>().getAllUserItemsByItemId(award.id_);
        // Awards that are not gems share one key, and the stable sort keeps them in the order they
        // came.
        return item && item->isGem() ? Gems::orderOf(item->gem_lv_, item->type_) : Gems::orderOf(0, "");
    });
}
