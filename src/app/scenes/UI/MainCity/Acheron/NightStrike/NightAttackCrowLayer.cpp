/*
 * Shows the road with its caravans and turns taps into requests, whose replies open the popups or
 * redraw the road. A redraw runs from updateUI() through createCrow(), which loads the figures, to
 * addCaravans(), which makes the nodes and wires their callbacks. `convoy_` owns these nodes,
 * while `caravans_` only points to them, so both have to be renewed together. The first drawing
 * uses what `AcheronData` already holds, and the reply to NightStrikeInfo draws it again.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightAttackCrowLayer.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Openers/Expedition.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightACrowNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightCrowOperateNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightFindMessageNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightGrabNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightSelectAwardNode.h"
#include "engine/scene/Input.h"

namespace {

constexpr Point redTipPlace{78, 26};
constexpr Color usedUp{255, 0, 0};

}  // namespace

// The hub hears of the closing whether or not anything has changed.
void openNightStrike(Mortal& hub, Callback<> onClose) {
    open<NightAttackCrowLayer>(hub).onClose = [onClose](Changed) { onClose(); };
}

void NightAttackCrowLayer::initUI() {
    loadCsbFile("CSB/MainCity/Acheron/NightAttackCrowLayer.csb");
    ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [this] { dismiss(); });
    leavesBy(ui_.get("btnBack"));
    ui_.button("btnRules", {"IMGUI/MainCityRes/GodWeaponPalaceRes/gPARuleBtn.png"},
               [] { CommonRules::showDlg("attackCrow"); });
    ui_.button("btnSend", {anniu(2), getLanText("CorwAttactTip1")}, [this] { prepare(); });
    ui_.button("btnHurry", {anniu(2), getLanText("CorwAddSpeed")}, [this] {
        // Does the same as a press on his own caravan, which a single tap on the road leaves out.
        // Without a caravan of his own nothing happens.
        const auto own = std::ranges::find_if(caravans_, &NightACrowNode::isMe);
        if (own != caravans_.end()) (*own)->press();
    });
    ui_.button("btnRecords", {anniu(1), getLanText("CorwAttactTip2")}, [this] { send(Req::ViewRecords); });
    ui_.onTap(
        "road", [this] { touched(); }, Click::silent);
    afterMerge(*this, {Req::NewDayInfo}, [this] { askWhenFree(); });
    catchUp();
    updateUI();
}

// Whoever asks for the road has left his battle. A robbery begins from what lies over it, so that closes first.
void NightAttackCrowLayer::askWhenFree() {
    const auto isPopup = [](const Node* child) { return dynamic_cast<const CLayerBase*>(child) != nullptr; };
    // Drops an earlier wait, so that two of them don't both ask.
    waitToAsk_.stop();
    waitToAsk_ = everyFrame([this, isPopup](double) {
        if (std::ranges::any_of(children(), isPopup)) return;
        send(Req::NightStrikeInfo);
        waitToAsk_.stop();
    });
}

void NightAttackCrowLayer::catchUp() {
    // An offset of -30 moves the top part down by 30 and the bottom part up by 30. Zero or a
    // positive offset leaves both in place.
    const float cut = std::max(0.f, -SCALEOFFSET());
    ui_.get("top").pos.y = -cut;
    ui_.get("bottom").pos.y = cut;
}

void NightAttackCrowLayer::updateUI() {
    const NightRoad& road = the<AcheronData>().getNightInfo();
    showCount("text1", road.left_escort_cnt, road.full_escort_cnt);
    showCount("text2", road.left_strike_cnt, road.full_strike_cnt);
    createCrow();
    showRedTips();
}

void NightAttackCrowLayer::showCount(std::string_view label, int64_t left, int64_t full) {
    ui_.text(label, formatText("%d/%d", left, full), left > 0 ? Color::white : usedUp);
}

void NightAttackCrowLayer::showRedTips() {
    UIRedTipEx::extend(ui_.get("btnSend"), redTipPlace, the<AcheronData>().getCrowCntRedTip());
    UIRedTipEx::extend(ui_.get("btnRecords"), redTipPlace, the<AcheronData>().getCrowMsgRedTip());
}

// ---- The caravans

void NightAttackCrowLayer::createCrow() {
    // The old nodes go with the old "caravans" node below, so the pointers to them are dropped
    // first. Until the figures are loaded the list is empty, and a tap on the road hits nothing.
    caravans_.clear();
    // The buttons start as if he had no caravan on the road. addCaravans() swaps them when it
    // finds one.
    ui_.show("btnSend");
    ui_.show("btnHurry", false);
    convoy_ = &ui_.put<Node>("caravans");
    convoy_->pos = {};
    // A redraw meanwhile removes the node, and with it what waits for the figures.
    ComHeroArmature::proLoad(the<AcheronData>().getNightInfo().resData, *convoy_, [this] { addCaravans(); });
}

void NightAttackCrowLayer::addCaravans() {
    const NightRoad& road = the<AcheronData>().getNightInfo();
    for (const Caravan& caravan : road.opponents) {
        // The period is in minutes and the node wants seconds: 20 becomes 1200.
        auto& node = convoy_->add<NightACrowNode>(caravan, road.period * 60);
        node.onHurry = [this](Shown shown) { send(Req::ForceEndEscort, {}, shown); };
        // The uid is copied, since the list that `caravan` refers to may be replaced before the
        // tap.
        node.onAttack = [this, owner = caravan.uid] { attack(owner); };
        caravans_.push_back(&node);
        if (!node.isMe() || node.hasArrived()) continue;  // it may have arrived during a battle
        ui_.show("btnSend", false);
        ui_.show("btnHurry");
    }
}

// One caravan under the finger is pressed at once, and several open a popup to choose from.
void NightAttackCrowLayer::touched() {
    std::vector<NightACrowNode*> hit;
    for (NightACrowNode* caravan : caravans_)
        if (caravan->hits(the<Input>().lastTouch())) hit.push_back(caravan);
    // His own lies on top, so it is among those to choose from; by itself it does nothing.
    if (hit.size() == 1 && hit.front()->isMe()) return;
    if (hit.size() == 1) {
        // The tap on the road itself is silent, so the sound is played only when a caravan is
        // really pressed.
        MusicDirector::playUISure();
        hit.front()->press();
    } else if (!hit.empty()) {
        open<NightCrowOperateNode>(*this, hit);
    }
}

void NightAttackCrowLayer::attack(const std::string& owner) {
    if (!the<AcheronData>().getCanGrab()) return showToast(getLanText("CorwTip4"));
    // One request at a time. The reply finds its caravan by the target that was sent, see
    // cbRequest().
    if (!isSending(Req::EscortInfo)) send(Req::EscortInfo, {{"target", owner}});
}

// Only asks for the offer of a chest. The popup opens when the reply is there.
void NightAttackCrowLayer::prepare() {
    const AcheronData& store = the<AcheronData>();
    if (store.getIsSendIng()) return showToast(getLanText("CorwTip5"));
    if (!store.getCanSend()) return showToast(getLanText("CorwTip2"));
    send(Req::RefreshEscortChest, {{"refresh", ""}});
}

// ---- Replies

void NightAttackCrowLayer::cbRequest(Request request, const Json&) {
    // Without a change only the red tips are renewed, which spares loading the figures and
    // building all caravans again.
    const auto redraw = [this](Changed changed) { changed == Changed::yes ? updateUI() : showRedTips(); };
    if (request == Req::RefreshEscortChest) {
        open<NightSelectAwardNode>(*this).onClose = redraw;
    } else if (request == Req::ViewRecords) {
        open<NightFindMessageNode>(*this).onClose = redraw;
    } else if (request == Req::EscortInfo) {
        const std::string owner = sent()["target"].toText();
        // The list may have changed since the tap, so the owner is looked up again. If his caravan
        // is gone, no popup opens.
        const auto target = std::ranges::find(the<AcheronData>().getNightInfo().opponents, owner, &Caravan::uid);
        if (target != the<AcheronData>().getNightInfo().opponents.end())
            open<NightGrabNode>(*this, target->end_stamp).onClose = redraw;
    } else if (request == Req::ForceEndEscort) {
        showToast(getLanText("CorwTip7"));
        updateUI();
    } else if (request == Req::NightStrikeInfo) {
        updateUI();
    }
}
