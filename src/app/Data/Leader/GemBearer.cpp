/*
 * Answers questions about holes and gems for either the worn god weapon or a decoration, chosen by
 * `index`. Nothing is cached: the lookups go through holes, which copies the present holes from
 * the leader's stores, and gem ids are resolved in the item store. The two kinds differ in their
 * rules: a decoration follows the hole table, a god weapon the state of its own holes.
 */
#include "app/Data/Leader/GemBearer.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/User.h"
#include "engine/base/Services.h"
#include "rules/leader/Gems.h"

namespace {

const LeaderGodModule& godWeapons() {
    return the<LeaderGodData>().getLeaderGInfo();
}

// Passes the number, counted from 1, along with the hole, so that a test can look up the hole's
// table row.
template <class Test>
std::optional<int> firstOf(const GemHoles& holes, Test test) {
    for (int number = 1; const GemHole& hole : holes) {
        if (test(number, hole)) return number;
        ++number;
    }
    return {};
}

}  // namespace

const DecorationModule* GemBearer::decoration() const {
    const auto& all = the<LeaderData>().getLeaderInfo().decorations_;
    return all.contains(index) ? &all.at(index) : nullptr;
}

Json GemBearer::id() const {
    return isGodWeapon() ? Json(godWeapons().lgw_deck_) : Json(index);
}

// Empty when there is neither such a decoration nor a worn god weapon, so the callers find no
// hole.
GemHoles GemBearer::holes() const {
    if (const DecorationModule* worn = decoration()) return worn->hole;
    const LGWeaponModule* weapon = isGodWeapon() ? godWeapons().lgw_deck_data() : nullptr;
    return weapon ? weapon->hole : GemHoles{};
}

Json GemBearer::rowOf(int hole) const {
    return the<DICT>().serverDecorationsHoleCfg[std::to_string(index)][std::to_string(hole)];
}

bool GemBearer::isOffered() const {
    return isGodWeapon() || (rowOf(1).exists() && user().lv_ >= rowOf(1)["user_lv"].toInt());
}

bool GemBearer::canOpen(int hole) const {
    if (const DecorationModule* worn = decoration())
        return Gems::canOpen(rowOf(hole), user().lv_, worn->lv_, worn->need_break_);
    const GemHoles all = holes();
    // A god weapon's holes open in order: hole 3 needs hole 2, at index 1, to be unlocked. The
    // first hole has none before it and is refused here.
    return hole > 1 && hole <= std::ssize(all) && !all[size_t(hole - 2)].locked;
}

const ItemModule* GemBearer::gemIn(int hole) const {
    const GemHoles all = holes();
    // Checked before the cast, since 0 or a negative number would become a huge index.
    if (hole < 1 || hole > std::ssize(all)) return nullptr;
    return the<ItemData>().getAllUserItemsByItemId(all[size_t(hole - 1)].gem);
}

std::optional<int> GemBearer::holeHolding(std::string_view colour) const {
    return firstOf(holes(), [&](int, const GemHole& hole) {
        const ItemModule* gem = the<ItemData>().getAllUserItemsByItemId(hole.gem);
        return gem && gem->type_ == colour;
    });
}

// On a decoration the table fixes the colour of each hole, so the first unlocked one that matches
// is given, filled or not. A god weapon holds one gem per colour: the hole that has this colour
// already comes first, then the first empty one. With neither there is no result.
std::optional<int> GemBearer::holeFor(std::string_view colour) const {
    if (!isGodWeapon())
        return firstOf(holes(), [&](int number, const GemHole& hole) {
            return !hole.locked && rowOf(number)["type"].toText() == colour;
        });
    if (const std::optional<int> taken = holeHolding(colour)) return taken;
    return firstOf(holes(), [](int, const GemHole& hole) { return hole.isEmpty(); });
}
