/*
 * Shows the leader with the weapon in hand, the materials and the bag, and opens the dialogs that
 * change them. The grid is bound to bag_, which holds only ids: each cell looks its weapon up when
 * it is filled. Dialogs lead back to updateUI when they close, and that reads everything again, so
 * nothing about a weapon is cached here. Only the gem layer redraws less, as it touches the holes
 * alone. initUI must have run first, since it makes the grid and the figure.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponEquipNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Openers/Gems.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/GodWeapon/GodWeaponDetailTontrol.h"
#include "app/scenes/UI/GodWeapon/GodWeaponLvUpNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponSellNodes.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "app/scenes/UI/Leader/Gems/GemHoleIcon.h"
#include "rules/trade/Bag.h"

using namespace GodWeaponViews;

void GodWeaponEquipNode::initUI() {
    grid_ = &ui_.grid("list", {136, 150}, "CSB/MainCity/GodWeapon/GodWeaponCell.csb", bag_,
                      [this](const Ui& cell, const std::string& id) { fill(cell, id); });
    ui_.keep<ComHeroArmature>("figure", HFunc::getMyLeaderAnimIdByFashion())
        .setPet(the<HaremData>().getMyPetId().value_or(""));
    ui_.button("btnHelp", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("godWeapon"); });
    ui_.button("btnStrengthen", {anniu(1), getLanText("gwdStrengthen")}, [this] { strengthen(); });
    ui_.button("btnSellAll", {anniu(3), getLanText("oneFenJieAll"), 30, Click::silent}, [this] {
        MusicDirector::playUIEffect("fenjieBtn");
        open<GodWeaponSellAllNode>(*this).onClose = [this](Changed changed) {
            if (changed == Changed::yes) updateUI();
        };
    });
}

void GodWeaponEquipNode::updateUI() {
    showCounters(ui_, 2, 4, Digits::all);
    showWorn();
    // The quiet check only decides whether the button is made. openGems checks again, this time
    // not quietly.
    if (ComFunc::checkOpen(Feature::gemDig, Quiet::yes))
        ui_.button("btnGem", {anniu(2), "Gem"}, [this] { openGems(); });
    showBag();
    myNewBie();
}

void GodWeaponEquipNode::showBag() {
    constexpr int rowsOfAnotherList = 5;
    // Rows and offset have to be read before the refresh, which changes the list they describe.
    const int rowsBefore = grid_->rows();
    const float scrolled = grid_->offset().y;
    bag_.clear();
    for (const LGWeaponModule& weapon : bag()) bag_.push_back(weapon.ulgwid_);
    grid_->refresh();
    // Small changes keep the player's place: going from 12 rows to 11 stays put, from 12 to 7
    // returns to the top. It also returns there when the old offset lies past the end of the
    // shorter list.
    if (std::abs(grid_->rows() - rowsBefore) >= rowsOfAnotherList || scrolled > grid_->maxOffset().y)
        grid_->scrollTo({});
    ui_.text("bagCount", formatText("%d/%d", bag_.size(), Bag::EqGodPackNum));
    ComFunc::shwNoTip(ui_.get("empty"), {}, bag_.size());
}

void GodWeaponEquipNode::fill(const Ui& cell, const std::string& uniqueId) {
    const LGWeaponModule* weapon = owned(uniqueId);
    // Set both ways, so that a cell hidden for a missing weapon shows again when it gets one that
    // exists.
    cell.root().visible = weapon != nullptr;
    if (weapon) showWeapon(cell, *weapon).onClick = [this, uniqueId] { showDetail(uniqueId); };
}

void GodWeaponEquipNode::showWorn() {
    // Comes before the early return, so that the figure also changes when no weapon is in hand.
    ui_.made<ComHeroArmature>("figure").changeWeapon(HFunc::getMyLeaderWeaponId());
    const LGWeaponModule* weapon = worn();
    ui_.show("worn", weapon != nullptr);
    if (!weapon) return;
    showName(ui_, "wornName", *weapon);
    ui_.keep<ComStuffHead>("wornIcon").updateUI(*weapon).onClick = [this, id = weapon->ulgwid_] { showDetail(id); };
    showHoles();
}

void GodWeaponEquipNode::showHoles() {
    // Looks the weapon up again because the gem layer's closing calls this without showWorn.
    if (const LGWeaponModule* weapon = worn()) showGemHoles(ui_.get("holes"), weapon->hole, {}, {0, -68}, 0.55f);
}

void GodWeaponEquipNode::showDetail(const std::string& uniqueId) {
    MusicDirector::playUISure();
    // Updates whatever the dialog reports, unlike the one that decomposes many at once.
    open<GodWeaponDetailTontrol>(*this, uniqueId).onClose = [this](Changed) { updateUI(); };
}

void GodWeaponEquipNode::strengthen() {
    // With nothing in hand the tap does nothing.
    if (const LGWeaponModule* weapon = worn())
        open<GodWeaponLvUpNode>(*this, weapon->ulgwid_).onClose = [this](Changed) { updateUI(); };
}

void GodWeaponEquipNode::openGems() {
    if (!ComFunc::checkOpen(Feature::gemDig)) return;
    // The tab is hidden under the gem layer, and only the layer's onClose brings it back.
    visible = false;
    openGemLayer(*this).onClose = [this](Changed) {
        visible = true;
        showHoles();
    };
}

void GodWeaponEquipNode::myNewBie() {
    // Built on request, so that the first cell is looked up in the grid as it then stands.
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{
            {.serverStep = "5_4", .myStep = 5, .touchNode = ui_.get("wornIcon"), .text = getLanText("GodWeaponDTip4")},
            {.serverStep = "5_4",
             .myStep = 3,
             .touchNode = grid_->cellAt(0),
             .text = getLanText("GodWeaponDTip3"),
             .tableView = grid_}};
    });
}
