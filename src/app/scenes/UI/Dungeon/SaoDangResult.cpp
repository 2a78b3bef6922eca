/*
 * Shows what the last sweep brought, read from DungeonData, and lets the player repeat it with the
 * same Sweep or leave. initUI builds the fixed parts once and binds the grid to drops_. updateUI
 * then fills that vector and refreshes the grid. A further sweep comes back through swept(), which
 * calls updateUI again, so the same dialog shows each result in turn.
 */
#include "app/scenes/UI/Dungeon/SaoDangResult.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

// The thing that the player came for shows how many he has of those that he needs.
void showDrop(ComStuffHead& icon, StuffInfo drop) {
    const JumpFunc& jump = the<JumpFunc>();
    // Needing 5 of this item and owning 3, num_ becomes 3 and showNum gets 5. Any other drop keeps
    // the amount that fell.
    const bool wanted = jump.itemId == drop.myId_;
    if (wanted) drop.num_ = ComFunc::getNumById(drop.myId_);
    icon.updateUI(drop).showNum(wanted ? std::optional(jump.needNum) : std::nullopt).setNumScale(1.25f).addLongCall();
    icon.setScale(0.8f);
}

}  // namespace

void SaoDangResult::initUI() {
    loadRoom("CSB/BattleField/SaoDangResult.csb");
    if (!sweep_.withTickets) ui_.picture("costImg", "IMGUI/MainCityRes/City/stamine.png");
    // One ticket a sweep, or the room's stamina a sweep: 5 sweeps at 6 stamina show 30, with
    // tickets 5.
    ui_.text("costNum", sweep_.times * (sweep_.withTickets ? 1 : row()["stamina"].toInt()));
    ui_.button("btnSaoDang", {anniu(1), getLanText("ShaoDangAgain"), 32},
               [this] { needsReset() ? askReset() : sweepIfPaidFor(sweep_); });
    ui_.button("btnConfirm", {anniu(2), the<JumpFunc>().fromName.value_or(getLanText("T_sure")), 32},
               [this] { confirm(); });
    list_ = &ui_.grid<ComStuffHead>("drops", {128, 112}, drops_, showDrop);
    afterMerge(*this, {Req::DungeonInfo}, [this] { showNameAndFights(); });  // the room's detail asks
}

void SaoDangResult::updateUI() {
    const Json result = the<DungeonData>().getSaoDangResult();
    const int64_t times = result["times"].toInt(1);
    ignoreLateTaps(ui_, {"btnSaoDang"});  // it lies where "Sweep" was
    showNameAndFights();
    ui_.text("getText", times > 1 ? std::to_string(times) + getLanText("ManyShaoDangGet") : getLanText("ShaoDangGet"));
    ui_.text("leaderExpNum", formatText("+%d", result["leader_exp"].toInt()));
    ui_.text("awardNum", formatText("+%d", result["gold"].toInt()));
    drops_ = ComFunc::NotCloneTidyAwardData(result["extra"], AwardOrder::bestFirst);
    // The grid reads drops_ itself, so it is refreshed only after the vector has been replaced.
    list_->refresh();
    ui_.show("noItem", drops_.empty());
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this] {
        NewbieDialog::showOpenNewbie(*this, {.serverStep = "3_7",
                                             .myStep = 4,
                                             .touchNode = ui_.get("btnConfirm"),
                                             .text = getLanText("ShaoDangTip2"),
                                             .myEnd = true});
    });
}

void SaoDangResult::confirm() {
    // The answer to a running sweep is shown here, so the dialog can't go before it comes.
    if (isSending(Req::DungeonClear)) return;
    // fromName marks a visit from another screen: the running scene is popped as well as the
    // dialog.
    if (the<JumpFunc>().fromName) the<Director>().pop(the<Director>().running());
    deleteMe();
}
