/*
 * Runs the city's button for timed awards and the panel it opens. The button reads the time left
 * twice a second and feeds it to the panel, which has no timer of its own. The panel pages through
 * its own copy of the chain and closes as changed when a claim is answered; the button then
 * refreshes and tells its owner.
 */
#include "app/scenes/UI/MainCity/Award/TimeAwardLayer.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Rules/GameTime.h"

void TimeAwardLayer::initUI() {
    ui_.button("timeAwardBtn", {"IMGUI/MainCityRes/City/leftBtn3.png"}, [this] { showWardNode(); });
    ui_.get("badge").run(forever(seq(scaleTo(0.5, 0.7f), scaleTo(0.3, 1))));
    infoUpdate();
    every(0.5, [this] { infoUpdate(); });
}

void TimeAwardLayer::infoUpdate() {
    secondsLeft_ = the<ActivityData>().getTimeAwardTime();
    // The handle lets the farewell start only once. Without that test each tick would start the
    // 1.5 seconds over, and the button would never go.
    if (secondsLeft_ == ActivityData::noTimeAwardLeft && !leaving_.running())
        leaving_ = run(seq(delay(1.5), removeSelf()));
    // Read after the farewell may have begun, so the button is hidden in that same tick.
    visible = !leaving_.running() && secondsLeft_ != ActivityData::noCountdown;
    ui_.text("timeLeft", ComFunc::getHourMinSec(secondsLeft_).text());
    // Exactly zero means that an award is ready, and the badge takes the place of the time.
    ui_.show("timeLeft", secondsLeft_ != 0);
    ui_.show("badge", secondsLeft_ == 0);
    if (panel_) panel_->feed(secondsLeft_);
}

void TimeAwardLayer::showWardNode() {
    const ActivityEntry* chain = the<ActivityData>().getTimeAward();
    if (panel_ || !chain || chain->myData.empty()) return;  // while it claims, the panel is hidden
    panel_ = open<TimeAwardCellNode>(*this, *chain);
    // The panel starts at zero seconds, which reads as ready, so it gets the real time before the
    // next tick.
    panel_->feed(secondsLeft_);
    panel_->onClose = [this](Changed claimed) {
        if (claimed == Changed::no) return;
        infoUpdate();
        onClaimed();
    };
}

void TimeAwardCellNode::initUI() {
    loadDialog("CSB/MainCity/Activity/TimeAwardNode.csb", Outside::tap);
    const ButtonLook arrow{.picture = "IMGUI/Common/arrow1.png", .sound = Click::close};
    ui_.button("btnBack", arrow, [this] { addIndx(-1); });
    ui_.button("btnOn", arrow, [this] { addIndx(1); });
    // Added empty and once only; each page then puts its awards into this same strip.
    ui_.get("myContentNode")
        .add<AwardListNode>(std::vector<StuffInfo>(),
                            AwardListNode::Params{.width = 610, .spaced = true, .centred = true});
}

void TimeAwardCellNode::updateUI() {
    const std::vector<StuffInfo>& awards = chain_.myData[page_].awardList;
    // The cast holds only while the strip is the first node drawn here, so nothing else may be put
    // before it.
    auto& strip = static_cast<AwardListNode&>(*ui_.get("myContentNode").drawOrder().front());
    strip.upDateList(awards);
    strip.setTouch(awards.size() > 5);
    ui_.show("btnBack", page_ > 0);
    ui_.show("btnOn", page_ + 1 < std::ssize(chain_.myData));
    showWait();
}

void TimeAwardCellNode::addIndx(int pages) {
    // Needs a chain with at least one row, or the upper bound would be -1. The button opens no
    // panel for an empty chain.
    page_ = std::clamp(page_ + pages, 0, int(chain_.myData.size()) - 1);
    updateUI();
}

void TimeAwardCellNode::feed(int64_t secondsLeft) {
    secondsLeft_ = secondsLeft;
    showWait();
}

void TimeAwardCellNode::showWait() {
    const std::string canGet = getLanText("canGet");
    // Only the first page can be claimed. Later ones tell their whole wait, taken from the award's
    // id, and their button just closes the panel.
    if (page_ > 0) {
        const MinSec wait = ComFunc::getMinSec(chain_.myData[page_].award_id.toInt());
        ui_.text("wliiHaveNumTip", getLanText("TimeAwardTip") + wait.text() + " " + canGet);
        ui_.button("sureBtnNode", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
        return;
    }
    const std::string rest = getLanText("reRest") + ComFunc::getHourMinSec(secondsLeft_).text() + " ";
    ui_.text("wliiHaveNumTip", secondsLeft_ > 0 ? rest + canGet : getLanText("TimeAwardReady"));
    // Set anew at each feed, so the button turns claimable when the time runs out under an open
    // panel.
    ui_.button("sureBtnNode", ClaimRows::claimLook(secondsLeft_ <= 0), [this] { claim(); });
}

void TimeAwardCellNode::claim() {
    if (secondsLeft_ > 0) return showToast(getLanText("elseactGet"));
    const Json& awardId = chain_.myData.front().award_id;
    // Hidden only if the request went out. A refusal brings the panel back, and an answer closes
    // it.
    if (send(Req::ActiveGetAward, {{"award_type", chain_.myId}, {"award_id", awardId}})) visible = false;
}

void TimeAwardCellNode::cbRefused(Request) {
    visible = true;
}
