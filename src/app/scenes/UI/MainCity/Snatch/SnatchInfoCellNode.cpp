/*
 * Draws a cell from one good and keeps a copy, which both buttons work from. Details are asked for
 * first, and their window opens when the reply arrives; joining opens the purchase window
 * directly.
 */
#include "app/scenes/UI/MainCity/Snatch/SnatchInfoCellNode.h"

#include "app/Common/Toolkit.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchAwardInfoLayer.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchBuyLayer.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchParts.h"

void SnatchInfoCellNode::initUI() {
    ui_.button("btnInfo", {anniu(2), getLanText("SnatchInfoCellNodeTip5"), 30, Click::sure, 0.8f}, [this] {
        send(Req::Active_LotteryDetail, {{"good_id", good_.good_id}, {"cycle", good_.cycle}});
    });
}

void SnatchInfoCellNode::updateUI(const SnatchGood& good) {
    // The info button is made once in initUI and reads this copy at the tap, so it follows the
    // good now shown.
    good_ = good;
    // Quality is held to 1 to 6: 0 gives frame1, 9 gives frame6.
    ui_.picture("frame", formatText(form_ == Form::wide ? "IMGUI/MainCityRes/Snatch/wideFrame%d.png"
                                                        : "IMGUI/MainCityRes/Snatch/frame%d.png",
                                    std::clamp(good.award.quality_, 1, 6)));
    SnatchParts::showPrize(ui_, good);
    ui_.text("goal", getLanText("SnatchInfoCellNodeTip3", good.pledge_goal));
    ui_.text("taken", getLanText("SnatchInfoCellNodeTip4", good.now_pledged));
    // Either sign ends the cycle, and the player's own win takes the caption first.
    const bool over = good.my_hit || !good.end_time.empty();
    const char* caption = good.my_hit ? "SnatchInfoCellNodeTip8"
                          : over      ? "SnatchInfoCellNodeTip7"
                                      : "SnatchInfoCellNodeTip6";
    ui_.button("btnJoin", {anniu(over ? 6 : 5), getLanText(caption), 30, Click::sure, 0.8f}, [this] { join(); });
}

void SnatchInfoCellNode::join() {
    if (good_.my_hit || !good_.end_time.empty()) return;
    open<SnatchBuyLayer>(*this, good_);
}

void SnatchInfoCellNode::cbRequest(Request, const Json&) {
    open<SnatchAwardInfoLayer>(*this);
}
