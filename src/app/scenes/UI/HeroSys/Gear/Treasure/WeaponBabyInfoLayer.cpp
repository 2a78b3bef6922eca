/*
 * Shows a treasure with its facts and leads to refining, strengthening and changing it. The
 * buttons are wired once in initUI, while updateUI decides from the present records which of them
 * show, and runs again after a merge that touches hero power.
 */
#include "app/scenes/UI/HeroSys/Gear/Treasure/WeaponBabyInfoLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/UI/HeroSys/Gear/GearChange.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"
#include "app/scenes/UI/HeroSys/Gear/RefineDialog.h"
#include "app/scenes/UI/HeroSys/Gear/Treasure/WeaponBabyStren.h"

void WeaponBabyInfoLayer::initUI() {
    loadDialog("CSB/HeroSys/WeaponBabyInfoLayer.csb", Outside::tap);
    afterMerge(*this, Merge::heroPower, [this] { updateUI(); });
    ui_.button("btnRefine", {anniu(2), getLanText("JingLian")}, [this] {
        // The level is checked on the tap, so a player below it still sees the button and learns
        // from the toast why nothing opens.
        if (mayRefineTreasures()) openDialog<WeaponBabyRefineNew>();
    });
    ui_.button("btnStrengthen", {anniu(2), getLanText("gwdStrengthen")}, [this] {
        if (ComFunc::checkOpen(Feature::smithy)) openDialog<WeaponBabyStren>();
    });
    ui_.button("btnChange", {anniu(1), getLanText("doChange")}, [this] { openList<WeaponBabyChange>(); });
}

void WeaponBabyInfoLayer::updateUI() {
    const WeaponBabyModule* piece = treasure();
    const CardModule* wearer = hero();
    showFace(ui_, piece);
    ui_.text("weaponDesc", piece ? piece->display_ : unknownText);
    ui_.show("btnStrengthen", piece != nullptr);
    ui_.show("btnRefine", piece && piece->refinelv_ < piece->refinemaxlv_);
    // Needs a hero. One who wears a treasure can change it at any stage; one without needs
    // treasureHeroStage first.
    ui_.show("btnChange", wearer && (piece || wearer->stage_ >= GearGrowth::treasureHeroStage));
    // Has to follow the three lines above, since it places only the buttons that are visible.
    centreButtons();

    if (!wearer) return;
    showRedTip("btnChange", the<WeaponBabyData>().recordRedTip(piece));
    showRedTip("btnRefine", the<WeaponBabyData>().checkRedTipRefineById(wearer->ucid_));
}
