/*
 * Lists the packets and the player's own grabs from the store. A tap on a packet he can grab plays
 * its opening, and the animation's callback sends the request; the reply redraws the page. Other
 * packets ask for their details, and that reply opens the list of those who grabbed. After a
 * redraw the page has the enclosing layer refresh its tab's tip.
 */
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSnatchNode.h"

#include "app/Common/Awards/AwardLine.h"
#include "app/Common/Effects/ComUIArmature.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSendNode.h"

namespace {

std::string openingOf(std::string_view type) {
    // The stone packets fall to the last case, and so does an unknown type, whereas pictureOf
    // gives an unknown type the gold picture.
    return type.starts_with("gold_") ? "LaborRedBag_3" : type.starts_with("coin_") ? "LaborRedBag_2" : "LaborRedBag_1";
}

}  // namespace

void UnRedBagSnatchNode::initUI() {
    list_ = &ui_.grid("packets", {732, 136}, "CSB/MainCity/LaborUnion/RedBag/UnRedBagSnatchCellNode.csb", packets_,
                      [this](const Ui& row, const RedBagData::Envelope& packet) { fill(row, packet); });
    records_ = &ui_.grid("records", {232, 92}, "CSB/MainCity/LaborUnion/RedBag/RecordRow.csb", grabs_,
                         [this](const Ui& row, const RedBagData::Grab& grab) { showGrab(row, grab); });
    // Starts from the present state, so that the first tick doesn't redraw for nothing.
    wasRed_ = the<RedBagData>().getMyRedEnvelopeRed();
    every(1, [this] { infoUpdate(); });
}

void UnRedBagSnatchNode::infoUpdate() {
    const bool red = the<RedBagData>().getMyRedEnvelopeRed();
    // The new state is stored and the old one compared in one step; a flip either way redraws, an
    // unchanged state doesn't.
    if (std::exchange(wasRed_, red) != red) updateUI();
}

void UnRedBagSnatchNode::updateUI() {
    const RedBagData& store = the<RedBagData>();
    packets_ = store.getRedEnvelope();
    grabs_ = store.getMyRedEnvelope();
    // The store's list is copied first, so turning it round leaves the store as it was.
    std::ranges::reverse(grabs_);  // the latest first
    ui_.show("empty", packets_.empty());
    list_->refresh();
    records_->refresh();
    // The page holds no pointer to its layer and looks for it among its ancestors; without one,
    // nothing happens.
    for (Node* above = parent(); above; above = above->parent())
        if (auto* screen = dynamic_cast<UnRedBagLayer*>(above)) screen->setRedBag();
}

void UnRedBagSnatchNode::fill(const Ui& row, const RedBagData::Envelope& packet) {
    row.picture("iconType", UnRedBagSelectNode::pictureOf(packet.red_type));
    row.text("sendName", packet.username.empty() ? "name" : packet.username);
    row.text("numState", formatText("%d/%d", packet.restNum, packet.total_red_nums));
    // Both cases fill the same button, so a packet that can no longer be grabbed turns to its
    // details on the next redraw.
    if (packet.canGrab(user().uid_)) {
        row.button("btnNode", {anniu(5), getLanText("UnRedBagTip4"), 26}, [this, packet] { grab(packet); });
        return;
    }
    row.button("btnNode", {anniu(2), getLanText("UnRedBagTip3"), 26}, [this, packet] {
        send(Req::GuildRedEnvelopeDetail, {{"red_id", packet.redId}});
    });
}

void UnRedBagSnatchNode::showGrab(const Ui& row, const RedBagData::Grab& grab) const {
    row.text("text", getLanText("RedBagGrabbed", grab.record["name"].toText()));
    addAwards(row.put<ColorLabel>("award"), grab.awardData, {}, 20);
}

void UnRedBagSnatchNode::grab(const RedBagData::Envelope& packet) {
    if (!user().can_join_guild_active_) return showToast(getLanText("UnRedBagTip5"));
    // While one grab awaits its reply, further taps are dropped.
    if (isSending(Req::GuildGetRedEnvelope)) return;
    // One animation serves all packets; it is made at the first grab, and again if the node has
    // gone since.
    if (!opening_) {
        opening_ = ui_.root().add<ComUIArmature>(ArmatureFile::ui("LaborRedBag"));
        opening_->z = 1000;
        opening_->setPosition(ui_.root().size.center());
    }
    // The id is copied, since packets_ may be filled anew while the animation plays.
    opening_->doPlay(
        {.playerName = openingOf(packet.red_type), .canTouch = true, .playCb = [this, id = packet.redId](bool) {
             send(Req::GuildGetRedEnvelope, {{"red_id", id}});
         }});
}

void UnRedBagSnatchNode::cbRequest(Request request, const Json& reply) {
    if (request == Req::GuildGetRedEnvelope) return updateUI();
    // The sender's name is looked up by the id that was sent. The packet may have left the store
    // by now, and then the name stays empty.
    const RedBagData::Envelope* packet = the<RedBagData>().envelope(sent()["red_id"].toText());
    open<UnRedBagSnatchOrderNode>(*this, packet ? packet->username : "", reply);
}

void UnRedBagSnatchOrderNode::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/RedBag/UnRedBagSnatchOrderNode.csb");
    ui_.text("redName", "【" + sender_ + getLanText("UnRedBagTip6"));
    ui_.show("empty", rows_.empty());
    ui_.grid("list", {776, 100}, "CSB/MainCity/LaborUnion/RedBag/GrabberRow.csb", rows_,
             [](const Ui& row, const Json& grabber, int index) {
                 // The index counts from 0, so the first row is rank 1. Nothing is sorted here:
                 // the ranks rest on the order of the reply.
                 showRank(row, index + 1);
                 row.keep<ComLeaderHead>("head").updateUI(PlayerHead::of(grabber));
                 row.text("name", grabber["name"]);
                 addAwards(row.put<ColorLabel>("award"),
                           ComFunc::TidyAwardData(grabber["red_envelope"], AwardOrder::bestFirst));
             });
}
