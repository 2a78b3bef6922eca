/*
 * Fills the common stuff dialog with one box, and lets the optional price decide the labels, the
 * button's text and the answer with which it closes.
 */
#include "app/scenes/UI/MainCity/Worship/WorshopTipNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"

void WorshopTipNode::initUI() {
    loadDialog("CSB/Common/StuffInfoNode.csb", Outside::tap);
    const StuffInfo box = ComFunc::getStuffInfoById(boxId_);
    ui_.text("eTitle", box.name_, StageColor[box.quality_]);
    ui_.text("eContentText", box.isCard() ? box.card_desc2_ + "\n" + box.desc_ : box.desc_);
    ui_.text("eNum", box.myNum_);
    ui_.put<ComStuffHead>("Node_3", box);

    // Without a price both stay hidden. A price of 0 counts as a price: it shows as free, and the
    // button still answers `Changed::yes`.
    ui_.show("free", price_ && *price_ <= 0);
    ui_.show("price", price_ && *price_ > 0);
    if (price_) ui_.amount("price", "coin", *price_);
    ui_.button("btnNode", {anniu(2), getLanText(price_ ? "buyText" : "T_sure")},
               [this] { deleteMe(price_ ? Changed::yes : Changed::no); });
}
