/*
 * Works out what the materials chosen for a treasure are worth, how a request lists them and what
 * else could be added. A slot holds a bare id, so the stores are asked what it stands for, an item
 * first and then a spare treasure. Nothing is cached: a material that is gone adds nothing to
 * exp(), though its id still fills the slot.
 */
#include "app/scenes/UI/HeroSys/Gear/Treasure/TreasureFeed.h"

#include <algorithm>

#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Items/ItemData.h"
#include "engine/base/Services.h"

StuffInfo TreasureFeed::stuffOf(const std::string& material) {
    if (const ItemModule* item = the<ItemData>().getAllUserItemsByItemId(material)) return *item;
    if (const WeaponBabyModule* spare = the<WeaponBabyData>().getAllUserWeaponBabyByUWid(material)) return *spare;
    return {};
}

bool TreasureFeed::isEmpty() const {
    return std::ranges::all_of(slots, &std::string::empty);
}

int64_t TreasureFeed::exp() const {
    int64_t sum = 0;
    // The same item in two slots counts twice, once for each.
    for (const std::string& material : slots) {
        if (const ItemModule* item = the<ItemData>().getAllUserItemsByItemId(material))
            sum += item->offer_["treasure_exp"].toInt();
        else if (const WeaponBabyModule* spare = the<WeaponBabyData>().getAllUserWeaponBabyByUWid(material))
            sum += spare->offer_exp_;
    }
    return sum;
}

Json TreasureFeed::costs() const {
    std::vector<Json> ids;
    // Gaps keep their place and only the empty end is cut off: a, none, b, none becomes a, null,
    // b.
    for (const std::string& material : slots) ids.push_back(material.empty() ? Json() : Json(material));
    while (!ids.empty() && !ids.back().exists()) ids.pop_back();
    return Json::array(ids);
}

std::string TreasureFeed::dearest() const {
    constexpr int dear = 3;  // from that quality on, gold doesn't buy them
    const WeaponBabyModule* best = nullptr;
    for (const std::string& material : slots) {
        const WeaponBabyModule* spare = the<WeaponBabyData>().getAllUserWeaponBabyByUWid(material);
        // Only a higher quality replaces the best so far, so of 3, 5 and 5 the first 5 is named.
        // Items are never found in this store and can't be the answer.
        if (spare && spare->quality_ >= dear && (!best || spare->quality_ > best->quality_)) best = spare;
    }
    return best ? best->name_ : "";
}

int64_t TreasureFeed::countLeft(const std::string& itemId) const {
    // With 5 owned and 2 in the slots, 3 are left.
    return the<ItemData>().returnItemNumById(itemId) - std::ranges::count(slots, itemId);
}

std::vector<std::string> TreasureFeed::choices(std::string_view fedUtid) const {
    std::vector<std::string> materials;
    for (const std::string_view id : GearGrowth::treasureExpItems)
        if (countLeft(std::string(id)) > 0) materials.emplace_back(id);

    std::vector<const WeaponBabyModule*> spares;
    // Offers only treasures that nobody wears and that are neither levelled nor refined, and
    // leaves out the one being fed. A treasure is gone from the choices once it is in a slot,
    // while an item stays until its count runs out.
    for (const auto& [utid, piece] : the<WeaponBabyData>().getAllUserWeaponBaby())
        if (piece.lv_ == 1 && piece.refinelv_ == 0 && piece.used_by_.empty() && utid != fedUtid &&
            std::ranges::count(slots, utid) == 0)
            spares.push_back(&piece);
    // By quality, then by kind, so that equal treasures stand together.
    std::ranges::stable_sort(spares, {}, [](const auto* piece) { return std::tie(piece->quality_, piece->tid_); });
    for (const WeaponBabyModule* spare : spares) materials.push_back(spare->utid_);
    return materials;
}
