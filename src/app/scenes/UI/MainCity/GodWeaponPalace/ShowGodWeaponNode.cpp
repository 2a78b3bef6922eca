/*
 * Shows the weapon on one pedestal with its owner, and its details on a tap. It keeps the
 * pedestal's number and looks the weapon up for each use, since a reply may change the list while
 * the screen is open.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/ShowGodWeaponNode.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Player/User.h"
#include "app/Openers/Players.h"
#include "app/scenes/UI/GodWeapon/GodWeaponDetailTontrol.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/FloatingWeapon.h"
#include "engine/figure/Particles.h"

namespace {

// Null once a reply names fewer.
const BestGodWeapon* weaponOn(int pedestal) {
    const std::vector<BestGodWeapon>& best = the<GodPlaceData>().getGodWepaonInfo();
    // Points into the list itself, so it is for use at once and not for keeping.
    return std::ssize(best) >= pedestal ? &best[size_t(pedestal - 1)] : nullptr;
}

}  // namespace

void ShowGodWeaponNode::initUI() {
    const BestGodWeapon* weapon = weaponOn(pedestal_);
    if (!weapon) return deleteMe();
    loadDialog("CSB/MainCity/GodWeaponPalace/ShowGodWeaponNode.csb");
    ui_.text("godName", GodWeaponViews::nameUnder(weapon->shaper_, *weapon), StageColor[weapon->quality_]);
    ui_.text("godPower", getLanText("GWPTip7") + std::to_string(weapon->mygodpower_));
    ui_.text("whoName", weapon->payerName_);
    // The owner is copied into the handler, as the pointer may no longer hold when the head is
    // tapped.
    ui_.keep<ComLeaderHead>("headNode", PlayerHead::of(weapon->owner_)).onClick = [this, owner = weapon->owner_] {
        // The player's own head opens no menu.
        if (owner["uid"].toText() == user().uid_) return;
        MusicDirector::playUISure();
        openPlayerMenu(*this, owner);
    };
    ui_.keep<FloatingWeapon>("weapon").show(*weapon);
    ui_.get("weapon").add<Particles>("Particle/shipin.plist").removesWhenFinished = true;
    ui_.onTap("weaponBtn", [this] { showDetails(); });
}

// Beside the player's own, unless it is that one.
void ShowGodWeaponNode::showDetails() {
    using Card = GodWeaponDetailTontrolEx;
    const BestGodWeapon* weapon = weaponOn(pedestal_);
    // The list may have shrunk since the screen opened, and then there is nothing left to show.
    if (!weapon) return deleteMe();
    std::optional<Card::Shown> own;
    // Stays empty if the player wears none or owns the one on the pedestal, and the card then
    // shows a single weapon.
    if (const LGWeaponModule* worn = GodWeaponViews::worn(); worn && weapon->payeruid_ != user().uid_)
        own = Card::Shown{*worn, GodWeaponViews::myForm()};
    hideWhile(open<Card>(*this, Card::Shown{*weapon, weapon->shaper_}, own));
}
