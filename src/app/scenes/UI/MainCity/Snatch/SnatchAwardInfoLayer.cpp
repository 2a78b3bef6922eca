/*
 * Shows one cycle of a lottery good from the details held in the store. The arrows request another
 * cycle, and its answer runs updateUI, which copies the details anew and rebuilds the list of
 * buyers. The winner is found by looking for the drawn number among each buyer's numbers. A tap on
 * a buyer opens his numbers, and a tap on the winner scrolls the list to him.
 */
#include "app/scenes/UI/MainCity/Snatch/SnatchAwardInfoLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/GameTime.h"
#include "app/scenes/UI/MainCity/Snatch/MySnatchNumberLayer.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchParts.h"

namespace {

// A buyer may hold many numbers; one match with the drawn number is enough.
bool holdsHit(const Json& buyer, const SnatchDetails& details) {
    return std::ranges::any_of(buyer["buy_nums"].items(),
                               [&](const Json& number) { return number.toInt() == details.hit_num; });
}

// To the parts of a second, whose digits stand as they came.
std::string timeOf(const Json& time) {
    // "1500000000.25" is split at the point: the whole seconds become the date and ".25" is put
    // after it. Without a point the text is used whole and ".0" is added.
    const std::string text = time.toText();
    const size_t point = text.find('.');
    return ComFunc::getDateWithZone("%Y-%m-%d %H:%M:%S", Json(text.substr(0, point)).toInt()) +
           (point == text.npos ? ".0" : text.substr(point));
}

}  // namespace

// Counts from 1 so that 0 can mean nobody: a match in the third entry gives 3.
int SnatchAwardInfoLayer::isHitPledged(const SnatchDetails& details) {
    const auto winner = std::ranges::find_if(details.tips, [&](const Json& buyer) { return holdsHit(buyer, details); });
    return winner == details.tips.end() ? 0 : int(winner - details.tips.begin()) + 1;
}

void SnatchAwardInfoLayer::initUI() {
    loadDialog("CSB/MainCity/Snatch/SnatchAwardInfoLayer.csb", Outside::never);
    cycle_ = the<SnatchData>().getLotteryDetails().cycle;
    // Read only on opening, so the right arrow's limit doesn't move while the dialog is open.
    newest_ = the<SnatchData>().getLotteryDetails().latest_cycle;
    ui_.text("buyersTitle", getLanText("SnatchAwardInfoLayerTip7"));
    ui_.button("btnLeft", {.picture = "IMGUI/Common/arrow1.png"}, [this] { cbArrowBtn(-1); });
    ui_.button("btnRight", {.picture = "IMGUI/Common/arrow1.png"}, [this] { cbArrowBtn(1); });
    ui_.button("btnNumbers", {anniu(2), getLanText("SnatchAwardInfoLayerTip4")},
               [this] { showSnatchNumber(details_.my_nums); });
    ui_.onTap(
        "winner", [this] { setPineMove(); }, Click::silent);
}

void SnatchAwardInfoLayer::updateUI() {
    details_ = the<SnatchData>().getLotteryDetails();
    // A drawn number of 0 means that the cycle has no result yet, and the parts about the winner
    // are hidden.
    const bool drawn = details_.hit_num != 0;
    SnatchParts::showPrize(ui_, details_);
    ui_.text("cycle", getLanText("SnatchAwardInfoLayerTip6", details_.cycle));
    ui_.text("taken", getLanText("SnatchAwardInfoLayerTip1", details_.now_pledged));
    ui_.text("goal", getLanText("SnatchAwardInfoLayerTip2", details_.pledge_goal));
    ui_.text("mine", getLanText("SnatchAwardInfoLayerTip3", details_.my_pledged));
    ui_.show("hit", drawn);
    ui_.text("hit", getLanText("SnatchAwardInfoLayerTip5", details_.hit_num));
    ui_.show("winner", drawn);
    ui_.text("winnerName", getLanText("SnatchAwardInfoLayerTip8", details_.hit_username, details_.hit_pledged));
    ComFunc::shwNoTip(ui_.get("empty"), {}, details_.tips.size());

    // Without a winner the list takes his place as well.
    const std::string place = drawn ? "buyers" : "buyersTall";
    // Both places are emptied, as the cycle shown before may have used the other one and its list
    // would remain.
    for (const char* other : {"buyers", "buyersTall"}) ui_.get(other).removeChildren();
    buyers_ = &ui_.grid(place, {ui_.get(place).size.width, 68}, "CSB/MainCity/Snatch/BuyerRow.csb", details_.tips,
                        [this](const Ui& row, const Json& buyer) { fillBuyer(row, buyer); });
    buyers_->onRowTapped = [this](int row) {
        // The row is checked against the buyers held now before it is used as an index.
        if (size_t(row) < details_.tips.size())
            showSnatchNumber(taken<std::vector<int64_t>>(details_.tips[size_t(row)]["buy_nums"]));
    };
}

void SnatchAwardInfoLayer::fillBuyer(const Ui& row, const Json& buyer) const {
    const Color color = holdsHit(buyer, details_) ? AnniuOLColor[5] : Color{55, 26, 5};
    row.text("name",
             buyer["username"].toText() + "   " + getLanText("SnatchAwardInfoLayerTip9", buyer["pledged"].toInt()),
             color);
    row.text("time", timeOf(buyer["time"]), color);
}

void SnatchAwardInfoLayer::cbArrowBtn(int step) {
    // Stays within 1 and the newest cycle: with newest_ = 8, the right arrow does nothing at 8,
    // nor the left one at 1.
    if (cycle_ + step > newest_ || cycle_ + step < 1) return;
    // Moves on before the answer comes, so a second tap counts from the requested cycle. A refusal
    // puts it back to the cycle on display.
    cycle_ += step;
    send(Req::Active_LotteryDetail, {{"good_id", details_.good_id}, {"cycle", cycle_}});
}

void SnatchAwardInfoLayer::showSnatchNumber(std::vector<int64_t> numbers) {
    open<MySnatchNumberLayer>(*this, std::move(numbers));
}

void SnatchAwardInfoLayer::setPineMove() {
    // Place 5 is item 4 of the list. The first place needs no scrolling, and 0 means there is no
    // winner to scroll to.
    if (const int place = isHitPledged(details_); place > 1) buyers_->scrollToItem(place - 1);
}
