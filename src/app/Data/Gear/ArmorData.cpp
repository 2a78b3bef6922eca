/*
 * Holds the player's armour as each reply describes it, along with a sorted list for the screens.
 * The list points into the set, so both change together in one method.
 */
#include "app/Data/Gear/ArmorData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

ArmorData::ArmorData() {
    the<Replies>().take(*this, Merge::armor, [this](const Json& block) { addArmorWithTab(block); });
}

void ArmorData::addArmorWithTab(const Json& block) {
    if (!block.exists()) return;
    // A piece that has gone up a stage keeps its unique id and is of another kind.
    const auto isSameKind = [](const ArmorModule& held, const Json& record) {
        // A record that names no kind counts as the same kind.
        return record["armor_id"].toText(held.armor_id_) == held.armor_id_;
    };
    armor_.replace(block, isSameKind, [](const Json& record) { return ArmorModule(record["armor_id"].toText()); });

    // The old pointers may no longer be valid after the replacement, so the list is rebuilt from
    // nothing.
    order_.clear();
    for (const auto& [uaid, piece] : armor_.all()) order_.push_back(&piece);
    std::ranges::stable_sort(order_, {}, [](const ArmorModule* piece) {
        // False sorts before true, which puts worn pieces first; stage and level are negated to
        // descend while position ascends.
        return std::tuple(piece->used_by_.empty(), -piece->stage_, piece->pos_, -int64_t(piece->lv_));
    });
}

std::string ArmorData::getNameByOfficeLv(int officeLevel) {
    return the<DICT>().officeConfig[std::to_string(officeLevel)]["general_title"].toText();
}
