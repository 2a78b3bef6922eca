/*
 * Turns one ShopModule into what the player reads of it: its icon, its shard count, its price
 * line, and the message when money or purchases run out. The functions keep no state of their own;
 * they look up the player's data at each call, so a caller redraws by calling again. Cells,
 * dialogs and the check before a purchase share this arithmetic, so a change here shows in all of
 * them.
 */
#include "app/scenes/UI/MainCity/Shop/GoodsDisplay.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/ResIcons.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> shortageTexts[]{
    {"generalToken", "ShopItemITip1"}, {"guildToken", "ShopItemITip2"},
    {"soul", "ShopItemITip3"},         {"7_item", "ShopItemITip4"},
    {"pvpToken", "ShopItemITip5"},     {"featsToken", "ShopItemITip7"},
    {"chaosToken", "ShopItemITip8"},   {"gold", "T_noGold"},
};

}  // namespace

void GoodsDisplay::showIcon(const Ui& ui, std::string_view holder, const ShopModule& goods) {
    auto& icon = ui.put<ComStuffHead>(holder, goods.stuffInfo_);
    if (goods.offerNum_ > 1) icon.showNum().setNumScale(1.4f);
}

// The stock is counted under offerIdOld_ but the number needed is looked up under offerId_, so the
// two ids can't be swapped. With 12 owned and 80 needed it gives "12/80".
std::string GoodsDisplay::shardProgress(const ShopModule& goods) {
    if (!goods.exPatch_) return {};
    const Json needed = goods.isCard_ ? the<DICT>().serverBaseCardDict[goods.offerId_]["card_patch"]
                                      : the<DICT>().serverbaseEquipDict[goods.offerId_]["weapon_patch"];
    return formatText("%d/%d", ComFunc::getNumById(goods.offerIdOld_), needed.toInt());
}

// Must follow the same sums as addPrice, since this is the price sent along with a purchase. Only
// the first price rises with the count; the second is flat. A second price of 5 coin for 3
// purchases adds 15, and a price in another currency adds 0.
Shown GoodsDisplay::diamondsFor(const ShopModule& goods, int64_t count) {
    return {(goods.priceType_ == "coin" ? goods.risingPrice().ofNext(count) : 0) +
            (goods.priceType2_ == "coin" ? goods.priceNum2_ * count : 0)};
}

void GoodsDisplay::addPrice(ColorLabel& line, const ShopModule& goods, int64_t count, float size) {
    const auto add = [&](std::string_view currency, int64_t amount) {
        line.addSprite(ComFunc::getResSmallIcon(currency), -4);
        line.addString(std::to_string(amount), QualityColor::white, size);
    };
    add(goods.priceType_, goods.risingPrice().ofNext(count));
    if (goods.priceType2_.empty()) return;
    line.addString("  ");
    add(goods.priceType2_, goods.priceNum2_ * count);
}

// Only diamonds lead to a top-up, so afterTopUp is dropped for the rest. A currency that the table
// lacks gets the general text.
void GoodsDisplay::tellShortage(Mortal& host, std::string_view currency, Callback<> afterTopUp) {
    if (currency == "coin") {
        ComFunc::jumpToCharge(host, Lack::diamonds, std::move(afterTopUp));
        return;
    }
    for (const auto& [word, key] : shortageTexts)
        if (word == currency) return showToast(getLanText(key));
    showToast(getLanText("notEnoughItem"));
}

void GoodsDisplay::tellLimit(Mortal& host, const ShopModule& goods, Callback<> afterTopUp) {
    if (goods.buy_times_.size() <= 1) return showToast(getLanText("ComFuncDayTimeOver"));
    const Lack limit{Lack::purchases, goods.vipWithMore(the<UserData>().getUserInfo().viplv_)};
    ComFunc::jumpToChargeXuMing(host, limit, std::move(afterTopUp), purchasesLeft(goods));
}

// Never below 0, even when more was bought than the present level allows: 3 allowed and 5 bought
// gives 0, not -2.
int64_t GoodsDisplay::purchasesLeft(const ShopModule& goods) {
    return std::max<int64_t>(goods.getTimesByVip(the<UserData>().getUserInfo().viplv_) - goods.bought_times_, 0);
}
