/*
 * Builds one button for each listed server whose position falls in the group, and leaves the tap
 * to AreaLook::pick, which calls back for an open one.
 */
#include "app/scenes/UI/Login/AreaNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/Login/AreaLook.h"

namespace {

constexpr Point buttonStep{404, -80};

}  // namespace

void AreaNode::init() {
    const Ui ui = Ui::load(*this, "CSB/Logon/AreaNode.csb");
    ui.text("bodyTitle", getLanText("AreaTip1", firstOf(group_), lastOf(group_)));
    int place = 0;
    for (const auto& [position, area] : the<UserData>().getUserInfo().newServerList_) {
        if (position < firstOf(group_) || position > lastOf(group_)) continue;
        auto& button = ui.get("areaBtns").add<UIButtonEx>("IMGUI/LogonRes/areaCell.png");
        button.name = "area" + area.id;
        // Counted by servers shown, not by position, so a gap in the positions leaves no hole. The
        // fourth has place 3 and lies at {404, -80}.
        button.pos = {buttonStep.x * float(place % 2), buttonStep.y * float(place / 2)};
        button.onClick = [this, area = area] { AreaLook::pick(area, onChosen_); };
        AreaLook::fillRow(button, area);
        ++place;
    }
}
