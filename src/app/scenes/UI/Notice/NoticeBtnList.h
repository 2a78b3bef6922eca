#pragma once

#include "app/Common/Lists/TabList.h"
#include "app/Data/Social/NoticeData.h"

// The titles on the notice board, in markup.
class NoticeBtnList final : public TabList {
public:
    void setNotices(const std::vector<Notice>&);

private:
    void fillRow(const Ui& row, const Tab&, bool selected) override;
};
