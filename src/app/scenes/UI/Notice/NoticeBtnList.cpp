/*
 * Turns notices into tabs and draws their titles as rich text, while TabList does the rest of each
 * row.
 */
#include "app/scenes/UI/Notice/NoticeBtnList.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Labels/RichLabel.h"
#include "app/Common/Toolkit.h"
#include "config.h"

void NoticeBtnList::setNotices(const std::vector<Notice>& notices) {
    std::vector<Tab> tabs;
    for (const Notice& notice : notices) tabs.push_back({.text = notice.title, .tag = notice.style});
    setTabs(std::move(tabs));
}

void NoticeBtnList::fillRow(const Ui& row, const Tab& tab, bool selected) {
    Tab rest = tab;
    // The base gets a copy of the tab without its text; otherwise it would write the raw markup
    // beneath the label.
    const std::string title = std::exchange(rest.text, {});
    TabList::fillRow(row, rest, selected);

    Node& caption = row.get("caption");
    auto& label = row.keep<RichLabel>("caption", RichLabel::Params{.style = {.font = FONTFAMILYNAME, .size = 30}});
    label.setString(title);
    // A long title is fitted into 190 points, so that it stays within its button.
    ComFunc::fitInto(label, 190);
    label.anchor = {0.5, 0.5};
    label.pos = caption.size.center();
}
