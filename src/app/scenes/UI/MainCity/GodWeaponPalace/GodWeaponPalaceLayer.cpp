/*
 * Builds the hall and keeps it current: a reply redraws it, and a timer renews the amounts every
 * 0.9 seconds. The choice of palaces opens over it, at most one at a time, and is held weakly.
 * What a battle or a room wants done on the way back stands in GodPalace, which comeBack reads
 * when the hall is entered or when the room calls back.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceLayer.h"

#include "app/Common/Buttons/ArmatureBtn.h"
#include "app/Common/Figures/Walkers.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Timers.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Openers/Gems.h"
#include "app/Openers/Shops.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/FloatingWeapon.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceAlleyNode.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/ShowGodWeaponNode.h"
#include "engine/base/Settings.h"
#include "engine/figure/Figure.h"

namespace {

constexpr int shownFromLevel = 8;
constexpr Point redTipPlace{40, 38};
constexpr char guide[] = "4__2";

std::string pedestalName(int pedestal) {
    return "gPAGod" + std::to_string(pedestal);
}

}  // namespace

void GodWeaponPalaceLayer::init() {
    size = designSize;
    ui_ = Ui::load(*this, "CSB/MainCity/GodWeaponPalace/GodWeaponPalaceLayer.csb");
    ui_.button("closeNode", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [] { leaveScene(); });
    ui_.button("ruleBtnNode", {"IMGUI/MainCityRes/GodWeaponPalaceRes/gPARuleBtn.png"},
               [] { CommonRules::showDlg("godWeaponPalace"); });
    ui_.button("buyBtnNode", {"IMGUI/MainCityRes/City/addBtn.png"}, [this] { openBuySStamina(*this); })
        .zoomRectByType(QVButton::ZoomType::bar);
    ui_.button("godBtnNode", {"IMGUI/MainCityRes/City/lBtn4.png"}, [this] {
        if (ComFunc::checkOpen(Feature::godWeapon)) FromCity::godWeapons(*this);
    });
    ui_.button("stoneBtnNode", {"IMGUI/MainCityRes/City/lBtn8.png"}, [this] {
        // What is done among the gems can change their red tip, so it is judged again when that
        // screen closes.
        if (ComFunc::checkOpen(Feature::gemDig)) openGemLayer(*this).onClose = [this](Changed) { markGems(); };
    });
    ui_.keep<ArmatureBtn>("goToBtNode", "Img/UiSpine/tiaozhan/tiaozhan.ExportJson", "tiaozhan").onClick = [this] {
        MusicDirector::playUISure();
        toTheFloors();
    };
    for (const int pedestal : {1, 2}) {
        const Ui place = ui_.part(pedestalName(pedestal));
        // Hands on the pedestal's number and not the weapon, as a later reply may put another one
        // there.
        place.onTap("gPAGodBtn", [this, pedestal] { open<ShowGodWeaponNode>(*this, pedestal); });
        place.get("glow").add<Figure>("Img/UiSpine/godweapon/godweapon.ExportJson").play("guangxiao");
    }

    walkers_ = &ui_.get("walkers").add<Walkers>(
        Walkers::Place{.start = {{200, 80}, {934, 230}}, .left = 100, .right = 1124}, "GodWeaponPalaceLayer");
    // The walkers must exist before updateUI, which shows the players through them.
    walkers_->addSwitch(ui_.part("showHideBtNode"));
    updateUI();
    every(0.9, [this] { updateMoney(); });
    if (the<JumpFunc>().takeKind().empty())
        myNewBie();
    else  // the floors would cover what its hand points at
        after(0, [this] { toTheFloors(); });
}

void GodWeaponPalaceLayer::onEnter() {
    updateMoney();
    comeBack();
}

void GodWeaponPalaceLayer::updateUI() {
    updateMoney();
    walkers_->show(the<GodPlaceData>().getPlayerAnmin());
    updateCreatGodWeapon();
    markGems();
}

void GodWeaponPalaceLayer::markGems() {
    ui_.show("stoneBtnNode", ComFunc::checkOpen(Feature::gemDig, Quiet::yes));
    UIRedTipEx::extend(ui_.get("stoneBtnNode"), redTipPlace, the<ItemData>().checkGemRedTip());
}

// Runs from the timer as well as on entry and after replies, so the stamina and the red tip on the
// way to the palaces stay right while the player just looks on.
void GodWeaponPalaceLayer::updateMoney() {
    ComFunc::updateStamTimeStar();
    const int64_t stamina = ComFunc::getNumById("StarStamina"), cap = the<DICT>().getMaxStarStamina();
    // Green means full: with a cap of 60, 60 and more are green and 59 is white.
    ui_.text("sGoldNum", stamina, stamina >= cap ? QualityColor::green : QualityColor::white);
    ui_.text("sAllGoldNum", "/" + std::to_string(cap));
    ui_.text("iconNum", ComFunc::setWan(user().coin_));
    UIRedTipEx::extend(ui_.get("goToBtNode"), redTipPlace, CityTips::palace());
}

// One that has hardly been strengthened isn't worth a pedestal.
void GodWeaponPalaceLayer::updateCreatGodWeapon() {
    const std::vector<BestGodWeapon>& best = the<GodPlaceData>().getGodWepaonInfo();
    for (const int pedestal : {1, 2}) {
        // Pedestals count from 1 and the list from 0, and the length is tested before the element
        // is read. With a single weapon in the list, pedestal 2 is hidden.
        const bool isShown = std::ssize(best) >= pedestal && best[size_t(pedestal - 1)].lv_ >= shownFromLevel;
        const Ui place = ui_.part(pedestalName(pedestal));
        place.root().visible = isShown;
        if (!isShown) continue;
        const BestGodWeapon& weapon = best[size_t(pedestal - 1)];
        place.keep<FloatingWeapon>("weapon").show(weapon);
        place.text("pName", weapon.payerName_);
        place.text("godWeapinName", GodWeaponViews::nameUnder(weapon.shaper_, weapon), StageColor[weapon.quality_]);
    }
}

// The weak handle is empty again once the node is gone, so a second call does nothing while it is
// open and opens a new one afterwards. The callback travels through the floor's screen down to the
// room.
void GodWeaponPalaceLayer::toTheFloors() {
    if (!godAlleyNode_)
        godAlleyNode_ = open<GodWeaponPlaceAlleyNode>(*this, WeakCallback<>{*this, [this] { comeBack(); }});
}

// Acts on leave and close only. A goOn is left as it stands, since it is meant for the room, which
// clears it in its own onEnter.
void GodWeaponPalaceLayer::comeBack() {
    using enum GodPlaceData::Return;
    GodPlaceData::Return& task = the<GodPlaceData>().GodPalace;
    if (task != leave && task != close) return;
    // Reset as it is read, so that the next entry doesn't act on it again. Only leave asks for a
    // new state; close is what a room sets when no guard has been beaten, so there is nothing to
    // renew.
    if (std::exchange(task, nothing) == leave) send(Req::GodPalceInfo);
    // The wish can be carried out with no palaces open, and then the request is all there is to
    // do.
    if (!godAlleyNode_) return;
    godAlleyNode_->visible = false;
    godAlleyNode_->deleteMe();
}

// Once for each player of the device, whether he follows it or not.
void GodWeaponPalaceLayer::myNewBie() {
    Settings& settings = the<Settings>();
    const std::string offered = "GodWeapon" + user().uid_;
    if (settings.getBool(offered)) return;
    settings.set(offered, true);
    // The step is set before the offer. The next three screens go on with the same guide as steps
    // 2, 3 and 4, and the floor's screen skips its price warning while it is open.
    NewbieDialog::setOpenStep(guide);
    NewbieDialog::offer(
        *this,
        [this] {
            return GuideSteps{
                {.serverStep = guide, .myStep = 1, .touchNode = ui_.get("goToBtNode"), .text = getLanText("GWPTip1")}};
        },
        0.5);
}
