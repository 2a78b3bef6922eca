/*
 * Shows a caravan's owner, guard and chest, and lets the player pick an accomplice before he
 * attacks. Everything is read from the escort details in `AcheronData`, where the chosen
 * accomplice is stored too, so updateUI() is enough to show him. The battle itself is left to
 * NightGrabChooseLayer, which opens on top.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightGrabNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightGrabChooseLayer.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightPlayers.h"

namespace {

constexpr double turnTime = 3.5;
constexpr float turnDegrees = 250;

const EscortDetails& target() {
    return the<AcheronData>().getEscortInfo();
}

}  // namespace

void NightGrabNode::initUI() {
    loadDialog("CSB/MainCity/Acheron/NightGrabNode.csb");
    ui_.get("light").run(forever(rotateBy(turnTime, turnDegrees)));
    ui_.button("goToNode", {anniu(2), getLanText("CorwAttactTip4")}, [this] { attack(); });
    updateUI();
}

void NightGrabNode::updateUI() {
    ui_.keep<NightCellNode>("owner").updateUI(target().target_info);
    ui_.show("guard", target().guard_info.chosen());
    ui_.show("noGuard", !target().guard_info.chosen());
    // The cell is filled only if there is a guard. Otherwise "noGuard" takes its place.
    if (target().guard_info.chosen()) {
        auto& guard = ui_.keep<NightCellNode>("guard");
        guard.updateUI(target().guard_info);
        guard.showHelpTip(true);
    }
    showCompanion(ui_.part("accomplice"), target().accomplice_info, [this] { askForAccomplice(); });
    // An item that `ItemData` doesn't know leaves the icon as it is.
    if (const ItemModule* chest = the<ItemData>().getAllUserItemsByItemId(target().chest))
        ui_.keep<ComStuffHead>("chest").updateUI(*chest).setBgVisible(false).showName().addLongCall();
    showChestAward(ui_, "award", target().chest, 1);
}

void NightGrabNode::askForAccomplice() {
    if (!the<AcheronData>().getCanGrab()) return showToast(getLanText("CorwTip4"));
    send(Req::GetEscortCandidates);
}

// The candidates are all that this popup asks for, so the request isn't compared.
void NightGrabNode::cbRequest(Request, const Json&) {
    open<NightSelectHelpNode>(*this).onChosen = [this](const StrikePlayer& accomplice) {
        the<AcheronData>().setEscortGrab(accomplice);
        updateUI();
    };
}

void NightGrabNode::attack() {
    // The popup may have been open for long, so the arrival is checked first. A caravan due this
    // very second counts as home, just as in NightACrowNode::hasArrived().
    if (arrival_ <= the<ServerClock>().getTimeStamp()) {
        showToast(getLanText("CorwMessageTip9"));
        return deleteMe();
    }
    if (target().attacked) return showToast(getLanText("CorwMessageTip8"));
    if (!the<AcheronData>().getCanGrab()) return showToast(getLanText("CorwTip4"));
    open<NightGrabChooseLayer>(*this).onClose = [this](Changed fought) {
        // If he comes back without a battle, the popup stays, and he can still take another
        // accomplice.
        if (fought == Changed::yes) deleteMe(Changed::yes);
    };
}
