/*
 * Lays a grid over a table: a table row holds up to `lanes_` rooms side by side, and a room holds
 * one cell. The constructor fits the lanes to the view and hands the table its row count and its
 * fill function, so that `fillRow` makes, places and fills cells as rows are asked for. An item is
 * found by division: item = row * lanes_ + lane.
 */
#include "engine/widgets/GridView.h"

#include <algorithm>

namespace {

int lanesIn(Size view, GridShape shape) {
    // Lanes divide the side across the scrolling: a view 320 wide with cells 100 wide has 3 when
    // it scrolls vertically.
    const bool sideways = shape.way == Direction::horizontal;
    const float cell = sideways ? shape.height : shape.width;
    return cell < 1 ? 1 : std::max(1, int((sideways ? view.height : view.width) / cell));
}

}  // namespace

GridView::GridView(Size view, GridShape shape)
    : TableView(view, shape.way == Direction::horizontal ? shape.width : shape.height, shape.way),
      lanes_(lanesIn(view, shape)) {
    // Rounded up for a last row that isn't full: 7 items in 3 lanes need 3 rows.
    rowCount = [this] { return size_t((items() + lanes_ - 1) / lanes_); };
    onFill = [this](TableCell& holder, int row) { fillRow(holder, row); };
}

Node* GridView::cellAt(int item) const {
    const TableCell* holder = item >= 0 && item < items() ? cellOf(item / lanes_) : nullptr;
    const Node* room = holder ? holder->childByTag(item % lanes_) : nullptr;
    return room && room->visible && !room->drawOrder().empty() ? room->drawOrder().front().get() : nullptr;
}

// Each cell has a room of its own, so that its place, tag and visibility stay its owner's business.
void GridView::fillRow(TableCell& holder, int row) {
    for (int lane = 0; lane < lanes_; ++lane) {
        const int item = row * lanes_ + lane;
        Node* room = holder.childByTag(lane);
        // A holder that comes back for the last row may have more rooms than items left; the spare
        // ones are hidden, not removed.
        if (room) room->visible = item < items();
        if (item >= items()) continue;
        if (!room) {
            Owned<Node> cell = makeCell();
            // Brings the middle of the cell's box onto the origin of its room.
            cell->pos -= cell->box().origin + cell->box().size.center();
            room = &holder.add<Node>();
            room->tag = lane;
            room->passesOpacity = true;
            room->add(std::move(cell));
        }
        const float share = (float(lane) + 0.5f) / float(lanes_);
        const Size whole = holder.size;
        room->pos = direction == Direction::horizontal ? Point{whole.width / 2, whole.height * (1 - share)}
                                                       : Point{whole.width * share, whole.height / 2};
        if (!room->drawOrder().empty()) onFillCell(*room->drawOrder().front(), item);
    }
}
