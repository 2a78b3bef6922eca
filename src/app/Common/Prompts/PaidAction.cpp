/*
 * Takes a purchase through its checks in a fixed order: no such request under way, purchases left,
 * enough diamonds. `pay` runs them at once in `carryOut` or asks first, and then a yes runs all of
 * them again, since things may have changed while the question was open. The price is fixed as
 * `Shown` before the question and goes out with the request.
 */
#include "app/Common/Prompts/PaidAction.h"

#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Purchases.h"

namespace {

Quote quoteOf(const PaidAction& action) {
    // Without a kind one purchase is always left. A given price replaces only the price, not the
    // limit of the kind.
    Quote quote = action.kind.empty() ? Quote{.limit = 1} : ComFunc::getNeedCoinByVip(action.kind, action.bought);
    quote.price = action.price.value_or(quote.price);
    return quote;
}

bool isUnderWay(const RequestTarget& host, const PaidAction& action) {
    return action.request && host.isSending(*action.request);
}

bool isWithinLimit(RequestTarget& host, const PaidAction& action) {
    if (quoteOf(action).left() > 0) return true;
    if (BUYSERVER)
        showToast(getLanText("ComFuncDayTimeOver"));
    else
        ComFunc::jumpToCharge(host, Lack::dailyLimit(PurchaseKind::of(action.kind).limitField), action.afterTopUp);
    return false;
}

bool isAffordable(RequestTarget& host, const PaidAction& action) {
    if (quoteOf(action).price <= the<UserData>().getUserInfo().coin_) return true;
    // A call through a function pointer has no default arguments, hence the explicit empty last
    // one.
    const auto prompt = action.plainPrompt ? ComFunc::jumpToChargeLoong : ComFunc::jumpToCharge;
    prompt(host, Lack::diamonds, action.afterTopUp, {});
    return false;
}

void carryOut(RequestTarget& host, const PaidAction& action, Shown shown) {
    // The first obstacle ends the chain, so the player sees one prompt at most.
    if (isUnderWay(host, action) || !isWithinLimit(host, action) || !isAffordable(host, action)) return;
    if (!action.request || host.send(*action.request, action.data, shown)) action.then(shown);
}

}  // namespace

void pay(RequestTarget& host, PaidAction action) {
    const Quote quote = quoteOf(action);
    const Shown shown{quote.price};
    if (action.question.empty() && !action.ask) return carryOut(host, action, shown);
    if (isUnderWay(host, action) || !isWithinLimit(host, action)) return;
    if (action.asksOnlyWhoCanPay && !isAffordable(host, action)) return;

    // Copies the action, because `pay` has returned by the time the player answers.
    const Callback<> yes = host.whileAlive([&host, action, shown] { carryOut(host, action, shown); });
    if (action.ask) return action.ask(quote.price, yes);
    open<TipNode>(host, TipNode::okCancel(formatText(action.question, quote.price, quote.left()), yes));
}
