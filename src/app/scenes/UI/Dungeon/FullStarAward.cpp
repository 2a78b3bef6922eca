/*
 * Pages through the star chests of one floor and claims them one at a time. updateUI rebuilds the
 * pager from the current chests and opens it at the first unclaimed one; showState then sets the
 * counter and the claim button for the page in front. A claim's reply runs updateUI again, which
 * moves the popup on to the next chest.
 */
#include "app/scenes/UI/Dungeon/FullStarAward.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/Awards.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Newbie/NewbieDialog.h"

void FullStarAward::initUI() {
    loadDialog("CSB/BattleField/FullStarAward.csb");
    for (const bool back : {true, false})
        ui_.button(back ? "btnLeft" : "btnRight", {"IMGUI/Common/arrow1.png"},
                   [this, back] { awardView->setPosRightOrLeft(back); });
}

void FullStarAward::updateUI() {
    const std::vector<StarChest> chests = the<DungeonData>().chestsOf(floorIndex);
    if (chests.empty()) return deleteMe();
    // The search leaves out the last chest, so its end is still a valid page: of three chests, two
    // claimed gives page 2, and so does all three claimed. It needs at least one chest, which the
    // check above ensures.
    const int first =
        int(std::ranges::find(chests.begin(), chests.end() - 1, false, &StarChest::has_got) - chests.begin());
    // The list is captured by copy because pages are filled on later turns, long after this method
    // has returned.
    const auto fill = [this, chests](const ComPageView::Page& page) {
        page.node.removeChildren();
        auto& row = page.node.add<Node>();
        row.pos = page.node.size.center() + Point{0, 16};
        row.setScale(0.8f);
        const auto awards = ComFunc::NotCloneTidyAwardData(chests[size_t(page.index)].award, AwardOrder::bestFirst);
        for (ComStuffHead* icon : ComFunc::showItem(row, awards, 50))
            icon->showNameByType(3).showNumByType(1).setNumScale(1.25f);
        // Runs only on a turn; the opening page gets its state from the call below.
        if (page.isChanged) showState(page.curIndex);
    };
    Node& holder = ui_.get("Panel_1");
    holder.removeChildren();
    awardView = &holder.add<ComPageView>(ComPageView::Params{
        .rect = {{}, holder.size}, .maxCnt = int(chests.size()), .curIndex = first, .bLoop = true, .fncb = fill});
    showState(first);
    myNewBie();
}

void FullStarAward::showState(int page) {
    // Read afresh rather than taken from the pager's copy, so stars and claims are current.
    const std::vector<StarChest> chests = the<DungeonData>().chestsOf(floorIndex);
    if (page >= std::ssize(chests)) return;
    const StarChest& chest = chests[size_t(page)];
    const int stars = the<DungeonData>().starsOfFloor(floorIndex);
    const bool canGet = stars >= chest.star;
    ui_.text("starNum", formatText("%d/%d", stars, chest.star));
    ui_.show("isHave", chest.has_got);
    ui_.show("btnRecieve", !chest.has_got);
    // Set anew for each page, since the handler keeps that page's star goal. With too few stars
    // the button looks different and a tap shows a hint without sending anything.
    ui_.button("btnRecieve", {anniu(canGet ? 5 : 6), getLanText("LingQue"), 35, Click::award},
               [this, canGet, needed = chest.star] {
                   if (!canGet) return showToast(getLanText("DungeonFCellTip2"));
                   send(Req::DungeonGetWorldAward, {{"world_id", std::to_string(floorIndex)}, {"star", needed}});
               });
}

void FullStarAward::cbRequest(Request, const Json&) {
    // Marked before updateUI, which closes the popup if the floor has no chests.
    markChanged();
    updateUI();
}

void FullStarAward::myNewBie() {
    // updateUI comes here after each claim as well, so the next step can be offered without
    // reopening the popup.
    NewbieDialog::showNewbieDelay(*this, 0.5, [this] {
        const GuideSteps steps{
            {11, 4, ui_.get("btnRecieve")},
            {12, 1, ui_.get("btnRecieve")},
            {.serverStep = 14, .myStep = 1, .touchNode = ui_.get("closeBtnNode"), .callback = exitFightToCity}};
        for (const GuideStepParams& step : steps) NewbieDialog::showNewbieT(*this, step);
    });
}
