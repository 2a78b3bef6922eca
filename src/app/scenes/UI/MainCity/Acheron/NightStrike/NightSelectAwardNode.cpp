/*
 * Lets the player better his chest, choose a guard and send the caravan. The offer of the moment
 * is in `AcheronData`. Each refresh or purchase goes to the server, and its reply leads through
 * cbRequest() to updateUI(). `shownGrade_` and `guard_` remember what was last shown, so that a
 * new offer can be compared with it and the guard isn't lost. The popup closes with Changed::yes
 * once the caravan is sent.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightSelectAwardNode.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightPlayers.h"
#include "engine/figure/Figure.h"
#include "rules/battles/NightStrikeRules.h"

namespace {

// Grades count from 1, so grade 1 is ladder[0] and the best grade equals the ladder's size.
constexpr int bestGrade = int(NightStrikeRules::ladder.size()), safeGrade = 4;

const EscortChest& offer() {
    return the<AcheronData>().getNightRefreshInfo();
}

int grade() {
    return NightStrikeRules::gradeOf(offer().chest);
}

// Gives an empty name for a chest that `ItemData` doesn't know.
std::string chestName() {
    const ItemModule* chest = the<ItemData>().getAllUserItemsByItemId(offer().chest);
    return chest ? chest->name_ : "";
}

}  // namespace

void NightSelectAwardNode::initUI() {
    loadDialog("CSB/MainCity/Acheron/NightSelectAwardNode.csb");
    for (int i = 1; i <= bestGrade; ++i) {
        const ItemModule* chest = the<ItemData>().getAllUserItemsByItemId(NightStrikeRules::ladder[size_t(i - 1)]);
        if (!chest) continue;
        auto& icon = ui_.keep<ComStuffHead>(formatText("chest%d", i));
        icon.updateUI(*chest).setBgVisible(false).showName().addLongCall();
        // Only the best chest can be bought, so only its icon takes a tap.
        if (i == bestGrade) icon.onClick = [this] { buyBest(); };
    }
    ui_.button("btnRefresh", {anniu(2), getLanText("CorwAttactTip5")}, [this] { refreshChest(); });
    ui_.button("goToNode", {anniu(2), getLanText("CorwAttactTip1")}, [this] { gotoStartEscort(); });
    updateUI();
}

void NightSelectAwardNode::updateUI() {
    // The grade is stored as it is shown. cbRequest() compares the next offer with it.
    showRedCase(shownGrade_ = grade());
    ui_.amount("refreshPrice", "gold", offer().refresh_gold);
    ui_.amount("bestPrice", "coin", offer().supreme_coin);
    showChestAward(ui_, "award", offer().chest, NightStrikeRules::chestsSent);
    // A new offer may come without the guard who was already chosen. He is put back before
    // `guard_` is read again, or he would be lost here.
    if (!offer().guard.chosen() && guard_.chosen()) the<AcheronData>().setEscortHelp(guard_);
    guard_ = offer().guard;
    showCompanion(ui_.part("guard"), guard_, [this] { askForGuard(); });
}

// The light on the chest of the moment.
void NightSelectAwardNode::showRedCase(int grade) {
    ui_.show("light", grade > 0);
    // Grade 0 has no chest to light, and there is no "chest0" to take the place from.
    if (grade == 0) return;
    auto& light = ui_.keep<Figure>("light", ArmatureFile::ui("redbag"));
    ui_.get("light").pos = ui_.get(formatText("chest%d", grade)).pos;
    light.play("redbag");
    // Ends a fade that may still run from the last call. The light then starts unseen at its new
    // place and is full after 0.13 seconds.
    light.stopAllActions();
    light.opacity = 0;
    light.run(seq(delay(0.1), fadeIn(0.03)));
}

// The cheap checks come first, each with its own message. A press while a refresh is on its way is
// dropped without one.
void NightSelectAwardNode::refreshChest() {
    if (!the<AcheronData>().getCanSend()) return showToast(getLanText("CorwTip2"));
    if (grade() == bestGrade) return showToast(getLanText("CorwTip3"));
    if (offer().refresh_gold > user().gold_) return showToast(getLanText("T_noGold"));
    if (!isSending(Req::RefreshEscortChest)) send(Req::RefreshEscortChest, {{"refresh", "gold"}});
}

void NightSelectAwardNode::buyBest() {
    if (grade() == bestGrade) return;
    if (offer().supreme_coin > user().coin_) return showToast(getLanText("T_noCoin"));
    // Kept by value, so that the price in the question is also the one sent with the request, even
    // if the offer changes meanwhile.
    const int64_t price = offer().supreme_coin;
    open<TipNode>(*this, TipNode::okCancel(std::to_string(price) + getLanText("CorwAttactTip6"), [this, price] {
        // Checked when he confirms, as a refresh may have begun since the question was opened.
        if (!isSending(Req::RefreshEscortChest)) send(Req::RefreshEscortChest, {{"refresh", "supreme"}}, Shown{price});
    }));
}

void NightSelectAwardNode::askForGuard() {
    if (!the<AcheronData>().getCanSend()) return showToast(getLanText("CorwTip2"));
    send(Req::GetEscortCandidates);
}

void NightSelectAwardNode::gotoStartEscort() {
    if (!the<AcheronData>().getCanSend()) return showToast(getLanText("CorwTip2"));
    // Only a chest of grade 4 or more with a guard leaves without a question. Grade 3 with a guard
    // asks, and so does grade 5 without one.
    if (grade() >= safeGrade && guard_.chosen()) return startEscort();
    const std::string question = guard_.chosen()
                                     ? getLanText("NightSelectAwardNodeTip2", chestName(), guard_.record["name"])
                                     : getLanText("NightSelectAwardNodeTip1", chestName());
    open<TipNode>(*this, TipNode::okCancel(question, [this] { startEscort(); }));
}

void NightSelectAwardNode::startEscort() {
    // While another chest is on its way, the player doesn't know what he would send.
    if (!isSending(Req::StartEscort) && !isSending(Req::RefreshEscortChest))
        send(Req::StartEscort, {{"guard", guard_.record["uid"].toText()}});
}

void NightSelectAwardNode::cbRequest(Request request, const Json&) {
    // The layer below draws the road again on Changed::yes, now with the new caravan.
    if (request == Req::StartEscort) return deleteMe(Changed::yes);
    if (request == Req::GetEscortCandidates) {
        open<NightSelectHelpNode>(*this).onChosen = [this](const StrikePlayer& guard) {
            the<AcheronData>().setEscortHelp(guard);
            updateUI();
        };
        return;
    }
    // Compared before updateUI(), which overwrites `shownGrade_`. If grade 2 was shown and grade 2
    // comes again, he is told that the chest is the same. The best grade has its own message,
    // which goes first.
    const bool isSame = grade() == shownGrade_;
    updateUI();
    if (grade() == bestGrade)
        showToast(getLanText("CorwTip3"));
    else if (isSame)
        showToast(getLanText("CorwSameChest"));
}
