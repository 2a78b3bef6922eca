/*
 * Shows what boxes and sweeps have brought, and offers gold boxes for a price. Both award dialogs
 * list their awards best first and then pass some of them on to be revealed in sequence.
 * KillGeneralBoxLayer supplies the steps that its base FoundBoxLayer leaves open: the price and
 * request, the content, and what changes once opened.
 */
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralBoxes.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Awards/AwardShowNode.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Rules/Awards.h"

namespace {

std::vector<StuffInfo> bestFirst(const Json& awardMap) {
    return ComFunc::NotCloneTidyAwardData(awardMap, AwardOrder::bestFirst);
}

void revealHeroes(std::vector<StuffInfo> awards) {
    // Keeps only the awards that isRevealed accepts. The list is a copy, so the dialog's own stays
    // complete.
    std::erase_if(awards, std::not_fn(AwardShowNode::isRevealed));
    AwardShowInstance::packShowWard(std::move(awards), AwardShowInstance::Force::sequence);
}

void showAward(ComStuffHead& icon, const StuffInfo& award) {
    icon.updateUI(award).showNum().showName().setNumScale(1.25f).addLongCall();
}

}  // namespace

void KillGeneralBox::initUI() {
    loadDialog("CSB/MainCity/KillGeneral/KillGeneralBox.csb", Outside::tap);
    ui_.button("btnGet", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
    const std::vector<StuffInfo> awards = bestFirst(awards_);
    for (ComStuffHead* icon : ComFunc::showItem(ui_.get("dropNode"), awards, 34)) showAward(*icon, icon->stuffInfo());
    revealHeroes(awards);
}

// The awards are sorted into a list at once, so the Json need not outlive the constructor.
KillGeneralClear::KillGeneralClear(const Json& awardMap)
    : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, awards_(bestFirst(awardMap)) {}

void KillGeneralClear::initUI() {
    loadDialog("CSB/MainCity/KillGeneral/KillGeneralClear.csb", Outside::tap);
    // The id is that of the barrier still ahead, so 7 means 6 are beaten. The allBeaten value is
    // no such number and is replaced by the total.
    const int barrier = the<KillGeneralData>().getBarrierId();
    ui_.text("getText",
             getLanText("KillGClearTip1", barrier == GeneralsPass::allBeaten ? GeneralsPass::barriers : barrier - 1));
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
    ui_.grid("list", {129, 147}, "CSB/MainCity/KillGeneral/KillGeneralClearCell.csb", awards_,
             [](const Ui& cell, const StuffInfo& award) { showAward(cell.keep<ComStuffHead>("icon"), award); });
    revealHeroes(awards_);
}

void KillGeneralBoxLayer::initUI() {
    FoundBoxLayer::initUI();
    // For a barrier's single box the label keeps what the layout gives it.
    if (boxCount_ > 0) ui_.text("count", formatText("X %d", boxCount_));
}

std::optional<FoundBoxLayer::Offer> KillGeneralBoxLayer::offer() const {
    // An opened layer has no offer, which keeps the boxes from being bought twice.
    if (isOpen_) return {};
    // A count of 0 means one box at the single price; a count of 3 costs three times that and goes
    // out as one batch request.
    if (boxCount_ == 0) return Offer{GeneralsPass::goldBoxPrice, Req::OpenKillGeneralGoldBox};
    return Offer{GeneralsPass::goldBoxPrice * boxCount_, Req::OpenBatchGeneralGoldBox};
}

const Json& KillGeneralBoxLayer::content() const {
    return the<KillGeneralData>().getGoldBoxData();
}

void KillGeneralBoxLayer::opened() {
    isOpen_ = true;
    ui_.text("count", "");
}
