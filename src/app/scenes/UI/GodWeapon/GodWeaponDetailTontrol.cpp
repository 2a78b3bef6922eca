/*
 * Lays the cards of god weapons side by side and wires their buttons. The player's own popup looks
 * its weapons up by id, puts the one in hand first and the chosen one from the bag after it, and
 * sends both wearing and taking off through use(). The Ex popup works on the weapons handed to it
 * and has no actions.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponDetailTontrol.h"

#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/GodWeapon/GodWeaponBorn.h"
#include "app/scenes/UI/GodWeapon/GodWeaponDetailNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponLvUpNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponSellNodes.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "rules/leader/GodWeapons.h"

using namespace GodWeaponViews;

namespace {

constexpr float footWithoutButtons = 10;

}  // namespace

void GodWeaponDetailTontrol::initUI() {
    const LGWeaponModule* weapon = owned(ulgwid_);
    if (!weapon) return deleteMe();
    if (mode_ == Mode::readOnly)
        return addCard<GodWeaponDetailNode>(*weapon, myForm()).addSizeHeight(footWithoutButtons);
    if (worn()) addWornCard(*worn());
    // Both lookups give the same object when the chosen weapon is the one in hand, and then its
    // card stands alone.
    if (weapon != worn()) addBagCard(*weapon);
    myNewBie();
}

// Takes the id as a parameter because the card in hand may belong to another weapon than ulgwid_.
// The button keeps its own copy.
DetailCard::Button GodWeaponDetailTontrol::strengthenButton(const std::string& uniqueId) {
    return {"btnUp", {anniu(2), getLanText("gwdStrengthen")}, [this, uniqueId] { goOn<GodWeaponLvUpNode>(uniqueId); }};
}

void GodWeaponDetailTontrol::addWornCard(const LGWeaponModule& weapon) {
    DetailCard& card = addCard<GodWeaponDetailNode>(weapon, myForm());
    card.setWhoEq(true);
    const DetailCard::Button takeOff{"btnUnload", {anniu(3), getLanText("gwdUnLoad")}, [this] { unload(); }};
    // front() is the strengthen button, which the guide points at later. Changing the order of the
    // list would move the guide to another button.
    btnWornUp_ = *card.addButtons({strengthenButton(weapon.ulgwid_), takeOff}).front();
}

void GodWeaponDetailTontrol::addBagCard(const LGWeaponModule& weapon) {
    const DetailCard::Button recast{
        "btnRecast", {anniu(5), getLanText("gwdChongZhu")}, [this] { goOn<GodWeaponBorn>(ulgwid_); }};
    // The click is silent because the handler plays a sound of its own.
    const DetailCard::Button decompose{"btnSell", {anniu(3), getLanText("gwdFenjie"), 30, Click::silent}, [this] {
                                           MusicDirector::playUIEffect("fenjieBtn");
                                           openOver<GodWeaponSellOneNode>(ulgwid_);
                                       }};
    const DetailCard::Button putOn{"btnWear", {anniu(1), getLanText("gwdWear"), 30, Click::silent}, [this] { wear(); }};
    DetailCard& card = addCard<GodWeaponDetailNode>(weapon, myForm());
    // From recastLevel on the card offers recasting in place of decomposing, never both.
    const bool isRecast = weapon.lv_ >= GodWeapons::recastLevel;
    // back() is the button that puts the weapon on, again for the guide.
    btnWear_ = *card.addButtons({isRecast ? recast : decompose, strengthenButton(ulgwid_), putOn}).back();
}

void GodWeaponDetailTontrol::wear() {
    MusicDirector::playUIEffect("wuqizhuangbeiBtn");
    const LGWeaponModule* weapon = owned(ulgwid_);
    // Too low a player level ends here with a toast, and no request goes out.
    if (weapon && weapon->need_lv_ > the<UserData>().getUserInfo().lv_) return showToast(getLanText("gwdNotReachLv"));
    use(ulgwid_);
}

void GodWeaponDetailTontrol::unload() {
    if (!the<LeaderGodData>().getLeaderGInfo().isCanUnfix()) return showToast(getLanText("canNotUnload"));
    use("");
}

void GodWeaponDetailTontrol::use(std::string_view uniqueId) {
    // A second tap while the request is under way is dropped.
    if (!isSending(Req::GWUseulgw)) send(Req::GWUseulgw, {{"ulgw_id", uniqueId}});
}

void GodWeaponDetailTontrol::myNewBie() {
    // The steps are built when the guide asks for them, after the cards have set the weak button
    // pointers. Without a card its pointer stays empty.
    const auto steps = [this] {
        return GuideSteps{
            {.serverStep = "5_4",
             .myStep = 6,
             .touchNode = btnWornUp_,
             .text = getLanText("GodWeaponDTip2"),
             .myEnd = true},
            {.serverStep = "5_4", .myStep = 4, .touchNode = btnWear_, .text = getLanText("GodWeaponDTip1")}};
    };
    NewbieDialog::offer(*this, steps, 0.3);
}

void GodWeaponDetailTontrolEx::initUI() {
    if (other_) addCard<GodWeaponDetailNode>(other_->weapon, other_->form).setWhoEq(true);
    DetailCard& card = addCard<GodWeaponDetailNode>(shown_.weapon, shown_.form);
    // With two cards the left one is marked as in hand in any case, the right one only if the
    // caller asks. A single card gets the foot instead of a mark.
    if (other_)
        card.setWhoEq(marker_ == Marker::shown);
    else
        card.addSizeHeight(footWithoutButtons);
}
