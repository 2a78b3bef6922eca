#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Activities/ActivityEntry.h"

class BtnListNode;
class TabList;

// The carnival of a player's first days: a tab for each day, up to four kinds of tasks in it, and their awards. A grand
// prize grows with all that he reaches. The city opens it once the carnival's state has come.
class HappySkyLayer final : public CLayerBase {
public:
    HappySkyLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }

    void addCategoryTabs();
    void showDays();
    void selectDay(int day);
    void showCategories();
    void showTask(const Ui& cell, const ClaimRow&);
    void claim(const ClaimRow&);
    void tick();

    TabList* days_ = nullptr;
    BtnListNode* categories_ = nullptr;
    GridView* list_ = nullptr;
    std::vector<ClaimRow> tasks_;  // of the selected category
    int day_ = 1, category_ = 1;
    std::string shown_;  // the category whose tasks `tasks_` holds
    Handle ticks_;
    bool over_ = false;
};

// How a task of the carnival is put into words, by its category.
namespace HappySkyTexts {

std::string titleOf(std::string_view category, const ClaimRow&);
std::string progressOf(std::string_view category, const ClaimRow&);

}  // namespace HappySkyTexts
