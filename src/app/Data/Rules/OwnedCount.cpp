/*
 * Answers how many of a thing the player owns and whether a gear bag is full. getNumById splits
 * the stuff id, settles shards and tokens, and then sends the rest by its type word to the store
 * that counts that kind. checkGodWeaponFull compares a bag with its limit and tells the player
 * when there is no room, so it isn't a silent query.
 */
#include "app/Data/Rules/OwnedCount.h"

#include <algorithm>

#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/TempleItemData.h"
#include "app/Language/Language.h"
#include "app/Openers/Toast.h"
#include "engine/base/Services.h"
#include "rules/trade/Bag.h"

namespace {

constexpr std::string_view itemWords[]{"item", "ore", "box", "gem", "ititle"};
constexpr std::string_view resources[]{"gold",         "food",     "coin",       "statima",    "ticket",
                                       "generalToken", "pvpToken", "featsToken", "chaosToken", "guildToken",
                                       "StarStamina",  "soul",     "smashToken"};

}  // namespace

int64_t ComFunc::getNumById(std::string_view stuffId) {
    const StuffId id(stuffId);
    const ItemData& items = the<ItemData>();
    // Shards and tokens must come before the type words: "19_card_patch" is about a card too, but
    // its count lies with the items under the bare id.
    if (id.isPatch)
        return id.isCard() ? items.returnCardPatchNumById(id.bare) : items.returnWeaponPatchNumById(id.bare);
    if (id.isMessage) return items.returnCardMessageNumById(id.bare);

    const std::string_view word = id.typeWord();
    if (std::ranges::count(itemWords, word)) return items.returnItemNumById(stuffId);
    // Resources have no store of their own here; their count comes with the display info for the
    // word.
    if (std::ranges::count(resources, word)) return getStuffInfoById(word).myNum_;
    // A hero is either owned or not, so this is 1 at most.
    if (word == "card") return the<CardData>().getAllUserCardsByUcid(stuffId) ? 1 : 0;
    if (word == "gitem") return the<TempleItemData>().returnTempleItemNumById(stuffId);
    if (word == "weapon") return the<EquipData>().getNumByWid(stuffId);
    if (word == "treasure") return the<WeaponBabyData>().getNumByWid(stuffId);
    if (word == "star") return the<StarFaceData>().returnStarHeroNumById(stuffId);
    if (word == "equipment") return the<LeaderData>().getNumByLwid(stuffId);
    if (word == "lgweapon") return the<LeaderGodData>().getNumByLgid(stuffId);
    return 0;
}

bool ComFunc::checkGodWeaponFull(GearBag bag) {
    const bool ofGods = bag == GearBag::godWeapons;
    // The god weapon that the leader holds takes no room.
    const int64_t held = ofGods ? std::ssize(the<LeaderGodData>().getLeaderGInfo().lgweaponlist_) - 1
                                : std::ssize(the<LeaderData>().getLeaderInfo().getEqTeamWithOutDeck());
    // Both bags share this limit, and reaching it already counts as full.
    if (held < Bag::EqGodPackNum) return false;
    showToast(ofGods ? Language::getLanText("ComFuncGodFull") : Language::getLanText("ComFuncHeroEqFull"));
    return true;
}
