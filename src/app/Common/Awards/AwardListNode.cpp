/*
 * Shows awards as icons in a horizontal table. New data goes through `reload`, which fits a
 * centred row to its icons before the table fills its cells again. In an exchange, paid items, the
 * arrow and received items share one run of row numbers, and `arrowRow` tells them apart.
 */
#include "app/Common/Awards/AwardListNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Rules/Awards.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/TableView.h"

namespace {
constexpr float viewHeight = 150, arrowWidth = 76;
}  // namespace

void AwardListNode::init() {
    passesOpacity = true;
    view_ = &add<TableView>(Size{params_.width, viewHeight}, cellSide(), Direction::horizontal);
    view_->pos.y = -20;
    // Without a payment `arrowRow` is -1 and adds nothing. With 2 paid and 3 received there are 6
    // rows: 0 and 1 paid, 2 the arrow, 3 to 5 received.
    view_->rowCount = [this] { return awards_.size() + size_t(arrowRow() + 1); };
    if (paid_) view_->lengthOfRow = [this](int row) { return row == arrowRow() ? arrowWidth : cellSide(); };
    view_->onFill = [this](TableCell& cell, int row) { fill(cell, row); };
    reload();
}

void AwardListNode::upDateList(std::vector<StuffInfo> awards) {
    awards_ = std::move(awards);
    reload();
}

void AwardListNode::reload() {
    if (params_.centred) {
        view_->size.width = std::min(params_.width, cellSide() * float(awards_.size()));
        view_->pos.x = (params_.width - view_->size.width) / 2;
        // Three icons of 120 in a width of 420 start at 30 and don't bounce; four fill the width,
        // start at 0 and do.
        view_->bounces = view_->pos.x == 0;
    }
    view_->reload();
}

void AwardListNode::setTouch(bool scrolls) {
    standStill_ = scrolls ? nullptr : view_->touchLock.hold();
}

void AwardListNode::addParts(TableCell& cell) {
    auto& icon = cell.add<ComStuffHead>();
    icon.pos = Size{cellSide(), cellSide()}.center();
    if (params_.isShow) icon.showNum({}, {0, paid_ ? -6 : 0}).setNumScale(1.3f);
    if (params_.isShow || params_.force) icon.addLongCall();
    if (paid_) cell.add<Sprite>("IMGUI/MainCityRes/ActivityRes/newActiveRes/point.png").pos = {arrowWidth / 2, 65};
}

void AwardListNode::fill(TableCell& cell, int row) {
    // Cells are used again for other rows, so in an exchange each one gets both an icon and an
    // arrow, and filling only switches between them.
    if (cell.drawOrder().empty()) addParts(cell);
    const int arrow = arrowRow();
    auto& icon = cell.reuse<ComStuffHead>();
    icon.visible = row != arrow;
    if (paid_) cell.reuse<Sprite>().visible = row == arrow;
    if (row == arrow) return;
    icon.updateUI(row < arrow ? (*paid_)[row] : awards_[row - arrow - 1]);
    if (!paid_) icon.showCardAnime();
}

ExchargeAwardListNode::ExchargeAwardListNode(std::vector<StuffInfo> received, const Json& costMap, float width,
                                             bool isShow)
    : AwardListNode(std::move(received), {.width = width, .isShow = isShow, .spaced = true}) {
    // `init` reads this to choose the row lengths, so it has to be set before then.
    paid_ = ComFunc::TidyAwardData(costMap);
}
