/*
 * Fills one cell of the product list from a product and the payment channel. updateUI sets each
 * widget anew, so a cell can be given another product without leftovers of the last one.
 */
#include "app/scenes/UI/MainCity/Charge/ChargeCellNode.h"

#include "app/Common/Toolkit.h"

namespace {

// Cards come first: at -1 remaining days the daily diamonds are advertised, otherwise the days are
// told. A pack names its bonus for the first purchase until it has been bought, then the one for
// later purchases. With 60 and 10 that is 60 before and 10 after; a bonus of 0 gives no text.
std::string descriptionOf(const ChargeData::Product& product) {
    const ChargeData::Info& info = the<ChargeData>().getChargeInfo();
    if (product.reward_type == "month")
        return info.month_remain_day == -1 ? getLanText("ChargeTip5", product.daily_coin)
                                           : getLanText("ChargeTip6", info.month_remain_day);
    if (product.reward_type == "year")
        return info.year_remain_day == -1 ? getLanText("ChargeTip7", product.daily_coin)
                                          : getLanText("ChargeTip8", info.year_remain_day);
    if (product.has_buy == false)
        return product.first_extra_coin > 0 ? getLanText("ChargeTip2", product.first_extra_coin) : "";
    return product.nonfirst_extra_coin > 0 ? getLanText("ChargeTip3", product.nonfirst_extra_coin) : "";
}

}  // namespace

// A channel other than the two named here falls back to the default currency text.
std::string ChargeCellNode::priceOf(const ChargeData::Product& product, std::string_view channel) {
    const char* currency = channel == "mycard" ? "ChargeTip11" : channel == "alipay" ? "ChargeTip12" : "ChargeTip1";
    return getLanText(currency, product.price_show);
}

void ChargeCellNode::updateUI(const ChargeData::Product& product, std::string_view channel, Callback<> onTap) {
    // An icon with a slash or backslash in it is no bare file name and is not appended to the
    // folder; the picture stays empty.
    const bool isFileName = product.icon.find_first_of("/\\") == std::string::npos;
    ui_.picture("cell", product.isCard() ? "IMGUI/Common/cellOn.png" : "IMGUI/Common/cell.png");
    ui_.picture("icon", isFileName ? "IMGUI/MainCityRes/ChargeRes/" + product.icon : "");
    ui_.show("recommend", product.recommend == 1);
    ui_.text("name", product.item_name);
    ui_.text("description", descriptionOf(product));
    ui_.text("price", priceOf(product, channel));
    ui_.onTap("cell", std::move(onTap));
}
