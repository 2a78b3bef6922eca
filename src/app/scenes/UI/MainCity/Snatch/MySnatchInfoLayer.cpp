/*
 * Shows the player's lottery entries in a grid that reads entries_ through callbacks, so updateUI
 * only has to replace the vector and refresh. It does so again after each purchase of shares.
 */
#include "app/scenes/UI/MainCity/Snatch/MySnatchInfoLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchInfoCellNode.h"

void MySnatchInfoLayer::initUI() {
    loadDialog("CSB/MainCity/Snatch/MySnatchInfoLayer.csb", Outside::never);
    list_ = &ui_.get("list").add<GridView>(ui_.get("list").size, GridShape{672, 260});
    list_->itemCount = [this] { return entries_.size(); };
    list_->makeCell = [] { return make<SnatchInfoCellNode>(SnatchInfoCellNode::Form::wide); };
    list_->onFillCell = [this](Node& node, int index) {
        // The cast holds because makeCell creates nothing but SnatchInfoCellNode.
        static_cast<SnatchInfoCellNode&>(node).updateUI(entries_[size_t(index)]);
    };
    afterMerge(*this, {Req::Active_BuyLottery}, [this] { updateUI(); });
}

void MySnatchInfoLayer::updateUI() {
    entries_ = the<SnatchData>().getMyLotteryInfo();
    ComFunc::shwNoTip(ui_.get("empty"), {}, entries_.size());
    list_->refresh();
}
