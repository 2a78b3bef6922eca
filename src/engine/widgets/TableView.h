#pragma once

#include <map>

#include "engine/widgets/ScrollView.h"

// The holder of one row of a table, as large as the row, with its origin at the row's lower left corner. It comes back
// for other rows with all that was put into it.
class TableCell final : public Node {
public:
    TableCell() { passesOpacity = true; }

    // Its child of that kind; made of `args` when it has none yet.
    template <class T, class... A>
    T& reuse(A&&... args) {
        for (const auto& child : drawOrder())
            if (T* found = dynamic_cast<T*>(child.get())) return *found;
        return add<T>(std::forward<A>(args)...);
    }
};

// A list of rows, counted from 0 at the top (or the left), of which only those in view exist.
//
//     auto& list = add<TableView>(Size{575, 353}, 40);
//     list.rowCount = [this] { return ranks_.size(); };
//     list.onFill = [this](TableCell& cell, int row) { cell.reuse<RankRow>().show(ranks_[row]); };
//     list.reload();
//
// Any callback may reload, scroll or remove the table. No callback gets a row beyond what `rowCount` says just then.
class TableView : public ScrollView {
public:
    enum class Keep : uint8_t { nothing, offset };

    // `rowLength` is a row's height, or its width in a horizontal table.
    explicit TableView(Size view = {}, float rowLength = 0, Direction = Direction::vertical);

    std::function<size_t()> rowCount;
    std::function<float(int row)> lengthOfRow;  // for rows that differ; asked of all rows at each reload
    Callback<TableCell&, int> onFill;
    Callback<int> onRowTapped;  // not when something on the row swallowed the touch

    // Counts and measures the rows anew and fills those in view.
    void reload(Keep = Keep::nothing);
    void refill(int row);  // when it is in view

    int rows() const { return int(starts_.size()) - 1; }  // as of the last reload
    TableCell* cellOf(int row) const;                     // nothing when it is out of view
    // Brings a row to the start of the view, or as near as the content allows.
    void scrollToRow(int row, double seconds = 0);

protected:
    void contentMoved() override;
    void tapped(Point inContent) override;

private:
    bool horizontal() const { return direction == Direction::horizontal; }
    int countNow() const { return rowCount ? int(rowCount()) : 0; }
    int rowAt(double distance) const;
    Rect boxOf(int row) const;
    void showRowsInView();
    TableCell& takeCell();
    void fill(TableCell&, int row);

    float rowLength_;
    std::vector<double> starts_{0};  // where each row begins, and where the last one ends
    std::map<int, Weak<TableCell>> shown_;
    std::vector<Owned<Node>> spare_;
    bool stale_ = false;  // the shown cells are from before the last reload
    bool arranging_ = false;
    bool arrangeAgain_ = false;
};
