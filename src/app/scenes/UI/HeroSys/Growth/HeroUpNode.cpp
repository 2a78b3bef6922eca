/*
 * Builds the growth tab and keeps its gear panels, red tips, figure and open page in step with the
 * shown hero. A page reports a change through `onChange`, which runs `updateUI`: the screen's
 * header is redrawn first, then this tab, then the page itself. When the screen turns to another
 * hero, `showHero` passes it on to the page. The figure is rebuilt apart from the rest, so that
 * ordinary redraws don't restart it.
 */
#include "app/scenes/UI/HeroSys/Growth/HeroUpNode.h"

#include "app/Common/Buttons/QVButtonEx.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Growth/HeroLvNode.h"
#include "app/scenes/UI/HeroSys/Growth/HeroStageNode.h"
#include "app/scenes/UI/HeroSys/Growth/HeroStarNode.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"
#include "app/scenes/UI/HeroSys/HeroTips.h"

namespace {

// Ties a page's tag to its button's place in the layout and to the stem of its label pictures.
struct PageLook {
    HeroUpNode::Tag tag;
    std::string_view holder, label;
};

constexpr PageLook pageLooks[] = {{HeroUpNode::level, "btnLv", "lvup"},
                                  {HeroUpNode::stage, "btnStage", "stage"},
                                  {HeroUpNode::star, "btnStar", "star"}};

constexpr int treasureStage = 5;
constexpr std::string_view noGear = "IMGUI/Stuff/Fashion/noFashion.png";

// The plate is shared by the tabs, the label is the tab's own: "stage" switched on gives
// "stage_on.png".
QVButtonEx::Faces facesOf(const PageLook& look, bool on) {
    return {on ? "IMGUI/HeroSys/newHeroRes/heroLabel_on.png" : "IMGUI/HeroSys/newHeroRes/heroLabel_off.png",
            formatText("IMGUI/HeroSys/newHeroRes/%s_%s.png", look.label, on ? "on" : "off")};
}

// The ground and the head of a weapon or treasure, or of none.
template <class Gear>
void showPiece(const Ui& panel, const Gear* gear) {
    // Without gear the piece falls back to quality 1, level 1 and the `noGear` picture, and its
    // values are hidden. Callers may then leave those texts unset.
    panel.picture("cellBg", formatText("IMGUI/HeroSys/WeaponLvUp/eqCellBg%d.png", gear ? gear->quality_ : 1));
    panel.keep<ComStuffHead>("head")
        .updateUI(gear ? StuffInfo(*gear) : StuffInfo::ofPicture(noGear))
        .showLv("Lv." + std::to_string(gear ? gear->lv_ : 1));
    panel.show("values", gear);
}

}  // namespace

// The tabs come first, because `redraw` hangs red tips on the buttons in `tabs_`.
void HeroUpNode::initUI() {
    addTabs();
    addHead("weapon/head", [this] { openGear(FromHero::weaponInfo(screen_)); });
    addHead("treasure/head", [this] {
        // Looked up at the tap, not when the tab is built, as the hero and its treasure may have
        // changed since. A worn treasure opens its details, an empty place the choice of one.
        const bool worn = the<WeaponBabyData>().getAllUserWeaponBabyByUcid(screen_.ucid());
        openGear(worn ? FromHero::treasureInfo(screen_) : FromHero::treasureChange(screen_));
    });
    ui_.onTap("btnHero", [this] { showOff(); });
    redraw();
    setHeroArmature();
    openPage(level);
    NewbieDialog::offer(*this, [this] { return GuideSteps{{14, 4, *tabs_[stage]}}; });
}

void HeroUpNode::addTabs() {
    for (const PageLook& look : pageLooks) {
        auto& button = ui_.keep<QVButtonEx>(look.holder, QVButtonEx::Params{facesOf(look, false), facesOf(look, true)});
        button.onClick = [this, tag = look.tag] {
            MusicDirector::playUISure();
            openPage(tag);
        };
        tabs_[look.tag] = &button;
    }
}

// Shared by the weapon and treasure heads; `onTap` runs after the click sound.
void HeroUpNode::addHead(std::string_view holder, Callback<> onTap) {
    auto& head = ui_.keep<ComStuffHead>(holder);
    head.isScale = true;
    head.setSwallow(true);
    head.zoomRect({255, 301.25f}, {0, -40});
    head.onClick = [onTap] {
        MusicDirector::playUISure();
        onTap();
    };
}

void HeroUpNode::openPage(Tag chosen) {
    // The open page handles the reply to its own request, so it is not replaced while one is
    // awaited.
    if (awaitsAnswer(ui_.get("growthPage"))) return;
    for (const PageLook& look : pageLooks) {
        const QVButtonEx::Faces faces = facesOf(look, look.tag == chosen);
        tabs_[look.tag]->setNormalImage(faces.plate);
        tabs_[look.tag]->setNormalImageLb(faces.label);
        // The chosen tab's button is disabled, so a second tap can't rebuild the page that is
        // already open.
        tabs_[look.tag]->setBtnDisable(look.tag == chosen);
    }
    const Callback<> onChange = [this] { updateUI(); };
    // `page_` must be set again with each new page, since the hero changes and store changes are
    // passed on through it.
    if (chosen == level) page_ = &ui_.put<HeroLvNode>("growthPage", screen_, onChange);
    if (chosen == stage) page_ = &ui_.put<HeroStageNode>("growthPage", screen_, onChange);
    if (chosen == star) page_ = &ui_.put<HeroStarNode>("growthPage", screen_, onChange);
}

void HeroUpNode::openGear(CLayerBase* popup) {
    if (!popup) return;
    screen_.showArrowsOver(*popup);
    // The popup belongs to the screen and may close after this tab is gone, hence the weak handle
    // that is checked before anything else.
    popup->onClose = [this, tab = Weak(*this)](Changed) {
        if (!tab) return;
        updateUI();
        setHeroArmature();
    };
}

void HeroUpNode::showHero(const std::string& ucid) {
    redraw();
    // Under an open popup the arrows can turn through several heroes; the figure is left alone
    // meanwhile and built once in `onClose`.
    if (!screen_.hasPopup()) setHeroArmature();
    page_->showHero(ucid);
}

void HeroUpNode::storesChanged() {
    redraw();
    page_->storesChanged();
}

// Changes that begin in this tab come through here. `storesChanged` alone would leave the screen's
// header as it was.
void HeroUpNode::updateUI() {
    screen_.updateHeroLayerNew();
    storesChanged();
}

void HeroUpNode::redraw() {
    ui_.text("cv", "Voice:" + Language::getLanTable("HeroUpNodeTip1")[hero().cid_].toText());
    updateWeapon();
    updateTreasure();
    setRedTip();
}

void HeroUpNode::updateWeapon() {
    const Ui panel = ui_.part("weapon");
    const EquipModule* weapon = the<EquipData>().getAllUserEquipsByUcid(screen_.ucid());
    showPiece(panel, weapon);
    panel.picture("kindImg", formatText("IMGUI/HeroSys/WeaponTypeImg/weaponImg%d.png", hero().left_weapon_));
    panel.picture("kindLabel", formatText("IMGUI/HeroSys/WeaponTypeLabel/weaponLabel%d.png", hero().right_weapon_));
    if (!weapon) return panel.text("gearName", "???", Color::white);
    panel.text("gearName", weapon->name_, WeaponStageColor[weapon->quality_]);
    panel.text("grade", getLanText("Text_HeroInfoNode1", weapon->pinji_));
    panel.text("gearPower", weapon->mypower_);
    panel.text("gearHit", weapon->myhit_right_);
}

void HeroUpNode::updateTreasure() {
    const Ui panel = ui_.part("treasure");
    const bool locked = hero().stage_ < treasureStage;
    // Below `treasureStage` the treasure counts as absent: a hero at stage 4 gets null here and
    // the lock, one at stage 5 its real treasure, if it has one.
    const WeaponBabyModule* treasure =
        locked ? nullptr : the<WeaponBabyData>().getAllUserWeaponBabyByUcid(screen_.ucid());
    showPiece(panel, treasure);
    panel.show("head", !locked);
    panel.show("lock", locked);
    panel.text("opensAt", locked ? getLanText("Text_HeroInfoNode4") : "");
    // Three states: locked, worn, or open but empty.
    panel.text("status", locked     ? getLanText("Text_HeroInfoNode2")
                         : treasure ? getLanText("Text_HeroInfoNode5")
                                    : getLanText("Text_HeroInfoNode6"));
    if (!treasure)
        return panel.text("gearName", locked ? getLanText("Text_HeroInfoNode3") : getLanText("Text_HeroInfoNode7"),
                          Color::white);
    panel.text("gearName", treasure->name_, StageColor[treasure->quality_]);
    panel.picture("offerPic", treasure->offerpic_);
    panel.text("offerNum", treasure->myoffernum_);
    // A treasure may have a second bonus; its row is shown if `type2_` holds a value.
    panel.show("second", treasure->type2_.has_value());
    panel.picture("offerPic2", treasure->offerpic2_);
    panel.text("offerNum2", treasure->myoffernum2_);
}

// Runs on every redraw, so the marks follow the stores. The level tab gets none here.
void HeroUpNode::setRedTip() {
    UIRedTipEx::extend(ui_.get("weapon/head"), {56, 56}, HeroTips::weapon(hero()), 1.2f);
    UIRedTipEx::extend(ui_.get("treasure/head"), {56, 56}, HeroTips::treasure(hero()), 1.2f);
    UIRedTipEx::extend(*tabs_[stage], {74, 20}, the<CardData>().checkRedTipStageById(screen_.ucid()));
    UIRedTipEx::extend(*tabs_[star], {74, 20}, the<CardData>().checkRedTipStarById(screen_.ucid()));
}

// `put` makes a new figure, so the pointer is renewed along with it for `showOff`.
void HeroUpNode::setHeroArmature() {
    heroArmature = &ui_.put<ComHeroArmature>("figure", screen_.ucid(), ComHeroArmature::Options{.bUser = true});
    heroArmature->addSetMovementEventCallFunc();
}

void HeroUpNode::showOff() {
    constexpr std::string_view moves[] = {"attack", "skill1", "skill2", "skill3"};
    // A tap counts once the armature is there and idle, so a move in progress is not cut short.
    if (!heroArmature->getArmature() || heroArmature->playName() != "idle") return;
    if (HFunc::random(1, 4) == 2) playHeroVoice(hero().cid_);
    // The index runs from 0 to 3, one for each of the four moves.
    heroArmature->play(moves[HFunc::random(0, std::ssize(moves) - 1)]);
}
