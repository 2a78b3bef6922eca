/*
 * Lists the owners of the caravans under the finger, one row each, and passes the tap on to the
 * chosen one. It holds the caravans weakly, because a redraw of the road may remove them while the
 * popup is open.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightCrowOperateNode.h"

#include "app/Common/Toolkit.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightACrowNode.h"

namespace {

constexpr float rowHeight = 60, border = 12;

}  // namespace

NightCrowOperateNode::NightCrowOperateNode(const std::vector<NightACrowNode*>& caravans)
    : CLayerBase{{.bDark = true}}, caravans_(caravans.begin(), caravans.end()) {}

void NightCrowOperateNode::initUI() {
    loadCsbFile("CSB/MainCity/Acheron/NightCrowOperateNode.csb");
    Node& panel = ui_.get("panel");
    const float height = rowHeight * float(caravans_.size());
    panel.size.height = height + 2 * border;
    for (size_t i = 0; i < caravans_.size(); ++i) {
        const Ui row = Ui::load(panel, "CSB/MainCity/Acheron/NightCrowRow.csb");
        row.root().name = formatText("row%d", i + 1);
        // Rows run from the top down. With three, the height is 180 and the panel 204, and the
        // rows lie at 162, 102 and 42.
        row.root().pos = {panel.size.width / 2, border + height - rowHeight * (float(i) + 0.5f)};
        row.text("name", caravans_[i] ? caravans_[i]->caravan().name : "");
        row.show("line", i > 0);
        row.onTap("ground", [this, i] { choose(i); });
    }
    closeOnTouchOutside(panel);
}

void NightCrowOperateNode::choose(size_t index) {
    // Copied first, as deleteMe() gives up the popup that owns the list. A caravan that is gone by
    // now is skipped.
    const Weak<NightACrowNode> chosen = caravans_[index];
    deleteMe();
    if (chosen) chosen->press();
}
