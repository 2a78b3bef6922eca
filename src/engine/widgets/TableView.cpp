#include "engine/widgets/TableView.h"

#include <algorithm>

#include "engine/scene/Guard.h"

TableView::TableView(Size view, float rowLength, Direction way) : ScrollView(view, way), rowLength_(rowLength) {}

void TableView::reload(Keep keep) {
    std::vector<double> starts{0};
    for (int row = 0, count = countNow(); row < count; ++row)
        starts.push_back(starts.back() + std::max(0.f, lengthOfRow ? lengthOfRow(row) : rowLength_));
    starts_ = std::move(starts);
    stale_ = true;
    content().size = horizontal() ? Size{starts_.back(), size.height} : Size{size.width, starts_.back()};
    if (keep == Keep::nothing) return scrollTo({});
    setContentSize(content().size);
}

void TableView::refill(int row) {
    if (TableCell* cell = cellOf(row)) fill(*cell, row);
}

TableCell* TableView::cellOf(int row) const {
    const auto found = shown_.find(row);
    return found == shown_.end() ? nullptr : found->second.get();
}

void TableView::scrollToRow(int row, double seconds) {
    const double start = starts_[std::clamp(row, 0, rows())];
    scrollTo(horizontal() ? Point{start, 0} : Point{0, start}, seconds);
}

// -1 before the first row, `rows()` beyond the last.
int TableView::rowAt(double distance) const {
    return int(std::ranges::upper_bound(starts_, distance) - starts_.begin()) - 1;
}

Rect TableView::boxOf(int row) const {
    const double length = starts_[row + 1] - starts_[row];
    if (horizontal()) return {{starts_[row], 0}, {length, size.height}};
    return {{0, starts_.back() - starts_[row + 1]}, {size.width, length}};
}

// A fill that reloads or scrolls asks for another pass; one that does so every time must not hang the game.
void TableView::contentMoved() {
    constexpr int mostPasses = 4;
    arrangeAgain_ = true;
    if (std::exchange(arranging_, true)) return;
    for (int pass = 0; pass < mostPasses && std::exchange(arrangeAgain_, false); ++pass)
        guarded([this] { showRowsInView(); });
    arranging_ = false;
}

void TableView::showRowsInView() {
    const double from = horizontal() ? offset().x : offset().y;
    const double to = from + (horizontal() ? size.width : size.height);
    const int first = std::max(0, rowAt(from));
    const int end = std::min(rows(), int(std::ranges::lower_bound(starts_, to) - starts_.begin()));
    std::erase_if(shown_, [&](const auto& entry) {
        const auto& [row, cell] = entry;
        if (cell && row >= first && row < end) return false;
        if (cell) spare_.push_back(cell->detach());
        return true;
    });
    const bool stale = std::exchange(stale_, false);
    for (int row = first; row < std::min(end, rows()) && alive(); ++row) {
        TableCell* cell = cellOf(row);
        if (cell && !stale) continue;
        if (!cell) shown_[row] = cell = &takeCell();
        fill(*cell, row);
    }
}

TableCell& TableView::takeCell() {
    std::erase_if(spare_, [](const Owned<Node>& cell) { return !cell || !cell->alive(); });
    if (spare_.empty()) return content().add<TableCell>();
    Owned<Node> cell = std::move(spare_.back());
    spare_.pop_back();
    return static_cast<TableCell&>(content().add(std::move(cell)));
}

// The owner's data may have shrunk ahead of its reload.
void TableView::fill(TableCell& cell, int row) {
    cell.visible = row < std::min(rows(), countNow());
    if (!cell.visible) return;
    const Rect box = boxOf(row);
    cell.pos = box.origin;
    cell.size = box.size;
    cell.z = row;
    guarded([&] { onFill(cell, row); });
}

void TableView::tapped(Point inContent) {
    const int row = rowAt(horizontal() ? inContent.x : starts_.back() - inContent.y);
    if (row >= 0 && row < std::min(rows(), countNow())) onRowTapped(row);
}
