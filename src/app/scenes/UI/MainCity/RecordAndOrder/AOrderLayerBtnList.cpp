/*
 * Lists the ranking categories as table rows, of which the selected one unfolds to show tabs for
 * its kinds. Taps on heads and tabs all end in updateUI, which checks the choice, stores it, lays
 * the table out again and reports the kind through onChoose. Row lengths and cell contents are
 * both worked out from category_ and board_, so these have to be set before the reload.
 */
#include "app/scenes/UI/MainCity/RecordAndOrder/AOrderLayerBtnList.h"

#include "app/Common/Toolkit.h"

namespace {

constexpr float headHeight = OrderData::categoryButton.height, tabHeight = OrderData::typeButton.height;
constexpr char notOpenYet[] = "guild_attack";
constexpr size_t mostTabs = 4;  // that the layout has places for

std::string picture(std::string_view name) {
    return std::string(OrderData::folder) + std::string(name);
}

}  // namespace

AOrderLayerBtnList::AOrderLayerBtnList() : TableView({250, 545}), categories_(the<OrderData>().getListInfo()) {
    rowCount = [this] { return categories_.size(); };
    lengthOfRow = [this](int index) {
        // A selected category with 3 kinds is as long as its head and 3 tabs. With a single kind
        // tabsOf gives 0, and the row stays as short as an unselected one.
        return headHeight + (index == category_ ? tabHeight * float(tabsOf(categories_[size_t(index)])) : 0);
    };
    onFill = [this](TableCell& cell, int index) { fillCell(cell, index); };
}

void AOrderLayerBtnList::updateUI(int category, int board) {
    // A category or board out of range is ignored, and onChoose isn't called.
    if (category < 0 || category >= std::ssize(categories_)) return;
    const std::vector<std::string>& types = categories_[size_t(category)].types;
    if (board < 0 || board >= std::ssize(types)) return;
    const std::string type = types[size_t(board)];
    // Leaves before anything is stored, so the earlier selection stays as it was.
    if (type == notOpenYet) return showToast(getLanText("nowNoOpen"));
    category_ = category;
    board_ = board;
    reload(Keep::offset);
    onChoose(type);
}

void AOrderLayerBtnList::fillCell(TableCell& cell, int index) {
    const Category& category = categories_[size_t(index)];
    const bool selected = index == category_;
    auto& node = cell.reuse<UiNode>("CSB/MainCity/RecordAndOrder/OrderCategory.csb");
    node.name = category.name;
    // The head sits at the top edge of the cell, which leaves the added length below it for the
    // tabs.
    node.pos = {cell.size.width / 2, cell.size.height - headHeight / 2};
    const Ui& ui = node.ui();
    const auto [icon, captionOn, captionOff] = OrderData::iconsOf(category.name);
    ui.picture("ground", picture(selected ? OrderData::categoryButton.selected : OrderData::categoryButton.normal));
    ui.picture("icon", picture(icon));
    ui.picture("caption", picture(selected ? captionOn : captionOff));
    // A tap on the selected head must not go through: board would default to 0 and throw the
    // player back to the first tab.
    ui.onTap("head", [this, index] {
        if (index != category_) updateUI(index);
    });
    // Goes through all the places and not just the tabs in use, because a reused cell may still
    // show those of another category.
    for (size_t tab = 0; tab < mostTabs; ++tab) {
        const std::string name = formatText("tab%d", tab + 1);
        const bool shown = selected && tab < tabsOf(category);
        ui.show(name, shown);
        if (!shown) continue;
        const bool on = int(tab) == board_;
        const OrderData::TypeLabel label = OrderData::labelOf(category.types[tab]);
        ui.picture(name + "/ground", picture(on ? OrderData::typeButton.selected : OrderData::typeButton.normal));
        ui.text(name + "/caption", label.text, on ? label.selected : label.normal);
        ui.onTap(name + "/area", [this, index, tab] { updateUI(index, int(tab)); });
    }
}
