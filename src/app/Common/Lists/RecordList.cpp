/*
 * Measures and draws each line with the same `paragraph`, so a row's height fits its text.
 * `setLines` must finish the heights before it reloads, because `lengthOfRow` reads them by row.
 */
#include "app/Common/Lists/RecordList.h"

namespace {

constexpr float margin = 5;

}  // namespace

RecordList::RecordList(Size view, TextStyle style) : TableView(view), style_(std::move(style)) {
    rowCount = [this] { return lines_.size(); };
    lengthOfRow = [this](int row) { return heights_[row]; };
    onFill = [this](TableCell& cell, int row) {
        cell.removeChildren();
        Label& text = cell.add(paragraph(lines_[row]));
        text.anchor = {0, 1};
        text.pos = {margin, cell.size.height};
    };
}

void RecordList::setLines(std::vector<std::string> lines) {
    // The same lines again leave the list where the player has scrolled it.
    if (lines == lines_) return;
    lines_ = std::move(lines);
    heights_.clear();
    for (const std::string& line : lines_) heights_.push_back(paragraph(line)->size.height + margin);
    reload();
    if (!lines_.empty()) scrollToRow(int(lines_.size()) - 1);
}

Owned<Label> RecordList::paragraph(std::string_view line) const {
    Owned<Label> label = make<Label>(line, style_);
    label->setAlign(Align::left);
    // The width is the list's less a margin on both sides; the label's height then follows from
    // the wrapped text.
    label->setBox({size.width - 2 * margin, 0});
    return label;
}
