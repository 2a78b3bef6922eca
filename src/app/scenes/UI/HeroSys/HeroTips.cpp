/*
 * Combines the red-tip checks of the data stores into one answer for each place that shows a tip,
 * the wider places building on the narrower ones.
 */
#include "app/scenes/UI/HeroSys/HeroTips.h"

#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"
#include "engine/base/Services.h"

namespace {

bool canBetterWeapon(const CardModule& hero) {
    return the<EquipData>().getRedTip(hero.cid_) || the<EquipData>().getRedStrenTip(hero.cid_, hero.lv_);
}

}  // namespace

bool HeroTips::weapon(const CardModule& hero) {
    return canBetterWeapon(hero) || the<CardData>().checkRedTipWeaponRefineById(hero.cid_);
}

bool HeroTips::treasure(const CardModule& hero) {
    return the<WeaponBabyData>().getRedTip(hero.cid_, hero.stage_);
}

bool HeroTips::growthTab(const CardModule& hero) {
    const CardData& heroes = the<CardData>();
    // Calls canBetterWeapon instead of weapon(), so a hero with just a refinement due gets a tip
    // on the weapon and the tile but not here.
    return canBetterWeapon(hero) || treasure(hero) || heroes.checkRedTipStageById(hero.cid_) ||
           heroes.checkRedTipStarById(hero.cid_);
}

bool HeroTips::tile(const CardModule& hero) {
    const CardData& heroes = the<CardData>();
    // After growthTab has said no, weapon() can add just the refinement check.
    return growthTab(hero) || weapon(hero) || heroes.checkRedTipTalentById(hero.cid_) ||
           FromHero::positionRedTip(hero.cid_) || heroes.getArmorRedTip(hero.cid_);
}
