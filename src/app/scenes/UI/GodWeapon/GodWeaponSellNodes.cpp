/*
 * Asks before god weapons are decomposed, then sends the request. Both dialogs build their buttons
 * through ask, whose confirm button calls the subclass's decompose; the reply then closes the
 * dialog.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponSellNodes.h"

#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "rules/leader/GodWeapons.h"

void GodWeaponSellNode::ask(std::string_view layout, std::string_view confirmHolder, std::string_view cancelHolder) {
    loadDialog(layout);
    ui_.button(confirmHolder, {anniu(2), getLanText("T_sure")}, [this] { decompose(); });
    ui_.button(cancelHolder, {anniu(3), getLanText("T_cancel"), 30, Click::recall}, [this] { dismiss(); });
}

void GodWeaponSellAllNode::initUI() {
    ask("CSB/MainCity/GodWeapon/GodWeaponSellAllNode.csb", "recallBtnNode", "sureBtnNode");
}

void GodWeaponSellAllNode::decompose() {
    // Without a weapon of this quality in the bag nothing is sent, and the dialog stays open under
    // the toast.
    if (std::ranges::count(GodWeaponViews::bag(), GodWeapons::oneKeyQuality, &LGWeaponModule::quality_) == 0)
        return showToast(getLanText("Text_GodWeaponSellALLNode3"));
    send(Req::GWdisulgw, {{"stage", Json::array({GodWeapons::oneKeyQuality})}});
}

void GodWeaponSellOneNode::initUI() {
    const LGWeaponModule* weapon = GodWeaponViews::owned(ulgwid_);
    if (!weapon) return deleteMe();
    // The two holder names go in the opposite order to those of GodWeaponSellAllNode.
    ask("CSB/MainCity/GodWeapon/GodWeaponSellOneNode.csb", "sureBtnNode", "recallBtnNode");
    GodWeaponViews::showName(ui_, "wliiHaveNum", *weapon);
}

void GodWeaponSellOneNode::decompose() {
    send(Req::GWdisulgw, {{"ulgw_ids", Json::array({ulgwid_})}});
}
