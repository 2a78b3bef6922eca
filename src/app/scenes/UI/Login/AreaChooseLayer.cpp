#include "app/scenes/UI/Login/AreaChooseLayer.h"

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/scenes/UI/Login/AreaLook.h"
#include "app/scenes/UI/Login/AreaNode.h"
#include "app/scenes/UI/Login/MyCharacterNode.h"
#include "engine/base/Services.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TableView.h"

namespace {

constexpr float tabHeight = 64;

size_t groupCount() {
    const auto& byPosition = the<UserData>().getUserInfo().newServerList_;
    const int last = byPosition.empty() ? 0 : byPosition.rbegin()->first;
    return last < 1 ? 0 : size_t(last - 1) / AreaNode::groupSize + 1;
}

const AreaInfo* recentArea() {
    const UserModule& user = the<UserData>().getUserInfo();
    return user.getAreaInfo(user.recent_login_);
}

}  // namespace

void AreaChooseLayer::initUI() {
    ui_ = loadCsbFile("CSB/Logon/AreaChooseLayer.csb");
    addCloseButton(ui_.get("closeNode"));
    initRecentRow();
    initTabs();
    ui_.get("body").add<MyCharacterNode>([this](const std::string& areaId) { choose(areaId); });
}

// It leads to its server whatever that one's state.
void AreaChooseLayer::initRecentRow() {
    Node& row = ui_.get("recentRow");
    if (const AreaInfo* area = recentArea()) AreaLook::fillRow(row, *area);
    ui_.get("noRecent").visible = !recentArea();
    auto& button = row.add<Button>("IMGUI/Common/opp0.png");
    button.stretchTo(row.size);
    button.anchor = {};
    button.onClick = [this] {
        MusicDirector::playUISure();
        choose(recentArea() ? std::optional(recentArea()->id) : std::nullopt);
    };
}

void AreaChooseLayer::initTabs() {
    Node& holder = ui_.get("tabList");
    tabs_ = &holder.add<TableView>(holder.size, tabHeight);
    tabs_->rowCount = groupCount;
    tabs_->onFill = [this](TableCell& cell, int row) { fillTab(cell, row + 1); };
    tabs_->onRowTapped = [this](int row) { selectTab(row + 1); };
    tabs_->reload();
}

void AreaChooseLayer::fillTab(TableCell& cell, int group) const {
    if (cell.drawOrder().empty()) Layout::load(cell, "CSB/Logon/AreaTab.csb");
    const Layout tab(cell);
    cell.name = "group" + std::to_string(group);
    tab.get("chosen").visible = group == group_;
    tab.get<Label>("range").setText(
        Language::getLanText("AreaChooseTip3", AreaNode::firstOf(group), AreaNode::lastOf(group)));
}

void AreaChooseLayer::selectTab(int group) {
    if (tabs_->touchLock.held()) return;
    MusicDirector::playUISure();
    after(0.2, [hold = tabs_->touchLock.hold()] {});
    const bool isShown = std::exchange(group_, group) == group;
    tabs_->reload(TableView::Keep::offset);
    if (isShown) return;
    Node& body = ui_.get("body");
    body.removeChildren();
    body.add<AreaNode>(group, [this](const std::string& areaId) { choose(areaId); });
}

void AreaChooseLayer::choose(std::optional<std::string> areaId) {
    choice_ = std::move(areaId);
    deleteMe();
}

void AreaChooseLayer::tellOpener() {
    onChoice_(choice_);
    CLayerBase::tellOpener();
}

bool AreaChooseLayer::touchBegan(const Touch& finger) {
    if (ui_.get("recentPanel").hits(finger.point) || !ui_.root().hits(finger.point)) deleteMe();
    return true;
}
