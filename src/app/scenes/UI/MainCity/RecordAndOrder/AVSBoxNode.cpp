/*
 * Shows the first item of the board's special award and of its guild award, with icon, name and
 * count.
 */
#include "app/scenes/UI/MainCity/RecordAndOrder/AVSBoxNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"

void AVSBoxNode::initUI() {
    loadCsbFile("CSB/MainCity/RecordAndOrder/AVSBoxNode.csb");
    closeOnTouchOutside(ui_.get("eqCaseBg"));
    const auto show = [this](const char* icon, const char* text, const std::vector<StuffInfo>& award) {
        // An empty award has no front to read; its icon and text are then left as the layout has
        // them.
        if (award.empty()) return;
        ui_.keep<ComStuffHead>(icon).updateUI(award.front()).addLongCall();
        ui_.text(text, award.front().name_ + " x " + std::to_string(award.front().num_));
    };
    show("special", "tip6", board_.sepcial_award);
    show("guild", "tip5", board_.guild_award);
}
