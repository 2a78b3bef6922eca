#include "app/scenes/UI/Login/AreaNode.h"

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/scenes/UI/Login/AreaLook.h"
#include "engine/base/Services.h"
#include "engine/widgets/Layout.h"

namespace {

constexpr Point buttonStep{404, -80};

}  // namespace

void AreaNode::init() {
    const Layout ui = Layout::load(*this, "CSB/Logon/AreaNode.csb");
    ui.get<Label>("bodyTitle").setText(Language::getLanText("AreaTip1", firstOf(group_), lastOf(group_)));
    int place = 0;
    for (const auto& [position, area] : the<UserData>().getUserInfo().newServerList_) {
        if (position < firstOf(group_) || position > lastOf(group_)) continue;
        auto& button = ui.get("areaBtns").add<UIButtonEx>("IMGUI/LogonRes/areaCell.png");
        button.name = "area" + area.id;
        button.pos = {buttonStep.x * float(place % 2), buttonStep.y * float(place / 2)};
        button.onClick = [this, area = area] { AreaLook::pick(area, onChosen_); };
        AreaLook::fillRow(button, area);
        ++place;
    }
}
