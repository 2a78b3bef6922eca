/*
 * Shows the lottery and keeps it current from the shared SnatchData. Each update redraws both
 * balances, the results box and the goods grid. The two side windows open only once their request
 * has been answered, and a purchase triggers a full update as well.
 */
#include "app/scenes/UI/MainCity/Snatch/SnatchMianLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Snatch/MyAwardsLayer.h"
#include "app/scenes/UI/MainCity/Snatch/MySnatchInfoLayer.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchInfoCellNode.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchRecord.h"

CLayerBase* FromCity::lottery(Node& city) {
    return &open<SnatchMianLayer>(city);
}

void SnatchMianLayer::initUI() {
    loadDialog("CSB/MainCity/Snatch/SnatchMianLayer.csb", Outside::never);
    ui_.button("helpNode", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.8f},
               [] { CommonRules::showDlg("snatchRule"); });
    ui_.button("btnMine", {anniu(2), getLanText("SnatchMianLayerTip1")}, [this] { send(Req::Active_MyLotteryInfo); });
    ui_.button("btnWins", {anniu(5), getLanText("SnatchMianLayerTip2")}, [this] { send(Req::Active_MyHitLog); });
    ui_.keep<SnatchRecord>("record");
    list_ = &ui_.grid<SnatchInfoCellNode>(
        "list", {386, 260}, goods_, [](SnatchInfoCellNode& cell, const SnatchGood& good) { cell.updateUI(good); });
    // Also when he has bought from among his entries.
    afterMerge(*this, {Req::Active_BuyLottery}, [this] { updateUI(); });
}

void SnatchMianLayer::updateUI() {
    ui_.text("token", the<SnatchData>().getLotteryToken());
    ui_.text("coin", user().coin_);
    ui_.made<SnatchRecord>("record").updateUI();
    const size_t before = goods_.size();
    // The grid was given this vector in initUI, so the new goods must be in it before the grid is
    // redrawn.
    goods_ = the<SnatchData>().getLotteryInfoAward();
    // Compares the goods counted in pairs, rounded up: 3 and 4 both make 2, so a refresh will do;
    // 5 makes 3 and needs a reload.
    if ((goods_.size() + 1) / 2 == (before + 1) / 2)
        list_->refresh();
    else
        list_->reload();
}

void SnatchMianLayer::cbRequest(Request request, const Json&) {
    if (request == Req::Active_MyLotteryInfo) open<MySnatchInfoLayer>(*this);
    if (request == Req::Active_MyHitLog) open<MyAwardsLayer>(*this);
}
