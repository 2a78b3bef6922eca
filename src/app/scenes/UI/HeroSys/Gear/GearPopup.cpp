/*
 * Keeps the ids of the hero and piece that a gear popup shows, and looks the records up in the
 * stores on each call. A turn to another piece stores the ids, tells the subclass, passes the same
 * ids to the dialog on top and then redraws. The pages also share the level gates for refining,
 * the placing of their buttons and the red dots.
 */
#include "app/scenes/UI/HeroSys/Gear/GearPopup.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "rules/heroes/GearGrowth.h"

void GearPopup::showHero(const std::string& ucid) {
    turnTo(ucid, shown_.uid);
}

void GearPopup::showPiece(const std::string& uid) {
    turnTo(shown_.ucid, uid);
}

void GearPopup::turnTo(const std::string& ucid, const std::string& uid) {
    // The hook runs only on a real change, but the redraw below happens even with the same ids.
    if (ucid != shown_.ucid || uid != shown_.uid) {
        shown_.ucid = ucid;
        shown_.uid = uid;
        turned();
    }
    if (onTop_) onTop_->turnTo(ucid, uid);
    updateUI();
}

const CardModule* GearPopup::hero() const {
    return the<CardData>().getAllUserCardsByUcid(shown_.ucid);
}

const EquipModule* GearPopup::weapon() const {
    const EquipData& store = the<EquipData>();
    // A hero's id wins over the piece's own: with both set, uid is ignored.
    return shown_.ucid.empty() ? store.getAllUserEquipsByUWid(shown_.uid) : store.getAllUserEquipsByUcid(shown_.ucid);
}

const WeaponBabyModule* GearPopup::treasure() const {
    const WeaponBabyData& store = the<WeaponBabyData>();
    return shown_.ucid.empty() ? store.getAllUserWeaponBabyByUWid(shown_.uid)
                               : store.getAllUserWeaponBabyByUcid(shown_.ucid);
}

const ArmorModule* GearPopup::armor() const {
    return the<ArmorData>().getAllUserArmorsByUaid(shown_.uid);
}

const UserModule& GearPopup::user() {
    return the<UserData>().getUserInfo();
}

int GearPopup::levelCap() {
    return int(the<DICT>().serverMainCfg["max_leader_lv"].toInt());
}

bool GearPopup::mayRefineWeapons() {
    const int64_t opensAt = the<DICT>().serverMainCfg["weapon_gacha_open"].toInt();
    // The toast is a side effect, so ask this on a tap and not while drawing. If opensAt is 30,
    // level 29 gets the toast and false, level 30 just true.
    if (user().lv_ < opensAt) showToast(getLanText("ComFuncHeroLvOpen", opensAt));
    return user().lv_ >= opensAt;
}

bool GearPopup::mayRefineTreasures() {
    if (user().lv_ < GearGrowth::treasureRefineLevel) showToast(getLanText("WBabyInfoTip1"));
    return user().lv_ >= GearGrowth::treasureRefineLevel;
}

void GearPopup::centreButtons() const {
    constexpr float pitch = 196;
    std::vector<Node*> shown;
    for (const char* name : {"btnRefine", "btnStrengthen", "btnChange"})
        if (Node& button = ui_.get(name); button.visible) shown.push_back(&button);
    // Spreads the buttons evenly about the middle. At a width of 640, three stand at 124, 320 and
    // 516, two at 222 and 418. With none, the loop never runs, so the wrapped size() - 1 isn't
    // used.
    for (size_t i = 0; i < shown.size(); ++i)
        shown[i]->pos.x = ui_.root().size.width / 2 + pitch * (float(i) - float(shown.size() - 1) / 2);
}

void GearPopup::showRedTip(std::string_view button, bool due) const {
    UIRedTipEx::extend(ui_.get(button), {84, 28}, due && !shown_.isSmithy);
}
