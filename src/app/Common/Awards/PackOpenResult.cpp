/*
 * Puts the awards into one centred row and wires both buttons. The row takes the list over, so
 * `awards_` is spent afterwards.
 */
#include "app/Common/Awards/PackOpenResult.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Toolkit.h"

void PackOpenResult::initUI() {
    loadCsbFile("CSB/MainCity/Pack/PackOpenResult.csb");
    ui_.get("awards").add<AwardListNode>(std::move(awards_), AwardListNode::Params{.width = 560, .centred = true});
    addCloseButton(ui_.get("closeBtnNode"));
    ui_.button("btnSure", {anniu(2), getLanText("T_sureEX")}, [this] { dismiss(); });
}
