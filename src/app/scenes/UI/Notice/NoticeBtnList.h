#pragma once

#include "app/Data/Social/NoticeData.h"
#include "engine/widgets/TableView.h"

// The titles on the notice board. `onSelect` hears of each change of the selected one.
class NoticeBtnList final : public TableView {
public:
    explicit NoticeBtnList(std::vector<Notice>);

    Callback<std::string /*content*/, int /*index*/> onSelect;

    void updateUI(int index);  // selects; counted from 0

private:
    void fillRow(TableCell&, int row);

    std::vector<Notice> notices_;
    int selected_ = -1;
};
