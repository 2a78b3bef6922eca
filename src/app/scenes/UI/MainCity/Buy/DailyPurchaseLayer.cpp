/*
 * Holds the player's chosen number of purchases within what today's limit and the diamonds allow.
 * A press on the picker goes to propose, which may explain why the number stops, and then to
 * updateUI, which clamps it, stores its price and lets the derived dialog draw the quote. buy
 * sends that stored pair.
 */
#include "app/scenes/UI/MainCity/Buy/DailyPurchaseLayer.h"

#include "app/Common/Labels/NumAddNodeEasy.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Purchases.h"

// updateUI uses picker_ unchecked, so a derived dialog must call this before the first redraw.
void DailyPurchaseLayer::addPicker(std::string_view holder) {
    picker_ = &ui_.put<NumAddNodeEasy>(holder, [this](int64_t count) { propose(count); });
    whenOutdated(*this, [this] { updateUI(); });
}

// Asks for at least one purchase, so that there is a price to show at 0.
Quote DailyPurchaseLayer::quote() const {
    return ComFunc::getNeedCoinByVipTimeByTime(kind_.countField, kind_.priceField, std::max<int64_t>(num_, 1));
}

int64_t DailyPurchaseLayer::canBuyNum() const {
    return ComFunc::getCanBuyNum(kind_.countField, kind_.priceField);
}

void DailyPurchaseLayer::updateUI() {
    // With 5 left and diamonds for 3, a wish for 7 becomes 3. With diamonds for none it stays 1,
    // so that buy can lead to the top-up; 0 means none left today.
    num_ = quote().left() == 0 ? 0 : std::max<int64_t>(std::min(num_, canBuyNum()), 1);
    picker_->setMyNum(num_);
    price_ = quote().price;
    showQuote(quote(), std::max<int64_t>(num_, 1));
}

void DailyPurchaseLayer::propose(int64_t count) {
    const int64_t left = quote().left(), cap = canBuyNum();
    // Speaks up only when the number already stood at the cap: with a cap of 3, going from 1 to 9
    // just stops at 3, and the next press explains.
    if (count > cap && num_ >= cap)
        ComFunc::jumpToChargeXuMing(
            *this, left <= cap ? Lack::dailyLimit(kind_.limitField) : Lack::diamonds, [this] { updateUI(); }, left);
    num_ = count;
    updateUI();
}

void DailyPurchaseLayer::buy() {
    if (isSending(request_)) return;
    if (num_ == 0)
        showToast(getLanText("PackBatchUseTip2"));
    else if (price_ > the<UserData>().getUserInfo().coin_)
        ComFunc::jumpToCharge(*this, Lack::diamonds, [this] { updateUI(); });
    else
        send(request_, {{"num", num_}}, Shown{price_});
}

void DailyPurchaseLayer::cbRequest(Request, const Json&) {
    markChanged();
    updateUI();
}

void showCountLine(const Ui& ui, std::string_view holder, std::string_view before, int64_t count) {
    auto& line = ui.put<ColorLabel>(holder);
    line.addString(before, Palette::aside, 22);
    line.addString(std::to_string(count), Palette::good, 24);
    line.setCenter();
}
