#pragma once

#include "engine/widgets/TableView.h"

// The room of one cell of a grid, and the way that the grid scrolls. As many cells as fit stand side by side, spread
// evenly: a cell as wide as the grid makes it a plain list.
struct GridShape {
    float width = 0, height = 0;
    Direction way = Direction::vertical;
};

// A list of items, counted from 0, in rows of cells. Only the cells in view exist, and they come back for other items:
// a fill sets all that any fill sets. Each cell lies in the middle of its room; one without a size, around its origin.
class GridView : public TableView {
public:
    GridView(Size view, GridShape);

    std::function<size_t()> itemCount;
    std::function<Owned<Node>()> makeCell;
    Callback<Node&, int> onFillCell;

    void refresh() { reload(Keep::offset); }  // after the items have changed; `reload` goes back to the start
    int lanes() const { return lanes_; }      // the cells of one row
    Node* cellAt(int item) const;             // nothing when it is out of view
    void scrollToItem(int item, double seconds = 0) { scrollToRow(item / lanes_, seconds); }

private:
    int items() const { return itemCount ? int(itemCount()) : 0; }
    void fillRow(TableCell&, int row);

    int lanes_;
};
