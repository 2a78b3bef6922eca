/*
 * Shows a column of tabs of which the selected one is taller and drawn larger. A tap goes to the
 * owner's `onTap` if there is one, and otherwise straight to `select`, which reloads the rows,
 * scrolls and reports the choice.
 */
#include "app/Common/Lists/TabList.h"

#include "app/Common/Toolkit.h"
#include "engine/base/Files.h"

namespace {

constexpr float selectedRowHeight = 105, otherRowHeight = 95;

}  // namespace

TabList::TabList(Size view) : TableView(view) {
    rowCount = [this] { return tabs_.size(); };
    lengthOfRow = [this](int row) { return row == selected_ ? selectedRowHeight : otherRowHeight; };
    onFill = [this](TableCell& cell, int row) {
        auto& node = cell.reuse<UiNode>("CSB/Common/TabListRow.csb");
        node.name = tabs_[row].name;
        node.pos = cell.size.center();
        fillRow(node.ui(), tabs_[row], row == selected_);
        UIRedTipEx::extend(node, {104, 30}, tabs_[row].red);
    };
    onRowTapped = [this](int row) { rowTapped(row); };
}

void TabList::setTabs(std::vector<Tab> tabs) {
    tabs_ = std::move(tabs);
    reload(Keep::offset);
}

// An index outside the rows leaves no tab marked and reports nothing.
void TabList::select(int index) {
    selected_ = index;
    reload(Keep::offset);
    if (index < 0 || index >= rows()) return;
    // The rows above the selected one all have the lower height. In a view 300 high, tab 4 begins
    // at 380, and the offset is held between 380 + 105 - 300 = 185 and 380, which shows it whole
    // with the least movement.
    const float rowTop = otherRowHeight * float(index);
    scrollTo({0, std::clamp(offset().y, rowTop + selectedRowHeight - size.height, rowTop)});
    onSelect(index);
}

std::string TabList::nameOf(int index) const {
    return index >= 0 && index < std::ssize(tabs_) ? tabs_[size_t(index)].name : "";
}

void TabList::rowTapped(int row) {
    // Further taps within 0.2 s are dropped, on whichever row they fall.
    if (std::exchange(resting_, true)) return;
    after(0.2, [this] { resting_ = false; });
    MusicDirector::playUISure();
    onTap ? onTap(row) : select(row);
}

void TabList::fillRow(const Ui& row, const Tab& tab, bool selected) {
    row.picture("ground",
                selected ? "IMGUI/MainCityRes/ActivityRes/avBtnOn.png" : "IMGUI/MainCityRes/ActivityRes/avBtnOff.png");
    row.picture("icon", tab.icon);
    row.get("icon").setScale(selected ? 0.6f : 0.5f);
    // With an icon the text goes beside it, without one into "caption". Both are written, as a
    // reused row still holds its former texts.
    for (const bool besideIcon : {false, true}) {
        const char* caption = besideIcon ? "captionBesideIcon" : "caption";
        row.text(caption, besideIcon == tab.icon.empty() ? "" : tab.text);
        row.get(caption).setScale(selected ? 1 : 0.85f);
    }
    // The tag becomes part of a file name, so only a plain name is used; otherwise the picture is
    // emptied.
    const bool tagged = tab.tag != "normal" && isPlainName(tab.tag);
    row.picture("tag", tagged ? "IMGUI/MainCityRes/ActivityRes/" + tab.tag + ".png" : "");
}
