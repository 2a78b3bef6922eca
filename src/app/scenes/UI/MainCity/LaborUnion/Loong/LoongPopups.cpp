/*
 * Fills two popups from the dragon pulse's store: the price and contents of a found box, and the
 * offer to call the hidden wave. The second shows the reward, the cost and how many tries are
 * left, and its button hands the purchase to pay().
 */
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongPopups.h"

#include "app/Common/Awards/AwardLine.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Purchases.h"

// A store without a price for the box gives no offer at all, rather than one for 0.
std::optional<FoundBoxLayer::Offer> LoongBoxLayer::offer() const {
    const std::optional<int64_t> price = the<LoongData>().getLoongInfo().box_coin;
    return price ? std::optional(Offer{*price, Req::GuildGetLoongBox, true}) : std::nullopt;
}

const Json& LoongBoxLayer::content() const {
    return the<LoongData>().getLoongBoxAwardData();
}

void SeeThroughLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/Loong/SeeThroughLayer.csb");
    const LoongData::Pulse& pulse = the<LoongData>().getLoongInfo();
    auto& award = ui_.put<ColorLabel>("award");
    award.addString(getLanText("UnLoongSeeTip4"), Palette::aside, 24);
    addAwards(award, ComFunc::TidyAwardData(pulse.break_award));
    auto& cost = ui_.put<ColorLabel>("cost");
    cost.addString(getLanText("UnLoongSeeTip5"), Palette::aside, 24);
    cost.addSprite("IMGUI/Common/diamond.png");
    cost.addString(std::to_string(pulse.break_coin), {}, 24);
    ui_.text("left",
             getLanText("UnLoongSeeTip2", ComFunc::getNeedCoinByVip("loongBreak", pulse.today_break_times).left()));
    // The price is captured when the popup is built, so a tap asks for the sum on show even if the
    // store has changed since. The count of earlier purchases is read at the tap.
    ui_.button("btnSee", {anniu(5), getLanText("UnLoongSeeTip1")}, [this, price = pulse.break_coin] {
        pay(*this, {.kind = "loongBreak",
                    .bought = the<LoongData>().getLoongInfo().today_break_times,
                    .price = price,
                    .plainPrompt = true,
                    .request = Req::GuildLoongBreak});
    });
}
