// The flash sale: offers of which the whole area has only so many. Made-up players buy too, as long as there are some.

#include <algorithm>

#include "rules/Calendar.h"
#include "server/families/events/Chance.h"
#include "server/families/events/Wins.h"

namespace {

constexpr char event[] = "flash_sale";

struct Purchase {
    int64_t at = 0;
    std::string name, offer;
    RECORD(at, name, offer)
};

// A sale as it stood at some moment, and what real players have bought since then, the earliest first.
struct FlashSale {
    SAVED_AS("flash_sale")
    int64_t start = 0, upTo = 0;
    Amounts sold;
    Wins wins;
    std::vector<Purchase> bought;
    RECORD(start, upTo, sold, wins, bought)
};

Json offersOf(const Call& call, const Events::Window& window) {
    const Json sales = call.own("luck").need("flash").need("sales");
    return sales[size_t(window.number) % sales.size()];
}

// Lets the sale go on until then. Made-up players buy too, as long as there is some; what a real one has bought was
// there at that time, so nobody's purchase is ever undone.
void letPass(const Call& call, FlashSale& sale, const Json& offers, int64_t until) {
    const auto sellRealOnes = [&](int64_t moment) {
        while (!sale.bought.empty() && sale.bought.front().at <= moment) {
            const Purchase& real = sale.bought.front();
            ++sale.sold[real.offer];
            sale.wins.push_back({real.at, real.name, Chance::offerNamed(real.offer, offers)["award"]});
            sale.bought.erase(sale.bought.begin());
        }
    };
    const Habit habit{.name = event, .aDay = call.own("luck")["flash"]["visits"].toReal()};
    for (const Doing& doing : allDoings(call, habit, sale.upTo, until)) {
        sellRealOnes(doing.at - 1);
        const Json offer = offers[size_t(doing.seed % offers.size())];
        int64_t& sold = sale.sold[offer["award_id"].toText()];
        if (sold >= offer["stock"].toInt()) continue;
        ++sold;
        sale.wins.push_back(winOf(call, doing, offer["award"]));
    }
    sellRealOnes(until);
    keepLatest(sale.wins);
    sale.upTo = until;
}

// As it was saved, with all days before this one.
const FlashSale& saleUpToMidnight(Call& call, const Events::Window& window) {
    const auto saved = [&]() -> const FlashSale& { return std::as_const(call.area()).state<FlashSale>(); };
    if (saved().start != window.start || saved().upTo == 0)
        call.area().state<FlashSale>() = {.start = window.start, .upTo = window.start};
    const int64_t midnight = Calendar::startOf(Calendar::dayOf(call.now)) - 1;
    if (saved().upTo < midnight) letPass(call, call.area().state<FlashSale>(), offersOf(call, window), midnight);
    return saved();
}

FlashSale saleNow(Call& call, const Events::Window& window) {
    FlashSale sale = saleUpToMidnight(call, window);
    letPass(call, sale, offersOf(call, window), call.now);
    return sale;
}

void buy(Call& call) {
    const Events::Window window = Activities::windowOf(call, event);
    const std::string id = call.text("award_id");
    const Json offer = Chance::offerNamed(id, offersOf(call, window));
    require(amountIn(saleNow(call, window).sold, id) < offer["stock"].toInt(),
            "Somebody was faster: that is sold out.");
    require(Chance::counter(call, event, id)++ < offer["limit_cnt"].toInt(), "You have bought all that you may.");
    call.pay("coin", offer.need("cost").needInt());
    call.award(offer.need("award"));
    call.area().state<FlashSale>().bought.push_back({call.now, call.account.property.username, id});
    call.deed(event);
}

Json tell(Call& call, const Events::Window& window) {
    const FlashSale sale = saleNow(call, window);
    std::vector<Json> rows;
    for (const Json& offer : offersOf(call, window).items()) {
        const std::string id = offer["award_id"].toText();
        const int64_t stock = offer["stock"].toInt() - amountIn(sale.sold, id);
        const int64_t left = offer["limit_cnt"].toInt() - Chance::counted(call.account, event, id);
        rows.push_back(
            offer.with({{"stock", stock}, {"left_cnt", left}, {"can_get", stock > 0}, {"has_got", left <= 0}}));
    }
    return {{"end_time", window.end}, {"award", Json::array(rows)}, {"tips", latestOf(sale.wins)}};
}

}  // namespace

void addFlashSale(Routes& routes) {
    routes.on(Req::KREQ_ActiveBuy_FlashSale, buy);
    routes.activities[event] = {.entry = tell};
}
