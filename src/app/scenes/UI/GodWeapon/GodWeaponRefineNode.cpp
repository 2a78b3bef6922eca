/*
 * Shows the secondary attributes of the weapon in hand, one row per attribute with a refine
 * button. The buttons are made once in initUI, while updateUI rereads the store and fills or hides
 * the rows; it also runs after a refining layer closes.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponRefineNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/scenes/UI/GodWeapon/GodWeaponDetailTontrol.h"
#include "app/scenes/UI/GodWeapon/GodWeaponRAttributeNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "rules/leader/GodWeapons.h"

namespace {

constexpr int positions = 3;

}  // namespace

void GodWeaponRefineNode::initUI() {
    for (int position = 1; position <= positions; ++position)
        ui_.button(formatText("row%d/btnRefine", position), {anniu(2), getLanText("T_sure"), 35, Click::sure, 0.7f},
                   [this, position] {
                       // Redraws whatever the layer answers, so its Changed value is not looked
                       // at.
                       open<GodWeaponRAttributeNode>(*this, position).onClose = [this](Changed) { updateUI(); };
                   });
}

void GodWeaponRefineNode::updateUI() {
    const LGWeaponModule* weapon = GodWeaponViews::worn();
    ui_.root().visible = weapon != nullptr;
    if (!weapon) return;
    // The lambda keeps the id, not the pointer, which lasts just until the next reply.
    GodWeaponViews::showWeapon(ui_, *weapon).onClick = [this, id = weapon->ulgwid_] {
        open<GodWeaponDetailTontrol>(*this, id, GodWeaponDetailTontrol::Mode::readOnly);
    };
    ui_.text("bestLv", getLanText("Text_GodWeaponRefineNode4") + std::to_string(weapon->max_lv_));

    const bool refinable = weapon->max_lv_ >= GodWeapons::refineLevel;
    ui_.get("weapon").pos.y = refinable ? 160 : 0;
    for (size_t i = 0; i < positions; ++i) {
        const Ui row = ui_.part(formatText("row%d", i + 1));
        // With two attributes at refineLevel or above, rows 1 and 2 show and row 3 hides.
        row.root().visible = refinable && i < weapon->second_attr_.size();
        if (row.root().visible) GodWeaponViews::showAttribute(row, weapon->second_attr_[i]);
    }
}
