#pragma once

#include "engine/base/Callback.h"
#include "engine/widgets/TableView.h"

class Ui;

// The entries at a screen's left side, of which one is selected: the pages of a hub, the kinds of a ranking.
//     tabs_ = &ui_.get("entries").add<TabList>();
//     tabs_->onSelect = [this](int index) { showPage(pages_[index]); };
//     tabs_->setTabs({{.text = "Gifts", .icon = "IMGUI/...png", .red = true}, {.text = "Eggs"}});
//     tabs_->select(0);
class TabList : public TableView {
public:
    struct Tab {
        std::string text;
        std::string icon{};  // a picture, or none
        std::string tag{};   // a word such as "new", whose picture lies on the corner; none or "normal": no picture
        bool red = false;
        std::string name{};  // of the row's node, for guides and tests
    };

    explicit TabList(Size view = {250, 540});

    Callback<int> onSelect;  // each time that a tab is selected, also when it already was
    Callback<int> onTap;     // if set, a tapped tab isn't selected by itself

    // The selected place stays selected, and the list where it is; `onSelect` isn't called.
    void setTabs(std::vector<Tab>);
    void select(int index);                     // counted from 0; brings it into view
    int selected() const { return selected_; }  // -1 at first
    std::string nameOf(int index) const;        // of the tab that shows there; empty for none

protected:
    virtual void fillRow(const Ui& row, const Tab&, bool selected);

private:
    void rowTapped(int row);

    std::vector<Tab> tabs_;
    int selected_ = -1;
    bool resting_ = false;  // just after a tap, until the new page has been drawn
};
