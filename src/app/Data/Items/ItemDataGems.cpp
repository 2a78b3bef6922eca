// The item store's gems: their order, their bonuses, and the red dots of the holes that they fit.

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Unlocks.h"
#include "engine/base/Services.h"
#include "rules/leader/Gems.h"

namespace {

constexpr int decorationCount = 6;

GemHoles godWeaponHoles() {
    const LGWeaponModule* worn = the<LeaderGodData>().getLeaderGInfo().lgw_deck_data();
    return worn ? worn->hole : GemHoles{};
}

const std::map<int, DecorationModule>& decorations() {
    return the<LeaderData>().getLeaderInfo().decorations_;
}

}  // namespace

// Sorts by gem level and colour through `Gems::orderOf`; the sort is stable, so gems with equal
// keys keep their places. getGemMaxLv takes the first match in `allGem` as the best, so it gives
// right levels only after this has run.
void ItemData::sortGems() {
    std::ranges::stable_sort(allGem, {}, [](const ItemModule* gem) { return Gems::orderOf(gem->gem_lv_, gem->type_); });
}

// The front of the sorted list gives the configured maximum. For the allowed one only red gems are
// examined, so red stands for all colours. Without gems the defaults 1 and 0 come back; `allowed`
// is also 0 when the player's level admits no red gem.
GemMaxLv ItemData::getGemMaxLv() const {
    if (allGem.empty()) return {};
    const auto best = std::ranges::find_if(
        allGem, [](const ItemModule* gem) { return gem->type_ == "red" && gem->min_user_lv_ <= user().lv_; });
    return {allGem.front()->gem_lv_, best == allGem.end() ? 0 : (*best)->gem_lv_};
}

// Gathers copies of the holes, those of the god weapon first and then those of the decorations by
// position. Changing the result does not touch what is worn.
GemHoles ItemData::wornHoles() {
    GemHoles holes = godWeaponHoles();
    for (const auto& [position, decoration] : decorations())
        holes.insert(holes.end(), decoration.hole.begin(), decoration.hole.end());
    return holes;
}

MainStats ItemData::getGemLeaderAdd(const GemHoles& holes) const {
    MainStats sum;
    for (const GemHole& hole : holes)
        if (const ItemModule* gem = getAllUserItemsByItemId(hole.gem)) sum += gem->leaderAdd_;
    return sum;
}

// Bonuses are listed per hole and not merged: the same gem in two holes gives two entries.
std::vector<GemHeroAdd> ItemData::getGemHeroAdd(const GemHoles& holes) const {
    std::vector<GemHeroAdd> bonuses;
    for (const GemHole& hole : holes)
        if (const ItemModule* gem = getAllUserItemsByItemId(hole.gem); gem && gem->gem_card_offer_)
            bonuses.push_back(*gem->gem_card_offer_);
    return bonuses;
}

// Takes the first match, so `myGem` must hold the higher levels of a colour first.
const ItemModule* ItemData::bestAllowedGem(std::string_view colour) const {
    const auto best = std::ranges::find_if(
        myGem, [&](const ItemModule* gem) { return gem->type_ == colour && gem->min_user_lv_ <= user().lv_; });
    return best == myGem.end() ? nullptr : *best;
}

// A hole whose gem is not found is not outdone, so callers must test for empty holes themselves.
// An equal level does not count either.
bool ItemData::isOutdone(const GemHole& hole, const ItemModule& gem) const {
    const ItemModule* set = getAllUserItemsByItemId(hole.gem);
    return set && set->gem_lv_ < gem.gem_lv_;
}

bool ItemData::hasBetterGem(const ItemModule& gem) const {
    const ItemModule* best = bestAllowedGem(gem.type_);
    return best && best->gem_lv_ > gem.gem_lv_;
}

bool ItemData::checkGemRedTip() const {
    for (int position = 1; position <= decorationCount; ++position)
        if (checkGemRedDec(position)) return true;
    return checkGemRedLgw();
}

// A god weapon takes one gem of each colour, in any hole.
bool ItemData::checkGemRedLgw() const {
    if (!ComFunc::checkOpen(Feature::gemDig, Quiet::yes)) return false;
    const GemHoles holes = godWeaponHoles();
    return std::ranges::any_of(Gems::colours, [&](std::string_view colour) {
        const ItemModule* gem = bestAllowedGem(colour);
        if (!gem) return false;
        GemHoles ofColour = holes;
        std::erase_if(ofColour, [&](const GemHole& hole) {
            const ItemModule* set = getAllUserItemsByItemId(hole.gem);
            return !set || set->type_ != colour;
        });
        // A colour that is not set yet may go into any empty hole. Once it is set, only a higher
        // level counts, even if other holes are empty: with a red gem of level 3 set, an owned red
        // one of level 3 gives no dot and one of level 4 does.
        if (ofColour.empty()) return std::ranges::any_of(holes, &GemHole::isEmpty);
        return std::ranges::any_of(ofColour, [&](const GemHole& hole) { return isOutdone(hole, *gem); });
    });
}

// Each hole of a decoration takes one colour.
bool ItemData::checkGemRedDec(int position) const {
    // The position is checked here because `at` below throws for one that the leader lacks.
    if (!ComFunc::checkOpen(Feature::gemDig, Quiet::yes) || !decorations().contains(position)) return false;
    const DecorationModule& decoration = decorations().at(position);
    const Json rows = the<DICT>().serverDecorationsHoleCfg[std::to_string(position)];
    // The table numbers holes from 1, so the index is raised before each lookup, and also for
    // holes without a row, to stay in step with the list.
    int index = 0;
    return std::ranges::any_of(decoration.hole, [&](const GemHole& hole) {
        const Json row = rows[std::to_string(++index)];
        if (!row.exists()) return false;
        // A locked hole earns the dot by being ready to open, whatever gems the player owns.
        if (hole.locked) return Gems::canOpen(row, user().lv_, decoration.lv_, decoration.need_break_);
        const ItemModule* gem = bestAllowedGem(row["type"].toText());
        return gem && (hole.isEmpty() || isOutdone(hole, *gem));
    });
}
