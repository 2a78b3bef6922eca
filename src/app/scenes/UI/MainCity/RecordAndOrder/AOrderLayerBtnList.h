#pragma once

#include "app/Data/Social/OrderData.h"
#include "engine/widgets/TableView.h"

class Ui;

// The categories of rankings; below the selected one stand its kinds, if it has several.
class AOrderLayerBtnList final : public TableView {
public:
    AOrderLayerBtnList();

    Callback<const std::string& /*type*/> onChoose;

    void updateUI(int category, int board = 0);  // chooses it, unless it isn't open yet or there is none

private:
    using Category = OrderData::Category;

    static size_t tabsOf(const Category& category) { return category.types.size() > 1 ? category.types.size() : 0; }
    void fillCell(TableCell&, int index);
    void fillTabs(const Ui& cell, const Category&);

    const std::vector<Category> categories_;
    int category_ = 0, board_ = 0;
};
