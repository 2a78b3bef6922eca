/*
 * Shows the members of a muster slot by slot and keeps its phase text and button in step with the
 * clock. `updateUI` stores a copy of the muster, and the taps and the tick of each second work on
 * that copy. Once its phase is over, each tick calls `onStale`, whose owner is expected to bring a
 * newer muster through `updateUI`.
 */
#include "app/scenes/UI/SLG/Marshal/SLGMarshalCellCellNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/WorldMap/SLGData.h"

using MusterActions::Act;

namespace {

bool concernsMe(const Muster& muster) {
    return muster.haveMe || muster.teamleaderlord == user().uid_;
}

}  // namespace

void SLGMarshalCellCellNode::initUI() {
    for (int slot = 1; slot <= MapRules::mostTogether; ++slot)
        ui_.onTap(formatText("slot%d/touch", slot), [this, slot] {
            // Taken slots do not react, nor does any slot once the player takes part or leads.
            // Slots count from 1, so with two members slot 3 is the first free one.
            if (size_t(slot) <= muster_.userinfo.size() || concernsMe(muster_)) return;
            act_ == Act::join ? onAct(act_) : showToast(getLanText("SLGmarOne2"));
        });
    every(1, [this] { myUpdate(); });
}

void SLGMarshalCellCellNode::updateUI(const Muster& muster) {
    muster_ = muster;
    ui_.text("powerText", getLanText(muster.isRally() ? "SLGmarOne5" : "SLGQuone8"));
    ui_.text("power", muster.allpower);
    for (int slot = 1; slot <= MapRules::mostTogether; ++slot) {
        const Ui row = ui_.part(formatText("slot%d", slot));
        const bool isTaken = size_t(slot) <= muster.userinfo.size();
        row.picture("ground", formatText("IMGUI/SLGRes/Marshal/cellbg%d.png", concernsMe(muster) ? 2 : 1));
        row.show("head", isTaken);
        row.show("name", isTaken);
        if (!isTaken) continue;
        const Muster::Member& member = muster.userinfo[size_t(slot - 1)];
        row.picture("head", member.leaderPic);
        row.text("name", member.name + " Lv." + std::to_string(member.lv));
    }
    act_ = MusterActions::actOf(muster_);
    showButton();
    ui_.text("phase", MusterActions::phaseText(muster_));
}

void SLGMarshalCellCellNode::showButton() {
    ui_.show("btnAct", act_ != Act::none);
    // The label depends on the act, so the button is set up again when that changes; the callback
    // reads `act_` at the moment of the tap.
    if (act_ != Act::none) ui_.button("btnAct", {anniu(2), MusterActions::nameOf(act_), 28}, [this] { onAct(act_); });
}

void SLGMarshalCellCellNode::myUpdate() {
    ui_.text("phase", MusterActions::phaseText(muster_));
    const auto act = MusterActions::actOf(muster_);
    // `exchange` stores the new act and returns the old one, so the button is touched only on a
    // change, as when `end_stamp` passes and withdrawing becomes possible.
    if (std::exchange(act_, act) != act) showButton();
    if (!MusterActions::isOver(muster_)) return;
    the<SLGData>().refresh.setReqNum(-1);
    onStale();
}
