/*
 * Holds the two tabs of the god weapons and keeps them up to date. choose() makes a tab's node on
 * first use, shows one holder and hides the other, and updates. After the listed requests have
 * been merged, the same updateUI refreshes whichever tabs exist, the hidden one included.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Openers/LeaderSkills.h"
#include "app/scenes/UI/GodWeapon/GodWeaponEquipNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponRefineNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "rules/leader/GodWeapons.h"

CLayerBase* FromCity::godWeapons(Node& city) {
    return &open<GodWeaponLayer>(city);
}

void openGodWeapons(Mortal& opener, Callback<> onClose) {
    open<GodWeaponLayer>(opener).onClose = [onClose](Changed) { onClose(); };
}

void GodWeaponLayer::initUI() {
    ui_ = Ui::load(*conetenttNode, "CSB/MainCity/GodWeapon/GodWeaponLayer.csb");
    BtnListNode::Items tabs;
    // Tabs count from 1, so each index is tab - 1: bag takes text 0 at x 0, refine text 1 at x
    // 180.
    for (const Tab tab : {bag, refine})
        tabs.push_back({.itag = tab,
                        .pt = {180.f * float(tab - 1), 0},
                        .text = Language::getLanTable("GodWeaponTabs")[size_t(tab - 1)].toText(),
                        .fontsiz = 26,
                        .autoSelect = false,
                        .fucb = [this, tab](int) { choose(tab); }});
    tabs_ = &ui_.get("tabs").add<BtnListNode>(tabs);
    // Needs tabs_, which choose() uses to mark the tab.
    choose(bag);
    the<LeaderGodData>().setRedTip(false);

    afterMerge(*this, {Req::GWUseulgw, Req::GWdUpulgw, Req::GWdUpFineUp, Req::GWdisulgw, Req::GWdRecastUlgw}, [this] {
        // Cleared again after each of these changes, since the player is already looking at the
        // weapons.
        the<LeaderGodData>().setRedTip(false);
        updateUI();
    });
}

void GodWeaponLayer::choose(Tab tab) {
    const LGWeaponModule* worn = GodWeaponViews::worn();
    // Refining needs a weapon in hand of enough quality and level. The return comes before any
    // change, so the present tab stays.
    if (tab == refine && (!worn || worn->quality_ < GodWeapons::refineQuality || worn->lv_ < GodWeapons::refineLevel))
        return showToast(getLanText("add8Refining"));

    tabs_->setState(tab);
    ui_.show("bagTab", tab == bag);
    ui_.show("refineTab", tab == refine);
    if (tab == bag)
        bagTab_ = &ui_.keep<GodWeaponEquipNode>("bagTab");
    else
        refineTab_ = &ui_.keep<GodWeaponRefineNode>("refineTab");
    updateUI();
}

void GodWeaponLayer::updateUI() {
    if (bagTab_) bagTab_->updateUI();
    if (refineTab_) refineTab_->updateUI();
}
