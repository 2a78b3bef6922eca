#pragma once

#include <optional>

#include "app/Network/RequestTarget.h"
#include "engine/base/Callback.h"

// Something that costs diamonds, from the tap to the request: the question, the limit of the VIP level, the price, and
// the prompt for whichever stands in the way. The request says the price that was asked about or, when nothing is
// asked, `price`, which is the one that the button shows.
//
//     pay(*this, {.kind = "pvp", .question = getLanText("Text_PvpLayer11"), .request = Req::BuyBuyPvp});
//     pay(*this, {.price = 50, .request = Req::GWdRecastUlgw, .data = {{"ulgw_id", id_}}});
struct PaidAction {
    // What it costs: as a daily purchase of that kind does (rules/Prices.h), unless `price` is given.
    std::string kind;               // none: it has no limit
    std::optional<int64_t> bought;  // today, for a count that isn't in "vip_info"
    std::optional<int64_t> price;

    // A pattern that takes the price and the purchases left. Without it, and without `ask`, nothing is asked. Nor is
    // anything asked of who may buy no more today.
    std::string question;
    Callback<int64_t /*price*/, Callback<> /*yes*/> ask;  // opens a dialog of the feature's own instead
    // Else who lacks the diamonds learns it after the question.
    bool asksOnlyWhoCanPay = false;
    bool plainPrompt = false;  // for missing diamonds too, as in the guild's scenes

    std::optional<Request> request;
    Json data;
    Callback<Shown> then;   // all is well, and the request, if there is one, has gone out; any other says `Shown` too
    Callback<> afterTopUp;  // the player is back from the top-up screen
};

// Does nothing while the host waits for that request. The callbacks end with the host.
void pay(RequestTarget& host, PaidAction);
