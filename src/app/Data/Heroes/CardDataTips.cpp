// The hero store's red tips.

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "engine/base/Services.h"

namespace {

// A cost names the hero's own tokens by the key "message", so that key is looked up under the
// hero's card id. Other keys are first cut by StuffId to their bare id.
bool canAfford(const CardModule& hero, const Cost& cost) {
    return isCovered(cost, "message", [&](std::string_view id) {
        return the<ItemData>().returnCardMessageNumById(id == "message" ? hero.cid_ : StuffId(id).bare);
    });
}

bool canRaiseSkill(const CardModule& hero, int slot) {
    const SkillModule* skill = hero.skill(slot);
    // A skill must stay below its hero's level: with the hero at 10, a skill at 9 passes and one
    // at 10 does not.
    if (!skill || hero.stage_ < CardData::getSkillUnlockStage(slot) || hero.lv_ <= skill->lv_) return false;
    // The price is found by the skill's present level and then by slot. Where the table has no
    // entry there is no tip, however much gold the player holds.
    const Json gold = the<DICT>().serverCardLvGoldCfg[std::to_string(skill->lv_)][std::to_string(slot)];
    return gold.exists() && gold.toInt() <= the<UserData>().getUserInfo().gold_;
}

}  // namespace

// Stops at the first hero with something to do. The skill tip and the stored armour flags are not
// consulted here.
bool CardData::checkRedTip() const {
    const EquipData& weapons = the<EquipData>();
    return std::ranges::any_of(allUserCard_, [&](const auto& owned) {
        const auto& [ucid, hero] = owned;
        return checkRedTipStageById(ucid) || checkRedTipStarById(ucid) || checkRedTipTalentById(ucid) ||
               weapons.getRedTip(ucid) || the<WeaponBabyData>().getRedTip(ucid, hero.stage_) ||
               weapons.getRedStrenTip(ucid, hero.lv_) || checkRedTipWeaponRefineById(ucid);
    });
}

// The needed level and the cost are those of the server's last record, as CardModule::takeGrowth
// stored them, so the tip is as fresh as that record.
bool CardData::checkRedTipStageById(std::string_view ucid) const {
    const CardModule* hero = getAllUserCardsByUcid(ucid);
    return hero && ComFunc::checkOpen(Feature::heroStage, Quiet::yes) && hero->stage_ < HeroRules::maxStage &&
           hero->lv_ >= hero->need_card_lv_ && canAfford(*hero, hero->stageCostGoods_);
}

bool CardData::checkRedTipStarById(std::string_view ucid) const {
    const CardModule* hero = getAllUserCardsByUcid(ucid);
    return hero && hero->star_ < HeroRules::maxStar && hero->lv_ >= hero->need_card_lv_star_ &&
           canAfford(*hero, hero->starCostGoods_);
}

// Tips are kept as a set of unique ids, so setting or clearing one twice changes nothing. The id
// is made a std::string to erase it, since containers accept other key types there only from
// C++23.
void CardData::setRedTipTalentById(std::string_view ucid, bool tip) {
    if (tip)
        talentList_.emplace(ucid);
    else
        talentList_.erase(std::string(ucid));
}

bool CardData::checkRedTipSkillById(std::string_view ucid) const {
    constexpr int64_t pointsWorthATip = 20;
    const CardModule* hero = getAllUserCardsByUcid(ucid);
    if (!hero || !ComFunc::checkOpen(Feature::skillUp, Quiet::yes)) return false;
    if (the<UserData>().getUserInfo().skill_point_ < pointsWorthATip) return false;
    // Only the first three slots can raise the tip, though CardModule::skill() also knows a
    // fourth.
    return canRaiseSkill(*hero, 1) || canRaiseSkill(*hero, 2) || canRaiseSkill(*hero, 3);
}

bool CardData::checkRedTipWeaponRefineById(std::string_view ucid) const {
    const UserModule& user = the<UserData>().getUserInfo();
    if (user.lv_ < the<DICT>().serverMainCfg["weapon_gacha_open"].toInt()) return false;
    const EquipData& weapons = the<EquipData>();
    const EquipModule* worn = weapons.getAllUserEquipsByUcid(ucid);
    // Gold equal to the price is enough; a weapon at its highest refine level gives no tip
    // whatever the player owns.
    if (!worn || worn->refinelv_ >= worn->refinemaxlv_ || worn->refineGold_ > user.gold_) return false;
    return isCovered(worn->refineCost_, "weapon",
                     [&](std::string_view wid) { return weapons.getRefineNumById(wid, worn->uwid_); });
}

// Stores a flag in each hero, and getArmorRedTip only reads these flags. After a change of gear,
// stage or office they stay as they were until this runs again.
void CardData::setArmorRedTip() {
    // Of the free pieces for a position, that of the lowest stage is the easiest to wear.
    std::map<std::string, const ArmorModule*> easiest;
    // Later pieces overwrite earlier ones, so the last free piece for a position remains. It has
    // the lowest stage only while the list runs from best to worst, an order on which
    // CardModule::getCanEquipArmor depends too.
    for (const ArmorModule* piece : the<ArmorData>().getAllUserArmorsOder())
        if (piece->used_by_.empty()) easiest[std::to_string(piece->pos_)] = piece;

    for (auto& owned : allUserCard_) {
        CardModule& hero = owned.second;
        hero.armorRedTip_ = std::ranges::any_of(hero.armor_, [&](const auto& slot) {
            const auto& [pos, uaid] = slot;
            // contains() must come before the subscript, which would otherwise insert a null piece
            // for canWear to read.
            return uaid.empty() && easiest.contains(pos) && hero.canWear(*easiest[pos]);
        });
    }
}

bool CardData::getArmorRedTip() const {
    return std::ranges::any_of(allUserCard_, [](const auto& owned) { return owned.second.armorRedTip_; });
}

bool CardData::getArmorRedTip(std::string_view ucid) const {
    const CardModule* hero = getAllUserCardsByUcid(ucid);
    return hero && hero->armorRedTip_;
}

// Adds up what all heroes need for their next stage. If two heroes need 3 and 5 of an item,
// holding 7 gives the tip and holding 8 does not; an item that no hero needs never gives it.
bool CardData::getGreenTip(std::string_view itemId) const {
    int64_t needed = 0;
    for (const auto& [ucid, hero] : allUserCard_)
        if (const int64_t* count = findIn(hero.stageCostGoods_, itemId)) needed += *count;
    return the<ItemData>().returnItemNumById(itemId) < needed;
}
