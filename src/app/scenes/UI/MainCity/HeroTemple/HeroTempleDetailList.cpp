/*
 * Pages through the owned gods and carries a level or star rise from the tap to the result dialog.
 * levelUp and starUp check the conditions, and raise stores the god and the leader's power before
 * it sends the request. cbRequest then plays the effect, and cbUpConfirm compares the stored state
 * with the present one. effect_ marks a running effect: while it is set, no new rise starts and
 * merged items do not redraw the pages. Page holders are reused, so a page is asked for its god at
 * the moment of a tap.
 */
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleDetailList.h"

#include "app/Common/Effects/ComUIArmature.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/HeroTemple/GodUpDialogs.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleDetailListCellNode.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleEqView.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"
#include "engine/base/Settings.h"

using namespace TempleViews;

namespace {

using GodPage = HeroTempleDetailListCellNode;

constexpr char guide[] = "4_2_2";

int64_t leaderPower() {
    return the<LeaderData>().getLeaderInfo().getHeroAddInfo().fightPower;
}

// Empty when there is no data for a star above the god's present one; callers take that as nothing
// to buy.
std::optional<TempleStarInfo> nextStarOf(const std::string& godId) {
    return the<TempleData>().getTempleStarInfoByGidAndStar(godId, god(godId).star_ + 1);
}

// Finds the page among the holder's children by type, and gives null for a holder that has not
// been filled yet.
GodPage* pageIn(const Node& holder) {
    for (const auto& child : holder.drawOrder())
        if (auto* page = dynamic_cast<GodPage*>(child.get())) return page;
    return nullptr;
}

}  // namespace

void HeroTempleDetailList::initUI() {
    // The rest relies on at least one god: startGuide reads gods_.front() and the pages index into
    // gods_.
    if (gods_.empty()) return deleteMe();
    loadCsbFile("CSB/MainCity/HeroTemple/HeroTempleDetailList.csb");
    ComFunc::shrinkInFlatWindow(ui_.root());
    // Must run before the pages are made, as it may move startIndex_ to the first god.
    startGuide();
    pages_ = &ui_.get("pages").add<ComPageView>(ComPageView::Params{.maxCnt = int(gods_.size()),
                                                                    .curIndex = startIndex_,
                                                                    .bLoop = gods_.size() > 1,
                                                                    .fncb = [this](const ComPageView::Page& page) {
                                                                        fill(page.node, page.index);
                                                                        if (page.isChanged) updateUI();
                                                                    }});
    for (const bool left : {true, false}) {
        const char* arrow = left ? "btnLeft" : "btnRight";
        ui_.show(arrow, gods_.size() > 1);
        ui_.button(arrow, {.picture = "IMGUI/Common/arrow1.png", .sound = Click::close, .scale = 0.85f},
                   [this, left] { pages_->setPosRightOrLeft(left); });
    }
    afterMerge(*this, Merge::gitem, [this] {
        // A redraw in the middle of the effect would disturb the page it plays on; cbUpConfirm
        // catches up afterwards.
        if (!effect_) redrawPages();
    });
}

void HeroTempleDetailList::startGuide() {
    // The key holds the user's id, so each account on a device gets its own offer. It is set
    // before the god is looked at, so a first visit that does not suit the guide uses the offer up
    // too.
    const std::string offered = "HeroTemple" + the<UserData>().getUserInfo().uid_;
    if (the<Settings>().getBool(offered)) return;
    the<Settings>().set(offered, true);
    const TempleModule& first = god(gods_.front());
    // The guide needs a god at level 1 whose last slot is still empty, because that slot is one of
    // its targets.
    if (first.lv_ > 1 || (!first.gitem_.empty() && !first.gitem_.back().empty())) return;
    startIndex_ = 0;
    NewbieDialog::setOpenStep(guide);
}

void HeroTempleDetailList::fill(Node& holder, int index) {
    GodPage* page = pageIn(holder);
    // Buttons are made once for each holder. Their callbacks capture the page and not a god's id,
    // since the same page later shows other gods.
    if (!page) {
        page = &holder.add<GodPage>();
        page->pos = holder.size.center();
        const Ui& ui = page->ui();
        ui.button("closeBtnNode", {.picture = "IMGUI/Common/close.png", .sound = Click::close}, [this] { dismiss(); });
        ui.button("lvUpBtnNode", {anniu(1), getLanText("Text_HTDetaillistcellNode3"), 35},
                  [this, page] { levelUp(page->godId()); });
        ui.button("starUpBtnNode", {anniu(1), getLanText("Text_HTDetaillistcellNode1"), 35},
                  [this, page] { starUp(page->godId()); });
        ui.onTap("itemAddBtnNode", [this, page] { openStarPath(page->godId()); });
        page->onSlot = [this, page](size_t slot) {
            // A level that is on its way brings other slots.
            if (!isSending(Req::GodLvUp)) redrawAfter(open<HeroTempleEqView>(*this, page->godId(), slot));
        };
    }
    page->updateUI(gods_[size_t(index)]);
}

GodPage* HeroTempleDetailList::centrePage() const {
    return pageIn(pages_->centerNode());
}

void HeroTempleDetailList::redrawPages() {
    // The names are given again on each redraw, so that "page" stays with the holder in the centre
    // after a turn.
    pages_->leftNode().name = pages_->rightNode().name = "sidePage";
    pages_->centerNode().name = "page";
    for (const Node* holder : {&pages_->leftNode(), &pages_->centerNode(), &pages_->rightNode()})
        if (GodPage* page = pageIn(*holder)) page->updateUIEx();
}

void HeroTempleDetailList::updateUI() {
    redrawPages();
    // The way out has to follow the centre page, as each page has a close button of its own.
    leavesBy(centrePage()->ui().get("closeBtnNode"));

    if (NewbieDialog::getOpenStep() != guide) return;
    // The steps are a function, so the centre page and its slots are looked up when it is called
    // and not when it is handed over.
    const auto steps = [this] {
        const GodPage& page = *centrePage();
        // Without a target the guide ends: an offering that was refused would hold him here for good.
        const bool canLevelUp = std::ranges::count(god(page.godId()).gitem_, "") == 0;
        return GuideSteps{
            {.serverStep = guide,
             .myStep = 5,
             .touchNode = page.ui().get("starUpBtnNode"),
             .text = getLanText("HeroTempleTip4"),
             .myEnd = true},
            {guide, 3, canLevelUp ? &page.ui().get("lvUpBtnNode") : nullptr, getLanText("HeroTempleTip10")},
            {guide, 1, page.lastSlot(), getLanText("HeroTempleTip3")}};
    };
    NewbieDialog::offer(*this, steps, 0.3);
}

void HeroTempleDetailList::redrawAfter(CLayerBase& popup) {
    popup.onClose = [this](Changed) { updateUI(); };
}

void HeroTempleDetailList::levelUp(const std::string& godId) {
    const TempleModule& one = god(godId);
    if (one.lv_ >= one.maxlv_) return showToast(getLanText("Text_HTDetaillistcellNode5"));
    // An empty id in gitem_ is a slot without an item, and one such slot is enough to refuse the
    // level.
    if (std::ranges::count(one.gitem_, "") > 0) return showToast(getLanText("Text_HTDetaillistcellNode4"));
    raise(Req::GodLvUp, godId);
}

void HeroTempleDetailList::starUp(const std::string& godId) {
    const auto cost = nextStarOf(godId);
    // Without a next star there is nothing to pay for, and the tap passes without a word.
    if (!cost) return;
    if (!cost->canUp) return showToast(getLanText("Text_HTDetaillistcellNode2"));
    raise(Req::GodStarUp, godId);
}

void HeroTempleDetailList::raise(Request request, const std::string& godId) {
    // There is room for one snapshot only, so a second rise must wait until the first has been
    // answered and its effect is gone. Otherwise before_ would be overwritten while cbUpConfirm
    // still needs it.
    if (isSending(Req::GodLvUp) || isSending(Req::GodStarUp) || effect_) return;
    // A copy, taken before the request, because the god's data will have changed by the time the
    // result is shown.
    before_ = god(godId);
    powerBefore_ = leaderPower();
    send(request, {{"god_id", godId}});
}

void HeroTempleDetailList::cbRequest(Request request, const Json&) {
    const bool isStar = request == Req::GodStarUp;
    // The effect belongs to the page of the raised god, so with another god in the centre the
    // result opens straight away.
    if (centrePage()->godId() != before_->god_id_) return cbUpConfirm(isStar);  // the player has turned the page

    auto& effect = addLBChild(make<ComUIArmature>(ArmatureFile::ui("heroUp")));
    effect_ = effect;
    effect.setPosition(ui_.get("effect").pos);
    if (!isStar) centrePage()->gatherItems();
    // A level waits until the items have gathered; a star has no such step and starts after 0
    // seconds.
    after(isStar ? 0 : GodPage::gatherSeconds, [this, &effect, isStar] {
        MusicDirector::playUIEffect(isStar ? "ui_card_shengxing" : "ui_card_shengji");
        effect.doPlay({.playerName = isStar ? "SSUpStarUp" : "SSUp", .playCb = [this, isStar](bool) {
                           // The result opens first and the effect goes after it, so effect_ keeps
                           // new rises out until the dialog is there.
                           cbUpConfirm(isStar);
                           effect_->remove();
                       }});
    });
}

void HeroTempleDetailList::cbUpConfirm(bool isStar) {
    // Pairs the snapshot with the data as it is now: for a rise from level 4 to 5, before holds 4
    // and after holds 5.
    const GodRise rise{*before_, god(before_->god_id_), powerBefore_, leaderPower()};
    if (isStar)
        redrawAfter(open<UpConfirmLayer>(*this, rise));
    else
        redrawAfter(open<LevelUpConfirmLayer>(*this, rise));
    // Redraws the page behind the dialog at once, without waiting for the dialog to close.
    centrePage()->updateUIEx();
}

void HeroTempleDetailList::openStarPath(const std::string& godId) {
    const auto cost = nextStarOf(godId);
    // Opens only when there is a next star and its item is known, so the dialog has an item to
    // show.
    if (cost && !item(cost->gitemId).gitem_id_.empty())
        redrawAfter(open<HeroTempleStarPath>(*this, cost->gitemId, cost->num));
}
