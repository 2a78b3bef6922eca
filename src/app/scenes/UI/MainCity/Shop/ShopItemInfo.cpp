/*
 * Asks for one purchase or for a number of them. In the quantity form each change in the picker
 * goes through propose, which fits the count to the shop's limit and the player's money, stores it
 * in num_ and redraws. The price line, the picker and confirm all read num_, so it must be changed
 * before updateUI is called. The single form has no picker and stays at 1.
 */
#include "app/scenes/UI/MainCity/Shop/ShopItemInfo.h"

#include "app/Common/Labels/NumAddNodeEasy.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/scenes/UI/MainCity/Shop/GoodsDisplay.h"

void ShopItemInfo::initUI() {
    const bool isSingle = form_ == Form::single;
    loadDialog(isSingle ? "CSB/MainCity/Shop/ShopItemSingle.csb" : "CSB/MainCity/Shop/ShopItemInfo.csb", Outside::tap);
    GoodsDisplay::showIcon(ui_, "icon", goods_);
    ui_.text("name", goods_.name_, StageColor[goods_.quality_]);
    ui_.text("desc", goods_.desc_);
    ui_.text("owned", goods_.exPatch_ ? Json(GoodsDisplay::shardProgress(goods_))
                                      : Json(ComFunc::getNumById(goods_.offerIdOld_)));
    ui_.button("btnSure", {anniu(5), getLanText("buyText"), 30, Click::silent}, [this] { confirm(); });
    if (isSingle) return;

    ui_.button("btnCancel", {anniu(3), getLanText("T_cancel"), 30, Click::recall}, [this] { dismiss(); });
    picker_ = &ui_.put<NumAddNodeEasy>("picker", [this](int64_t count) { propose(count); });
    // Nothing is left to buy today, so the count starts at 0 and confirm refuses it. Goods without
    // a limit give an empty value, which doesn't equal 0.
    if (limit() == 0) num_ = 0;
}

void ShopItemInfo::updateUI() {
    auto& cost = ui_.put<ColorLabel>("cost");
    GoodsDisplay::addPrice(cost, goods_, num_, 24);
    cost.setCenter();
    if (!picker_) return;
    picker_->setMyNum(num_);
    ui_.text("limit", limitText());
}

// Empty means that the shop sets no limit, which is not the same as 0, when today's purchases are
// used up.
std::optional<int64_t> ShopItemInfo::limit() const {
    if (isDaily()) return GoodsDisplay::purchasesLeft(goods_);
    if (goods_.buy_type_ == "once") return 1;
    return {};
}

std::string ShopItemInfo::limitText() const {
    const auto most = limit();
    if (!most) return {};
    if (!isDaily()) return getLanText("Text_ShopCellNode3");
    return *most > 0 ? getLanText("Text_ShopCellNode1", *most) : getLanText("ComFuncDayTimeOver");
}

std::optional<ShopItemInfo::Cap> ShopItemInfo::capBelowLimit() const {
    std::optional<Cap> cap;
    std::optional<int64_t> lowest = limit();
    // Keeps the lowest count so far, starting from the shop's limit. With a limit of 5 and money
    // for 3 by the first price and 2 by the second, the cap is 2 in the second currency. A count
    // equal to the limit is no cap, so the limit's message is the one shown.
    const auto weigh = [&](const std::string& currency, const RisingPrice& price) {
        const auto count = price.affordable(ComFunc::getNumById(currency));
        if (!count || (lowest && *count >= *lowest)) return;
        lowest = count;
        cap = Cap{*count, currency};
    };
    weigh(goods_.priceType_, goods_.risingPrice());
    weigh(goods_.priceType2_, {.listPrice = goods_.priceNum2_});
    return cap;
}

// The press that crosses a cap stops there without a word; the next one says why.
void ShopItemInfo::propose(int64_t count) {
    // afterTopUp is read only when this runs, because the opener sets it after the dialog has been
    // made.
    const auto toppedUp = [this] {
        afterTopUp();
        updateUI();
    };
    count = std::max<int64_t>(count, 1);
    const auto cap = capBelowLimit();
    const auto most = limit();
    if (cap && count > cap->count) {
        if (num_ >= cap->count) GoodsDisplay::tellShortage(*this, cap->currency, toppedUp);
        // Somebody who can't pay for even one still sees the price of one. At a cap of 3, going
        // from 2 to 12 stops at 3, and the next press, for 4, brings the prompt.
        count = std::max<int64_t>(cap->count, 1);
    } else if (most && count > *most) {
        // Goods sold once explain themselves at the first press, unlike the daily ones, which wait
        // until the count already stands at the limit.
        if (!isDaily())
            showToast(getLanText("ShopItemITip6"));
        else if (num_ >= *most)
            GoodsDisplay::tellLimit(*this, goods_, toppedUp);
        count = *most;
    }
    num_ = count;
    updateUI();
}

void ShopItemInfo::confirm() {
    // The button was made with Click::silent, so its sound comes from here.
    MusicDirector::playUIEffect("shopBtn");
    if (num_ == 0) return showToast(getLanText("PackBatchUseTip2"));
    onConfirm_(num_, GoodsDisplay::diamondsFor(goods_, num_));
    deleteMe();
}
