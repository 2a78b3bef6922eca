/*
 * Shows one weapon and opens the dialogs that refine, strengthen or change it. `initUI()` wires
 * the buttons once, while `updateUI()` redraws the piece and decides which upgrades are on offer,
 * and runs again after a merge of hero power. The red tips are worked out for the hero who wears
 * the weapon.
 */
#include "app/scenes/UI/HeroSys/Gear/Weapon/WeaponInfoLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Gear/GearChange.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"
#include "app/scenes/UI/HeroSys/Gear/RefineDialog.h"
#include "app/scenes/UI/HeroSys/Gear/Weapon/WeaponStren.h"

void WeaponInfoLayer::initUI() {
    loadDialog("CSB/HeroSys/WeaponInfoLayer.csb", Outside::tap);
    afterMerge(*this, Merge::heroPower, [this] { updateUI(); });
    ui_.button("btnRefine", {anniu(2), getLanText("JingLian")}, [this] {
        if (mayRefineWeapons()) openDialog<WeaponRefineNew>();
    });
    ui_.button("btnStrengthen", {anniu(2), getLanText("gwdStrengthen")}, [this] {
        if (ComFunc::checkOpen(Feature::smithy)) openDialog<WeaponStren>();
    });
    ui_.button("btnChange", {anniu(1), getLanText("doChange")}, [this] { openList<WeaponChange>(); });
    // Without a hero there is nobody to change the weapon for.
    ui_.show("btnChange", hero() != nullptr);
}

void WeaponInfoLayer::cbEnterAnim() {
    const auto steps = [this] {
        return GuideSteps{{"2_5", 4, ui_.get("btnStrengthen"), getLanText("WeaponGuideTip1")}};
    };
    NewbieDialog::offer(*this, steps, 0);
}

void WeaponInfoLayer::updateUI() {
    const EquipModule* piece = weapon();
    showFace(ui_, piece);
    ui_.text("weaponDesc", piece ? piece->display_ : unknownText);
    ui_.show("btnStrengthen", piece != nullptr);
    // Hidden once refining has reached its maximum.
    ui_.show("btnRefine", piece && piece->refinelv_ < piece->refinemaxlv_);
    // Has to follow the lines that show and hide buttons, as it arranges what they leave.
    centreButtons();

    const CardModule* wearer = hero();
    // A weapon that nobody wears gets no red tips.
    if (!wearer) return;
    showRedTip("btnChange", the<EquipData>().getRedTip(wearer->cid_));
    showRedTip("btnStrengthen", the<EquipData>().getRedStrenTip(wearer->cid_, wearer->lv_));
    showRedTip("btnRefine", the<CardData>().checkRedTipWeaponRefineById(wearer->cid_));
}
