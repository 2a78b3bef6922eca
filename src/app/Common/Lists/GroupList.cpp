/*
 * Lays groups and the entries of the open one out as a single run of table rows. `placeOf`
 * translates a row into a group and perhaps an entry, and the row heights, the fills and the taps
 * all go through it. A header's tap ends in `reorderData`, which changes `open_` and reloads.
 */
#include "app/Common/Lists/GroupList.h"

#include "app/Common/Sound/MusicDirector.h"
#include "engine/scene/Input.h"

namespace {

// A reused cell keeps one of each, and shows the one that its row is.
struct HeaderRow final : UiNode {
    using UiNode::UiNode;
};
struct EntryRow final : UiNode {
    using UiNode::UiNode;
};

// A cell may come back from a row of the other kind, so everything in it but the wanted layout is
// hidden.
template <class Row>
const Ui& showRow(TableCell& cell, std::string_view layout) {
    Row& row = cell.reuse<Row>(layout);
    for (const auto& child : cell.drawOrder()) child->visible = child.get() == &row;
    row.pos = cell.size.center();
    return row.ui();
}

}  // namespace

GroupList::GroupList(Size view, std::string_view headerLayout, std::string_view entryLayout)
    : TableView(view), headerLayout_(headerLayout), entryLayout_(entryLayout) {
    rowCount = [this] { return entries_.size() + openEntries(); };
    lengthOfRow = [this](int row) { return placeOf(row).entry ? entryHeight : headerHeight; };
    onFill = [this](TableCell& cell, int row) { fillRow(cell, row); };
    onRowTapped = [this](int row) {
        const Place place = placeOf(row);
        if (place.entry || the<Input>().repeatsDeed()) return;  // a double tap would fold it again
        the<Input>().noteDeed();
        if (clicks) MusicDirector::playUISure();
        reorderData(place.group);
    };
}

void GroupList::setGroups(std::vector<int> entries) {
    entries_ = std::move(entries);
    // `openEntries` indexes `entries_` with `open_`, so a group that is gone must be closed before
    // the reload counts rows.
    if (open_ >= int(entries_.size())) open_.reset();
    reload(Keep::offset);
}

void GroupList::reorderData(int group) {
    if (group >= int(entries_.size())) return;
    // Only entries above the tapped header shift it. If group 0 is open with 3 entries and group 2
    // is tapped, 3 * 120 = 360 points vanish above, and the offset shrinks by as much.
    const float foldedAbove = open_ && *open_ < group ? float(openEntries()) * entryHeight : 0;
    const Point kept{0, offset().y - foldedAbove};
    open_ = open_ == group ? std::nullopt : std::optional(group);
    reload(Keep::offset);
    scrollTo(kept);
}

// With group 1 open and 3 entries in it, rows 0 and 1 are headers, rows 2 to 4 are its entries 0
// to 2, and row 5 is the header of group 2.
GroupList::Place GroupList::placeOf(int row) const {
    if (!open_ || row <= *open_) return {row};
    if (row > *open_ + openEntries()) return {row - openEntries()};
    return {*open_, row - *open_ - 1};
}

void GroupList::fillRow(TableCell& cell, int row) {
    const auto [group, entry] = placeOf(row);
    if (entry) return onFillEntry(showRow<EntryRow>(cell, entryLayout_), group, *entry);
    const Ui& header = showRow<HeaderRow>(cell, headerLayout_);
    header.picture(
        "arrow", open_ == group ? "IMGUI/MainCityRes/TitleRes/closeImg.png" : "IMGUI/MainCityRes/TitleRes/openImg.png");
    onFillHeader(header, group);
}
