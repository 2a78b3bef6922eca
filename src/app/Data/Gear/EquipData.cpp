/*
 * Keeps the player's weapons and derives three things from them: which heroes could wear a better
 * one, which could strengthen theirs, and the order in which the smithy lists them. Each reply
 * with a weapon block replaces the set first and then rebuilds the tips and the order, because
 * these hold pointers to the weapons or depend on their state. The hero tips are sets of hero ids,
 * while the mark on a free weapon is stored in the weapon itself.
 */
#include "app/Data/Gear/EquipData.h"

#include <algorithm>

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

namespace {

// Up to this level the player is led to strengthen weapons, and humble ones still matter.
constexpr int lastBeginnerLevel = 20;

// The weapons that can take each other's place, and the hero that they are for (empty: any).
using Rack = std::tuple<int, int, std::string_view>;

// The hero is only a view, so the text behind it must outlive the rack.
Rack rackOf(const EquipModule& weapon, std::string_view hero) {
    return {weapon.right_weapon_, weapon.left_weapon_, hero};
}

// Quality in pinji_ decides first and power only breaks a tie; full equality is not better, so an
// equal weapon raises no tip.
bool isBetter(const EquipModule& weapon, const EquipModule& than) {
    return std::tie(weapon.pinji_, weapon.mypower_) > std::tie(than.pinji_, than.mypower_);
}

bool canStrengthen(const EquipModule& weapon) {
    const UserModule& user = the<UserData>().getUserInfo();
    // These checks come before the price lookup, so a negative level never becomes an index. A
    // weapon can't pass the player's level: for a player of level 15 a weapon at 15 is done, while
    // one at 14 looks up the price at index 14.
    if (user.lv_ > lastBeginnerLevel || weapon.lv_ >= std::min(user.lv_, weapon.maxlv_) || weapon.lv_ < 0) return false;
    return weapon.uplvcostgoldcfg_[size_t(weapon.lv_)] <= user.gold_;
}

}  // namespace

EquipData::EquipData() {
    the<Replies>().take(*this, Merge::weapon, [this](const Json& block) { addEquipWithTab(block); });
}

void EquipData::addEquipWithTab(const Json& block) {
    if (!block.exists()) return;
    const auto always = [](const EquipModule&, const Json&) { return true; };
    weapons_.replace(block, always, [this](const Json& record) { return getBaseEquipByWid(record["wid"].toText()); });
    setRedTip();
    setAllUserEquipsOder();
}

const EquipModule& EquipData::getBaseEquipByWid(std::string_view wid) const {
    return base_.try_emplace(std::string(wid), wid).first->second;
}

EquipData::Weapons EquipData::getEquipRefineData(const EquipModule& refined) const {
    Weapons others = weapons_.ofKind(refined.wid_);
    std::erase_if(others, [&](const EquipModule* weapon) {
        return weapon->uwid_ == refined.uwid_ || weapon->bornequip_ || !weapon->used_by_.empty();
    });
    return others;
}

// The hero's level comes from the caller, so the stored set covers heroes of any level and the
// threshold is applied here.
bool EquipData::getRedStrenTip(std::string_view ucid, int heroLevel) const {
    constexpr int firstHeroLevel = 10;
    return heroLevel >= firstHeroLevel && allRedStrenTip_.contains(ucid) &&
           ComFunc::checkOpen(Feature::smithy, Quiet::yes);
}

void EquipData::setRedTip() {
    Weapons worn;
    for (const auto& [uwid, weapon] : weapons_.all())
        if (!weapon.used_by_.empty()) worn.push_back(&weapon);

    // Cleared here because recordRedTips only adds; called through recordRedTip for a single
    // weapon, it keeps the tips of the other heroes.
    allRedTip_.clear();
    recordRedTips(worn);

    // Cleared before the test, so that no old tip survives while the smithy is closed.
    allRedStrenTip_.clear();
    if (!ComFunc::checkOpen(Feature::smithy, Quiet::yes)) return;
    for (const EquipModule* weapon : worn)
        if (canStrengthen(*weapon)) allRedStrenTip_.insert(weapon->used_by_);
}

// By racks, so that no worn weapon is compared with every other. A free weapon's mark goes by the last worn one that
// it could replace.
void EquipData::recordRedTips(const Weapons& worn) {
    // A worn weapon stands in two racks, one open to any hero and one for its wearer alone. A free
    // weapon tied to no hero meets it in the first, and one made for that wearer in the second.
    const auto racksOf = [](const EquipModule* weapon) {
        return std::array{rackOf(*weapon, ""), rackOf(*weapon, weapon->used_by_)};
    };
    std::map<Rack, const EquipModule*> lastWorn, bestFree;
    for (const EquipModule* weapon : worn)
        for (const Rack& rack : racksOf(weapon)) lastWorn[rack] = weapon;

    for (auto& [uwid, weapon] : weapons_.all()) {
        const auto rival = lastWorn.find(rackOf(weapon, weapon.related_hero_));
        // Weapons that came with a hero, are worn or have no worn rival are passed over and keep
        // the mark they had.
        if (weapon.bornequip_ || !weapon.used_by_.empty() || rival == lastWorn.end()) continue;
        weapon.redtip_ = isBetter(weapon, *rival->second);
        // The reference is to the slot in the map, which starts out null, so the first candidate
        // always takes it and later ones must be better.
        if (const EquipModule*& best = bestFree[rival->first]; !best || isBetter(weapon, *best)) best = &weapon;
    }

    // Here each wearer's own weapon is compared with the best free one of its rack. If two heroes
    // wear pinji_ 3 and 5 in one rack and the best free weapon has 4, only the first hero gets a
    // tip. A rack with no free weapon yields null and is skipped.
    for (const EquipModule* weapon : worn)
        for (const Rack& rack : racksOf(weapon))
            if (const EquipModule* best = bestFree[rack]; best && isBetter(*best, *weapon))
                allRedTip_.insert(weapon->used_by_);
}

void EquipData::setAllUserEquipsOder() {
    constexpr int firstFineQuality = 3;
    const bool isBeginner = the<UserData>().getUserInfo().lv_ <= lastBeginnerLevel;
    order_.clear();
    for (const auto& [uwid, weapon] : weapons_.all()) order_.push_back(&weapon);
    // Splits off the tail: weapons that are worn, below quality 3, and owned by a player past
    // level 20. At level 20 a worn weapon of quality 2 is still listed among the first; at 21 it
    // moves to the end. The call returns the tail's range, whose start bounds the first sort
    // below.
    const auto outgrown = std::ranges::stable_partition(order_, [&](const EquipModule* weapon) {
        return isBeginner || weapon->used_by_.empty() || weapon->quality_ >= firstFineQuality;
    });

    // Everything descends, so true comes first and worn weapons lead; refinement, level and id
    // matter only between weapons equal in quality and power.
    std::ranges::stable_sort(order_.begin(), outgrown.begin(), std::greater{}, [](const EquipModule* w) {
        return std::tuple(!w->used_by_.empty(), w->pinji_, w->mypower_, w->refinelv_, w->lv_,
                          std::string_view(w->wid_));
    });
    // The tail is sorted by itself, and power plays no part in it.
    std::ranges::stable_sort(outgrown, std::greater{},
                             [](const EquipModule* w) { return std::tie(w->pinji_, w->wid_); });
}
