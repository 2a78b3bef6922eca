#include "app/scenes/UI/MainCity/Award/AwardList.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/scenes/UI/MainCity/Award/AwardKinds.h"
#include "engine/base/Files.h"

namespace {

constexpr float selectedRowHeight = 105, otherRowHeight = 95;

const std::vector<ActivityEntry>& entries() {
    return the<ActivityAwardData>().getAllActivityInfo();
}

}  // namespace

AwardList::AwardList() : TableView({250, 540}) {
    lengthOfRow = [this](int row) { return row == myTag_ ? selectedRowHeight : otherRowHeight; };
    onFill = [this](TableCell& cell, int row) { fillRow(cell, row); };
    onRowTapped = [this](int row) { rowTapped(row); };
}

void AwardList::updateUI(std::optional<int> select) {
    myTag_ = select.value_or(myTag_);
    rowCount = [] { return entries().size(); };
    reload(Keep::offset);
    if (myTag_ >= rows()) return;
    const float rowTop = otherRowHeight * float(myTag_);
    if (select) scrollTo({0, std::clamp(offset().y, rowTop + selectedRowHeight - size.height, rowTop)});
    onSelect(entries()[myTag_]);
}

void AwardList::rowTapped(int row) {
    if (std::exchange(resting_, true)) return;
    after(0.2, [this] { resting_ = false; });
    MusicDirector::playUISure();
    updateUI(row);
}

void AwardList::fillRow(TableCell& cell, int row) {
    const ActivityAwardData& store = the<ActivityAwardData>();
    const ActivityEntry& entry = entries()[row];
    const bool selected = row == myTag_;
    auto& node = cell.reuse<UiNode>("CSB/MainCity/Award/AwardListRow.csb");
    node.name = entry.myId;
    node.pos = cell.size.center();

    const Ui& ui = node.ui();
    ui.picture("ground",
               selected ? "IMGUI/MainCityRes/ActivityRes/avBtnOn.png" : "IMGUI/MainCityRes/ActivityRes/avBtnOff.png");
    ui.picture("icon", AwardKind::of(entry.myId).icon);
    ui.get("icon").setScale(selected ? 0.6f : 0.5f);
    ui.text("caption", entry.myName);
    ui.get("caption").setScale(selected ? 1 : 0.85f);
    const std::string tag = store.getAllActivityStateByTag(entry.myId);
    ui.picture("tag", tag != "normal" && isPlainName(tag) ? "IMGUI/MainCityRes/ActivityRes/" + tag + ".png" : "");
    const bool chestWaits = entry.myId == "month_award" && store.getRedTip("full_sign_award");
    UIRedTipEx::extend(node, {104, 30}, store.isRed(entry.myId) || chestWaits);
}
