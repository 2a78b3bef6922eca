/*
 * Mirrors the server's list of owned god weapons, picks out the spare ones in display order and
 * passes on the equipped one's stats.
 */
#include "app/Data/Leader/LeaderGodModule.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "engine/base/Services.h"

LeaderGodModule& LeaderGodModule::update(const Json& block) {
    // A block with weapons is the complete list and replaces the old one; a block without them
    // leaves it for the deletions and deck changes below.
    if (block["god_weapons"].exists()) lgweaponlist_.clear();
    for (const auto& [uniqueId, record] : block["god_weapons"].members()) {
        const std::string id = record["lgw_id"].toText();
        if (the<DICT>().getBaseLgWeaponCfgById(id).exists())
            lgweaponlist_.try_emplace(uniqueId, id, uniqueId).first->second.update(record);
        else
            logUnknownId(id);
    }
    for (const Json& uniqueId : block["del_ulgwids"].items()) lgweaponlist_.erase(uniqueId.toText());
    take(lgw_deck_, block["lgw_deck"]);
    take(ord_deck_data_, block["default_lg"]);
    return *this;
}

std::vector<LGWeaponModule> LeaderGodModule::getEqTeamWithOutDeck(Order order) const {
    std::vector<LGWeaponModule> spare;
    for (const auto& [uniqueId, weapon] : lgweaponlist_)
        if (uniqueId != lgw_deck_ && uniqueId != ord_deck_data_) spare.push_back(weapon);
    // Negated keys put the highest first. The leading 0 for the guide gives both orders the same
    // tuple type, and there the lowest required level comes first.
    std::ranges::stable_sort(spare, {}, [order](const LGWeaponModule& weapon) {
        if (order == Order::forGuide) return std::tuple(0, weapon.need_lv_, -weapon.mygodpower_);
        return std::tuple(-weapon.quality_, -weapon.need_lv_, -weapon.mygodpower_);
    });
    return spare;
}

Stats LeaderGodModule::getAttributes() const {
    const LGWeaponModule* equipped = lgw_deck_data();
    return equipped ? equipped->getAddInfo() : Stats{};
}
