#pragma once

#include "app/Common/Screens/Ui.h"

// A list of groups, each a header row whose tap folds its entries out or in. At most one group is open. Both kinds of
// row are layouts; that of a header has a sprite "arrow", which the list turns.
class GroupList final : public TableView {
public:
    static constexpr float headerHeight = 88, entryHeight = 120;

    GroupList(Size view, std::string_view headerLayout, std::string_view entryLayout);

    Callback<const Ui&, int> onFillHeader;
    Callback<const Ui&, int, int> onFillEntry;  // the group, and the entry within it
    bool clicks = false;                        // a header's tap sounds

    // How many entries each group has. What is open stays open, and the list where it is.
    void setGroups(std::vector<int> entries);
    // Opens or closes the group. Its header keeps its place on the screen as far as the list's ends allow.
    void reorderData(int group);
    std::optional<int> openGroup() const { return open_; }

private:
    struct Place {
        int group;
        std::optional<int> entry;  // none: its header
    };

    int openEntries() const { return open_ ? entries_[*open_] : 0; }
    Place placeOf(int row) const;
    void fillRow(TableCell&, int row);

    std::string headerLayout_, entryLayout_;
    std::vector<int> entries_;
    std::optional<int> open_;
};
