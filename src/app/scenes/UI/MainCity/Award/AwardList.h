#pragma once

#include "app/Data/Activities/ActivityEntry.h"
#include "engine/widgets/TableView.h"

// The award hub's list of entries, as its store holds them. `onSelect` is given the selected one at each refresh.
class AwardList final : public TableView {
public:
    AwardList();

    Callback<const ActivityEntry&> onSelect;

    void updateUI(std::optional<int> select = {});

private:
    void fillRow(TableCell&, int row);
    void rowTapped(int row);

    int myTag_ = 0;
    bool resting_ = false;  // just after a tap, until the new page has been drawn
};
