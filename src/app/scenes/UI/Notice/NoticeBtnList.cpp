#include "app/scenes/UI/Notice/NoticeBtnList.h"

#include "app/Common/Labels/RichLabel.h"
#include "app/Common/Toolkit.h"
#include "config.h"
#include "engine/base/Files.h"

NoticeBtnList::NoticeBtnList(std::vector<Notice> notices) : TableView({250, 540}), notices_(std::move(notices)) {
    rowCount = [this] { return notices_.size(); };
    lengthOfRow = [this](int row) { return row == selected_ ? 105.f : 95.f; };
    onFill = [this](TableCell& cell, int row) { fillRow(cell, row); };
    onRowTapped = [this](int row) {
        MusicDirector::playUISure();
        updateUI(row);
    };
}

void NoticeBtnList::updateUI(int index) {
    if (std::exchange(selected_, index) == index) return;
    reload(Keep::offset);
    if (index < rows()) onSelect(notices_[index].content, index);
}

void NoticeBtnList::fillRow(TableCell& cell, int row) {
    const Notice& notice = notices_[row];
    const bool selected = row == selected_;
    auto& node = cell.reuse<UiNode>("CSB/Notice/NoticeCell.csb");
    node.pos = cell.size.center();
    const Ui& ui = node.ui();
    ui.picture("ground",
               selected ? "IMGUI/MainCityRes/ActivityRes/avBtnOn.png" : "IMGUI/MainCityRes/ActivityRes/avBtnOff.png");
    const bool marked = notice.style != "normal" && isPlainName(notice.style);
    ui.picture("style", marked ? "IMGUI/MainCityRes/ActivityRes/" + notice.style + ".png" : "");

    auto& title = ui.keep<RichLabel>("caption", RichLabel::Params{.style = {.font = FONTFAMILYNAME, .size = 30}});
    title.setString(notice.title);
    constexpr float room = 190;
    title.setScale(std::min(selected ? 1 : 0.85f, room / std::max(title.size.width, 1.f)));
    title.anchor = {0.5, 0.5};
    title.pos = {selected ? 6.f : 0.f, 0};
}
