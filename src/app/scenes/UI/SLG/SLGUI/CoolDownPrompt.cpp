/*
 * A single lambda prices the time still left, and the text, the half-second tick and the
 * confirmation all call it, so the player pays the price of that moment.
 */
#include "app/scenes/UI/SLG/SLGUI/CoolDownPrompt.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Network/ServerClock.h"
#include "rules/map/MapRules.h"

void offerToEndWaiting(RequestTarget& host, int64_t until, int64_t aMinute, Callback<Shown> go) {
    const auto price = [until, aMinute] {
        // Two minutes begun at 5 each cost 10.
        return MapRules::startedMinutes(until - the<ServerClock>().getTimeStamp()) * aMinute;
    };
    auto& prompt = open<TipNode>(host, TipNode::okCancel(getLanText("SLGThrTop9", price()), [&host, price, go] {
                                     if (price() > 0) pay(host, {.price = price(), .then = go});
                                 }));
    prompt.every(0.5, [&prompt, price] { prompt.updateUI(getLanText("SLGThrTop9", price())); });
}
