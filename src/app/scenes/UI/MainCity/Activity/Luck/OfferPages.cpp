/*
 * Draws the offers of an entry as a grid and sends purchases, leaving the look of a row to fill()
 * and the request to buy(). A tap goes from the button set in fill() through choose() to buy().
 * When buy() returns true, choose() notes the offer and sets looksOn_; the next showEntry() uses
 * up that flag to decide whether the list keeps its place or moves on.
 */
#include "app/scenes/UI/MainCity/Activity/Luck/OfferPages.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "engine/scene/Input.h"

namespace {

// An offer may come without awards. front() must not be reached then, so the icon is hidden and
// the name cleared.
void showIcon(const Ui& row, const ClaimRow& offer) {
    auto& icon = row.keep<ComStuffHead>("icon");
    icon.visible = !offer.awardList.empty();
    if (icon.visible) icon.updateUI(offer.awardList.front()).showNum().addLongCall();
    row.text("name", icon.visible ? offer.awardList.front().fullName() : "");
}

}  // namespace

void OfferPage::initUI() {
    LivelyPage::initUI();
    list_ = &ui_.grid("list", {ui_.get("list").size.width, 150}, rowLayout_, entry_.myData,
                      [this](const Ui& row, const ClaimRow& offer) {
                          row.root().name = "offer" + offer.award_id.toText();
                          showIcon(row, offer);
                          fill(row, offer);
                      });
}

void OfferPage::showEntry() {
    LivelyPage::showEntry();
    const std::vector<ClaimRow>& offers = entry_.myData;
    if (!selected_.exists() && !offers.empty()) selected_ = offers.front().award_id;
    const auto last = std::ranges::find(offers, selected_, &ClaimRow::award_id);
    // The flag is cleared on every showing, so the list moves at most once for each purchase, and
    // later updates only refresh it.
    if (!std::exchange(looksOn_, false) || (last != offers.end() && last->can_get)) return list_->refresh();
    list_->reload();
    // If rows 0 to 2 are not claimable and row 3 is, it scrolls to 3. With none claimable, the
    // first row that is ahead counts, and failing that the top.
    auto next = std::ranges::find_if(offers, &ClaimRow::claimable);
    if (next == offers.end()) next = std::ranges::find_if(offers, &ClaimRow::ahead);
    list_->scrollToItem(next == offers.end() ? 0 : int(next - offers.begin()));
}

void OfferPage::choose(const ClaimRow& offer) {
    if (the<Input>().repeatsDeed() && offer.award_id != selected_) return;  // moved up under the finger
    // A purchase that buy() turns down leaves selected_ and looksOn_ as they were, so the list
    // doesn't move on for it.
    if (!buy(offer)) return;
    selected_ = offer.award_id;
    looksOn_ = true;
}

void LuckyWheelScoreMain::showEntry() {
    OfferPage::showEntry();
    ui_.text("points", getLanText("LuckyWheelScoreRecordTip1", entry_.value["point"].toInt()));
}

void LuckyWheelScoreMain::fill(const Ui& row, const ClaimRow& offer) {
    row.text("cost", getLanText("LuckPoints", offer["cost_point"].toInt()));
    row.text("left", formatText("%d/%d", offer["left_cnt"].toInt(), offer["limit_cnt"].toInt()));
    row.button("btnBuy", {anniu(offer.can_get ? 5 : 6), getLanText("LuckyWheelLayerTip1"), 28},
               [this, offer] { offer.can_get ? choose(offer) : showToast(getLanText("LuckyWheelScoreContentTip1")); });
}

void ServiceBuysMain::fill(const Ui& row, const ClaimRow& offer) {
    // The discount is in tenths of the price: 8 shows the tag with "8", while 10, also taken when
    // the field is absent, hides it.
    const int64_t left = offer["left_cnt"].toInt(), tenths = offer["discount"].toInt(10);
    row.text("left", getLanText("ServiceBuysNodeTip6", left));
    row.show("discount", tenths < 10);
    row.text("discount/tenths", std::to_string(tenths) + getLanText("NewZhe"));
    row.amount("cost", "coin", offer["cost"]);
    row.text("stock", getLanText("ServiceBuysNodeTip4", offer["stock"].toInt()));
    const bool live = offer.can_get && left > 0;
    // The button looks the same for both obstacles, so the tap tells which one it is, with can_get
    // tested before the count.
    row.button("btnBuy", {anniu(live ? 2 : 6), getLanText("ServiceBuysNodeTip1"), 32}, [this, offer, left] {
        if (!offer.can_get) return showToast(getLanText("ServiceBuysNodeTip2"));
        if (left <= 0) return showToast(getLanText("ServiceBuysNodeTip5"));
        choose(offer);
    });
}

// Somebody may have been faster: he sees what is left.
void ServiceBuysMain::initUI() {
    OfferPage::initUI();
    whenOutdated(*this, [this] { send(Req::ActiveHaveALook, {{"award_type", entry_.myId}}); });
}
