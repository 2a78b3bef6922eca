/*
 * Lets the player pick a server, from the recent row, a group's list or the list of characters.
 * These ways meet in choose, which stores the id and closes the layer; tellOpener then hands the
 * stored choice over. Closing without a choice leaves choice_ empty, and the opener hears that
 * there is none.
 */
#include "app/scenes/UI/Login/AreaChooseLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/Login/AreaLook.h"
#include "app/scenes/UI/Login/AreaNode.h"
#include "app/scenes/UI/Login/MyCharacterNode.h"

namespace {

// Counts up to the highest position in the list, rounded up to whole groups: 20 gives (20 - 1) /
// 10 + 1 = 2 and 21 gives 3. An empty list gives 0, and so no tabs.
int groupCount() {
    const auto& byPosition = the<UserData>().getUserInfo().newServerList_;
    const int last = byPosition.empty() ? 0 : byPosition.rbegin()->first;
    return last < 1 ? 0 : (last - 1) / AreaNode::groupSize + 1;
}

const AreaInfo* recentArea() {
    const UserModule& user = the<UserData>().getUserInfo();
    return user.getAreaInfo(user.recent_login_);
}

}  // namespace

void AreaChooseLayer::initUI() {
    loadCsbFile("CSB/Logon/AreaChooseLayer.csb");
    addCloseButton(ui_.get("closeNode"));
    initRecentRow();
    initTabs();
    ui_.get("body").add<MyCharacterNode>([this](const std::string& areaId) { choose(areaId); });
}

// It leads to its server whatever that one's state.
void AreaChooseLayer::initRecentRow() {
    if (const AreaInfo* area = recentArea()) AreaLook::fillRow(ui_.get("recentRow"), *area);
    ui_.show("noRecent", !recentArea());
    ui_.onTap("recentRow", [this] { choose(recentArea() ? std::optional(recentArea()->id) : std::nullopt); }).touch =
        TouchMode::swallows;
}

void AreaChooseLayer::initTabs() {
    for (int group = 1; group <= groupCount(); ++group) groups_.push_back(group);
    tabs_ = &ui_.grid("tabList", {240, 64}, "CSB/Logon/AreaTab.csb", groups_, [this](const Ui& tab, int group) {
        tab.root().name = "group" + std::to_string(group);
        tab.show("chosen", group == group_);
        tab.text("range", getLanText("AreaChooseTip3", AreaNode::firstOf(group), AreaNode::lastOf(group)));
    });
    // Rows count from 0 and groups from 1.
    tabs_->onRowTapped = [this](int row) { selectTab(row + 1); };
}

void AreaChooseLayer::selectTab(int group) {
    if (tabs_->touchLock.held()) return;
    MusicDirector::playUISure();
    // The empty callback owns the lock until its 0.2 seconds are over, so quick taps on the tabs
    // are dropped meanwhile.
    after(0.2, [hold = tabs_->touchLock.hold()] {});
    // group_ takes the new value before the refresh, which marks the chosen tab by it. A tap on
    // the group already shown ends without rebuilding its body.
    const bool isShown = std::exchange(group_, group) == group;
    tabs_->refresh();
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
