/*
 * Lets the player pick a number of one item and hands it on with its price. Each number proposed
 * by the picker passes through `choose()`, which holds it to what the diamonds can pay, and
 * `confirm()` checks the sum once more.
 */
#include "app/scenes/UI/HeroSys/Growth/HeroItemInfo.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Labels/NumAddNodeEasy.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "rules/heroes/HeroGrowth.h"

namespace {

int64_t diamonds() {
    return the<UserData>().getUserInfo().coin_;
}

int64_t listedPrice(std::string_view itemId) {
    const HeroGrowth::ExpItem* item = HeroGrowth::expItem(itemId);
    // An id that isn't an experience item costs 0 here.
    return item ? item->price : 0;
}

}  // namespace

// The listed price is looked up through `itemId_`, as the parameter is already moved from;
// `itemId_` must stay declared before `unitPrice_`.
HeroItemInfo::HeroItemInfo(std::string itemId, WeakCallback<int64_t, Shown> onConfirm, std::optional<int64_t> unitPrice)
    : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
      itemId_(std::move(itemId)),
      onConfirm_(std::move(onConfirm)),
      unitPrice_(unitPrice.value_or(listedPrice(itemId_))) {}

void HeroItemInfo::initUI() {
    loadDialog("CSB/HeroSysNew/HeroItemInfo.csb", Outside::tap);
    const StuffInfo item = ComFunc::getStuffInfoById(itemId_);
    ui_.keep<ComStuffHead>("icon", item);
    ui_.text("itemName", item.name_, StageColor[item.quality_]);
    ui_.text("itemDesc", item.desc_);
    ui_.text("owned", item.num_);
    picker_ = &ui_.keep<NumAddNodeEasy>("picker", [this](int64_t proposed) { choose(proposed); });
    picker_->setMyNum(1);
    ui_.amount("price", "coin", unitPrice_);
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::recall},
               [this] { dismiss(); });
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { confirm(); });
}

// With 250 diamonds and a price of 60, a proposed 5 becomes 4 and the way to a top-up opens. With
// 50 diamonds the count would be 0, but the picker never goes below 1.
void HeroItemInfo::choose(int64_t count) {
    if (count * unitPrice_ > diamonds()) {
        count = diamonds() / unitPrice_;
        ComFunc::jumpToCharge(*this);
    }
    picker_->setMyNum(std::max<int64_t>(count, 1));
    ui_.amount("price", "coin", picker_->getNum() * unitPrice_);
}

void HeroItemInfo::confirm() {
    // Keeps a second tap during the closing from confirming twice.
    if (closing()) return;
    deleteMe();
    // Still needed after `choose()`, as the lowest count of 1 may be more than the player can pay.
    if (picker_->getNum() * unitPrice_ <= diamonds())
        onConfirm_(picker_->getNum(), Shown{picker_->getNum() * unitPrice_});
    else
        ComFunc::jumpToCharge(*this);
}
