/*
 * Shows a fixed number of one stage item on the left and a single item of the next grade on the
 * right, and asks the server for the exchange. A successful answer redraws both sides and leaves
 * the dialog open, so the player can compose again.
 */
#include "app/scenes/UI/MainCity/Pack/PackComLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemData.h"
#include "rules/trade/Bag.h"

// Both ids must resolve to stage items: a different item type fails the first test, the top grade
// the second.
const ItemModule* PackComLayer::nextGradeOf(std::string_view itemId) {
    const auto stageItem = [](std::string_view id) {
        const ItemModule* item = the<ItemData>().getAllUserItemsByItemId(id);
        return item && item->type_ == Bag::stageItemType ? item : nullptr;
    };
    return stageItem(itemId) ? stageItem(Bag::nextGradeId(itemId)) : nullptr;
}

void PackComLayer::initUI() {
    loadDialog("CSB/MainCity/Pack/PackComLayer.csb");
    ui_.button("btnCompose", {anniu(1), getLanText("Text_HeroTemplePathNode1")}, [this] {
        // The stock is read at the press, so a repeat after an exchange is checked against what is
        // left.
        if (the<ItemData>().returnItemNumById(itemId_) < Bag::stageItemsForOne)
            showToast(getLanText("notEnoughItem"));
        else
            send(Req::CardMakeStageItem, {{"use_item", itemId_}});
    });
}

void PackComLayer::updateUI() {
    const auto showSide = [this](const std::string& side, const std::string& id, int count) {
        const StuffInfo item = ComFunc::getStuffInfoById(id);
        ui_.keep<ComStuffHead>(side + "Icon").updateUI(item).showNum().setNumScale(1.25f);
        ui_.text(side + "Name", item.name_ + " x " + std::to_string(count), QualityColor::StageColor[item.quality_]);
    };
    showSide("left", itemId_, Bag::stageItemsForOne);
    showSide("right", Bag::nextGradeId(itemId_), 1);
}

void PackComLayer::cbRequest(Request, const Json&) {
    showToast(getLanText("GemTip1"));
    markChanged();
    updateUI();
}
