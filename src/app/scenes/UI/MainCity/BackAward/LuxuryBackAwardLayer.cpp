/*
 * Shows one pack at a time out of the entry's rows. A present not yet claimed wins; otherwise the
 * pack for sale is shown, and with neither the whole pack is hidden. Claiming ends in a new
 * showing of the entry only through the hub, so nothing here remembers which pack was up.
 */
#include "app/scenes/UI/MainCity/BackAward/LuxuryBackAwardLayer.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Hub/ActivityTitleBar.h"
#include "app/Common/Toolkit.h"

namespace {

constexpr float lower = 76;

// The present comes first, whatever their order.
const ClaimRow* packToShow(const std::vector<ClaimRow>& rows) {
    // A claimed present is passed over, but a bought pack is still found below, so that it can be
    // shown as bought.
    const auto present =
        std::ranges::find_if(rows, [](const ClaimRow& row) { return row.award_id.toText() == "free" && !row.has_got; });
    if (present != rows.end()) return &*present;
    const auto sale = std::ranges::find_if(rows, [](const ClaimRow& row) { return row.award_id.toText() == "pay"; });
    return sale == rows.end() ? nullptr : &*sale;
}

void showPrice(const Ui& ui, std::string_view node, std::string_view textKey, const Json& coins) {
    auto& line = ui.keep<ColorLabel>(node);
    // The line is kept between showings, and its old price has to go first.
    line.cleanUp();
    line.addString(getLanText(textKey), Palette::aside, 24);
    line.addSprite("IMGUI/Common/diamond.png");
    line.addString(coins.toText("0"), Color::white, 24);
    line.setCenter();
}

}  // namespace

void LuxuryBackAwardLayer::showEntry() {
    ui_.keep<ActivityTitleBar>("titleBar").show(entry_);
    ui_.text("text", entry_.value["text"].toText(getLanText("activeNothing")));
    const ClaimRow* pack = packToShow(entry_.myData);
    ui_.show("pack", pack);
    if (!pack) return;

    // The list is kept too, so the update is what brings in the second pack's awards.
    ui_.keep<AwardListNode>("awards", pack->awardList, AwardListNode::Params{.width = 640, .centred = true})
        .upDateList(pack->awardList);
    const bool forSale = pack->award_id.toText() == "pay", bought = forSale && pack->has_got;
    ui_.show("sale", forSale);
    // Where the present was claimed nothing can be bought: a second tap would pay.
    ui_.get("offer").pos.y = forSale ? 0 : -lower;
    if (forSale) {
        showPrice(ui_, "oldPrice", "ChargeLayerTip2", (*pack)["org_cost"]);
        showPrice(ui_, "newPrice", "ChargeLayerTip3", (*pack)["now_cost"]);
        // The line through the old price is measured from the finished label, 15 wider than its
        // content, so it must follow the call that fills it.
        ui_.get("redLine").size.width = ui_.made<ColorLabel>("oldPrice").getContentWidth() + 15;
        ui_.text("tip", getLanText(bought ? "LuxuryBackAwardTip3" : "LuxuryBackAwardTip2"));
    }
    const std::string caption = getLanText(!forSale ? "LingQue" : bought ? "haveBuy" : "buyText");
    // The handler holds a copy of the row, as the pointer leads into the entry's own rows. Once
    // bought, a tap does nothing.
    ui_.button("btnNode", {anniu(bought ? 6 : 5), caption, 30, bought ? Click::sure : Click::award},
               [this, row = *pack, bought] {
                   if (!bought) claim(row);
               });
}
