// The item store's gems: their order, their bonuses, and the red dots of the holes that they fit.

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/ItemData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/UserData.h"
#include "engine/base/Services.h"

namespace {

constexpr std::string_view colours[] = {"red", "orange", "yellow", "green", "indigo", "blue", "purple"};

int playerLevel() {
    return the<UserData>().getUserInfo().lv_;
}

}  // namespace

void ItemData::sortGems() {
    // The negated level puts high levels first, and the place in colours decides within a level: a
    // purple gem of level 5 comes before a red one of level 4. A colour not in the list ranks
    // last.
    std::ranges::stable_sort(allGem, {}, [](const ItemModule* gem) {
        return std::pair(-gem->gem_lv_, std::ranges::find(colours, gem->type_));
    });
}

GemMaxLv ItemData::getGemMaxLv() const {
    if (allGem.empty()) return {};
    // Relies on sortGems: the front gem has the highest level of all, and the first red one within
    // the player's level is the highest that he can use.
    const auto best = std::ranges::find_if(
        allGem, [](const ItemModule* gem) { return gem->type_ == "red" && gem->min_user_lv_ <= playerLevel(); });
    return {allGem.front()->gem_lv_, best == allGem.end() ? 0 : (*best)->gem_lv_};
}

GemHoles ItemData::wornHoles() {
    return {};
}

MainStats ItemData::getGemLeaderAdd(const GemHoles& holes) const {
    MainStats sum;
    for (const GemHole& hole : holes)
        if (const ItemModule* gem = getAllUserItemsByItemId(hole.gem)) sum += gem->leaderAdd_;
    return sum;
}

std::vector<GemHeroAdd> ItemData::getGemHeroAdd(const GemHoles& holes) const {
    std::vector<GemHeroAdd> bonuses;
    for (const GemHole& hole : holes)
        if (const ItemModule* gem = getAllUserItemsByItemId(hole.gem); gem && gem->gem_card_offer_)
            bonuses.push_back(*gem->gem_card_offer_);
    return bonuses;
}
